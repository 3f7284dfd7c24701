import { TableIDs } from '../common/constants';
import { parseDialogXml } from '../common/dialogs/parseDialogXml';
import type { DialogMeta, DialogTable } from '../common/records/dialogs';
import type { EntityListItem, EntityRecord } from '../common/records/uploads';
import { DialogDefinitionLocalStorage } from '../common/storage/DialogDefinitionLocalStorage';
import type { ReadMode, RequestOptions } from '../core/types';
import { isStoredRecord } from './answerForms';
import { BaseDataDbService } from './basedata/BaseDataDbService';
import { WebAPIExecutor } from './WebAPIExecutor';

export interface DialogTables {
  readonly mainTable: DialogTable;
  readonly subtables: readonly DialogTable[];
}

/** Builds the request for a record's row in a sub-table. `subKey` says which element of an assignment is meant. */
export function subTableRequest(
  mainTableId: string,
  mainKey: string,
  subTableId: string,
  subKey?: string | null,
): RequestOptions {
  const isAssignment = mainTableId.toUpperCase() === TableIDs.ServiceAssignment;
  return {
    urlResource: '/Dialog/GetSubtableContent',
    data: {
      MainTableID: mainTableId,
      MainTablePrimaryKey: mainKey,
      SubTableID: subTableId,
      ...(subKey && isAssignment ? { SubTablePrimaryKey: subKey } : {}),
    },
    zelk: { isWellFormed: isStoredRecord },
  };
}

/** Builds the request for a record's rows in all these sub-tables. */
export const allSubTablesRequest = (
  mainTableId: string,
  mainKey: string,
  secondaryKey: string | null | undefined,
  subTableIds: readonly string[],
): RequestOptions => ({
  urlResource: '/Dialog/GetAllSubtableContent',
  data: {
    MainTableID: mainTableId,
    MainTablePrimaryKey: mainKey,
    SecondaryTablePrimaryKey: secondaryKey,
    SubTableIDList: subTableIds,
  },
});

/** Parses a row of the table of forms. */
export function toDialogMeta({ XML, ...row }: EntityRecord): DialogMeta {
  const text = (column: string): string => String(row[column] ?? '');
  return {
    PrimaryKey: text('PrimaryKey'),
    MainTableID: text('MainTableID'),
    Name: text('Name'),
    Version: Number(row.Version),
    FormFactor: text('FormFactor'),
    DialogLayoutID: text('DialogLayoutID'),
    ChangeDATE: text('ChangeDATE'),
    dialog: parseDialogXml(String(XML)),
  };
}

/** The detail forms that the server defines, and what stands in their sub-tables. */
export const DialogService = {
  get: (tableId: string, formFactor: string): Promise<EntityRecord> =>
    WebAPIExecutor.getRequest({
      urlResource: '/Dialog/Get',
      data: { TableID: tableId, FormFactor: formFactor },
    }),

  /** Gives an empty record where the sub-table has none. */
  getSubTableContent: (
    mainTableId: string,
    mainKey: string,
    subTableId: string,
    subKey?: string | null,
    mode?: ReadMode,
  ): Promise<EntityRecord> => {
    const request = subTableRequest(mainTableId, mainKey, subTableId, subKey);
    return WebAPIExecutor.getRecordOrEmpty({ ...request, zelk: { ...request.zelk, mode } });
  },

  async getDialogTables(tableId: string): Promise<DialogTables> {
    const { maintables, subtables } = (await DialogService.getParsedDialogMeta(tableId)).dialog;
    return { mainTable: maintables.table, subtables: subtables.table };
  },

  /** Gives a table's form from the base data. It is parsed once after each load. */
  async getParsedDialogMeta(tableId: string): Promise<DialogMeta> {
    const key = tableId.toUpperCase();
    const known = DialogDefinitionLocalStorage.get()[key];
    if (known) return known;
    const meta = toDialogMeta(await BaseDataDbService.fetchDialogFromDb(key));
    DialogDefinitionLocalStorage.set({ ...DialogDefinitionLocalStorage.get(), [key]: meta });
    return meta;
  },

  // This app uses nothing of what follows.
  getAllSubTableContent: (
    ...asked: Parameters<typeof allSubTablesRequest>
  ): Promise<readonly EntityListItem[]> => WebAPIExecutor.getList(allSubTablesRequest(...asked)),
};
