/*
 * Keeps the start and finish of an assignment's lines in the `time_report` table, and reads or
 * deletes them by assignment or by line. Each id goes through `upper` before it reaches SQL, so
 * that writes and lookups agree on its form; reads give the line's id back in that form.
 */
import { readRows, upper, write } from './cacheDatabase';
import type { CacheRow } from './cacheRows';

/** The start and finish of a labour or travel line, in epoch ms. */
export interface LineTimeReport {
  ServiceLineId: string;
  StartDate: number;
  FinishDate: number;
  LineType: number;
}

export async function saveTimeReport(
  assignmentId: string,
  lineId: string,
  start: number,
  finish: number,
  lineType: number,
): Promise<void> {
  // The values go in by position, so their order must match the table's columns.
  await write('INSERT OR REPLACE INTO time_report VALUES(?, ?, ?, ?, ?)', [
    upper(assignmentId),
    upper(lineId),
    start,
    finish,
    lineType,
  ]);
}

export async function getTimeReport(assignmentId: string): Promise<LineTimeReport[]> {
  const rows = await readRows<CacheRow<'time_report'>>(
    'SELECT * FROM time_report WHERE service_assignment_id = ? ORDER BY finish_date, rowid',
    [upper(assignmentId)],
  );
  return rows.map((row) => ({
    ServiceLineId: row.service_line_id,
    StartDate: row.start_date,
    FinishDate: row.finish_date,
    LineType: row.line_type,
  }));
}

/** Removes all time reports of the assignment, or only that line's. */
export async function removeTimeReport(assignmentId: string, lineId?: string | null): Promise<void> {
  // An empty `lineId` counts as none: it becomes NULL, and the assignment loses all its reports.
  await write(
    'DELETE FROM time_report WHERE service_assignment_id = ?1 AND (?2 IS NULL OR service_line_id = ?2)',
    [upper(assignmentId), lineId ? upper(lineId) : null],
  );
}
export async function removeTimeReportByLineID(lineId: string): Promise<void> {
  await write('DELETE FROM time_report WHERE service_line_id = ?', [upper(lineId)]);
}
