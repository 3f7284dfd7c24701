/*
 * Keeps the rows chosen for download together with the IDs of records related to them. Choices add
 * up over several calls until the table is cleared.
 */
import type { SqlDatabase } from 'platform/sql/database';
import { Table, write } from './table';

/** A row chosen for download. */
export interface ChosenAssignment {
  RowPrimaryKey: string;
  AccountId?: string | null;
  ContactId?: string | null;
  EquipmentId?: string | null;
  EquipmentOrigin?: string | null;
  ServiceOrderHeadId?: string | null;
}

export const chosenAssignments = new Table<ChosenAssignment>(
  'serv_assign_to_dl',
  {
    RowPrimaryKey: 'id',
    AccountId: 'id',
    ContactId: 'id',
    EquipmentId: 'id',
    EquipmentOrigin: 'text',
    ServiceOrderHeadId: 'id',
  },
  ['RowPrimaryKey'],
);

/**
 * Reads the whole list and looks for one row whose field is filled; null and empty text do not
 * count, and an empty list gives false.
 */
const hasSome =
  (field: 'AccountId' | 'ContactId' | 'EquipmentId') =>
  async (db: SqlDatabase): Promise<boolean> =>
    ((await chosenAssignments.find(db, {})) ?? []).some((row) => row[field]);

export const ServAssignToDlList = {
  // Choosing a row again replaces it whole: a field left out the second time becomes null and does
  // not keep its earlier value.
  addServiceAssignmentToDL: (db: SqlDatabase, chosen: readonly ChosenAssignment[]): Promise<void> =>
    write(db, chosenAssignments.replacing(chosen)),
  clearAssignToDlListDB: (db: SqlDatabase): Promise<void> => chosenAssignments.clear(db),
  isServiceAssignmentOnDlList: (db: SqlDatabase, RowPrimaryKey: string): Promise<boolean> =>
    chosenAssignments.has(db, { RowPrimaryKey }),
  getServiceAssignmentToDlList: (db: SqlDatabase): Promise<ChosenAssignment[] | undefined> =>
    chosenAssignments.find(db, {}),

  // This app uses nothing of what follows.
  hasAccountIdToDlList: hasSome('AccountId'),
  hasContactIdToDlList: hasSome('ContactId'),
  hasEquipmentIdToDlList: hasSome('EquipmentId'),
};
