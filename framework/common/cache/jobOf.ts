// Which job a change belongs to.
import type { EntityUpload, EntityUploadRecord } from '../records/uploads';
import { upper } from './cacheDatabase';

/** Gives the id of a change's assignment, or ''. It stands in P0, which may go on with "_" and an equipment's id. */
export const assignmentOf = ({ childFilterParams }: Pick<EntityUpload, 'childFilterParams'>): string =>
  upper(String(childFilterParams?.P0 ?? '').split('_', 1)[0]);

/** Gives the id of the job that a change is about, or the change's own when it belongs to none. */
export const jobOf = (change: EntityUploadRecord): string =>
  assignmentOf(change) || change.entityId.replace(/_.*/, '');
