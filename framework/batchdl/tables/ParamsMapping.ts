import type { SqlDatabase } from 'platform/sql/database';
import { Table, write } from './table';

/** What a row of a list hands to its child lists: parameter name to value. */
export type ParamSet = Readonly<Record<string, unknown>>;

export interface ParamsBatch {
  TreeLevel: number;
  FilterGroupId: string;
  Entries: readonly { RowPrimaryKey: string; ParamsToPass: ParamSet }[];
}
interface ParamsRow {
  TreeLevel: number;
  FilterGroupId: string;
  RowPrimaryKey: string;
  ParamsToPass: ParamSet;
}

export const paramsToPass = new Table<ParamsRow>(
  'params_mapping',
  { TreeLevel: 'number', FilterGroupId: 'id', RowPrimaryKey: 'id', ParamsToPass: 'json' },
  ['TreeLevel', 'FilterGroupId', 'RowPrimaryKey', 'ParamsToPass'],
);

export const ParamsMapping = {
  addParamsMappingEntries: (db: SqlDatabase, { Entries, ...list }: ParamsBatch): Promise<void> =>
    write(db, paramsToPass.replacing(Entries.map((entry) => ({ ...list, ...entry })))),
  /** Gives one parameter set for each row of the list, also where they are equal. */
  async getParamsToPassList(
    db: SqlDatabase,
    TreeLevel: number,
    FilterGroupId: string,
  ): Promise<ParamSet[] | undefined> {
    const rows = await paramsToPass.find(db, { TreeLevel, FilterGroupId });
    return rows?.map(({ ParamsToPass }) => ParamsToPass);
  },

  // This app uses nothing of what follows.
  getParamsMappingEntries: (
    db: SqlDatabase,
    TreeLevel: number,
    FilterGroupId: string,
  ): Promise<ParamsBatch['Entries'] | undefined> => paramsToPass.find(db, { TreeLevel, FilterGroupId }),
};
