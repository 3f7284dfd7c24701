/*
 * Stores warranty flags of service lines and gives those of one assignment as an object keyed by
 * line id. Both ids are upper-cased on writing, and the assignment's again on reading, so its case
 * does not matter to callers.
 */
import { readRows, upper, writeAll } from './cacheDatabase';
import type { CacheRow } from './cacheRows';

export type WarrantyFlag = 0 | 1 | 2 | 3;
export interface ItemWarranty {
  ServiceLineID: string;
  ServiceAssignmentID: string;
  WarrantyFlag: WarrantyFlag;
}

export async function insertReplaceItemWarrantyContent(lines: readonly ItemWarranty[]): Promise<void> {
  // An empty list is refused before anything is written.
  if (!lines.length) throw new Error('Content must not be empty');
  await writeAll(
    'INSERT OR REPLACE INTO item_warranty VALUES(?, ?, ?)',
    lines.map((line) => [upper(line.ServiceLineID), upper(line.ServiceAssignmentID), line.WarrantyFlag]),
  );
}

/** The warranty flags of an assignment's lines, by the `ServiceLineID` that they were stored with, in upper case. */
export async function retrieveItemWarrantyByServiceAssignment(
  assignmentId: string,
): Promise<Record<string, WarrantyFlag>> {
  const rows = await readRows<CacheRow<'item_warranty', 'service_line_id' | 'flag'>>(
    'SELECT service_line_id, flag FROM item_warranty WHERE service_assignment_id = ?',
    [upper(assignmentId)],
  );
  // An assignment without stored lines gives an empty object, not null.
  return Object.fromEntries(rows.map((row) => [row.service_line_id, row.flag]));
}
