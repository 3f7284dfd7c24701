import { HuxTableIDs, SoftwareType, TableIDs } from '../constants';

type TableName = keyof typeof TableIDs;

const tableNames = new Map<string, string>(Object.entries(TableIDs).map(([name, id]) => [id, name]));

const DELETABLE: ReadonlySet<string> = new Set([
  HuxTableIDs.KEY_MAINTABLE_ACCOUNT,
  HuxTableIDs.KEY_MAINTABLE_ACTIVITY,
  HuxTableIDs.KEY_MAINTABLE_OPPORTUNITY,
  HuxTableIDs.KEY_MAINTABLE_CONTACT,
  HuxTableIDs.KEY_MAINTABLE_PROJECT,
  HuxTableIDs.KEY_MAINTABLE_ISSUE,
]);

export const YorpUtils = {
  getSoftwareType: () => SoftwareType.cloud,
  getTableNameFromTableId: (tableId: string | null | undefined): TableName | undefined =>
    tableNames.get((tableId ?? '').toUpperCase()) as TableName | undefined,
  /** Records of the other application that its users may delete. */
  canDelete: (mainTableId: string): boolean => DELETABLE.has(mainTableId.toUpperCase()),

  // This app uses nothing of what follows.
  getIsDevModeOn: (): boolean => false,
};
