import type { EntityUpload } from '../common/records/uploads';
import { RequestError } from '../core/errors';

/** Throws unless the change has its list, its queue and some content, and each of the other arguments is given. */
export function requireComplete(change: EntityUpload, ...others: readonly unknown[]): void {
  const needed = [
    change.filterGroupId,
    change.queueId,
    Object.keys(change.entityMap ?? {}).length,
    ...others,
  ];
  if (!needed.every(Boolean)) throw new RequestError('Incorrect arguments');
}
