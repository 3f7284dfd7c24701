import { assignment } from 'tavrin-server/data/keys';
import type { DemoServer } from 'tavrin-server/server';
import { notesFrom } from './OfficeBook';

/** Files the report of a job's repair at the office, so that it keeps the job from no status. */
export function fileReport({ store, newId }: DemoServer, job: number): void {
  const ServiceAssignmentID = assignment(job);
  const notes = { PrimaryKey: newId(), ServiceAssignmentID, Status: 20, TextData: notesFrom('Cleaned') };
  store.table('ServiceAssignment').save({ PrimaryKey: ServiceAssignmentID, ServiceReportStatus: 10 });
  store.table('ServiceRepairNotebook').save(notes);
}
