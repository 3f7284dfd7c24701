import { LocalCache } from '../../common/cache/LocalCache';
import type { EntityUpload } from '../../common/records/uploads';
import { type Creation, carrying, queueCreation } from './creation';

/** Saves all records of new work in one transaction, and then queues its creation. */
export async function keepAndQueue(
  creation: Creation,
  assignments: readonly EntityUpload[],
  shown: readonly EntityUpload[] = [],
): Promise<void> {
  await LocalCache.storeEntitiesUpload([...assignments.map((one) => carrying(one, creation)), ...shown]);
  await queueCreation(
    creation,
    assignments.map(({ entityId }) => ({ entityId })),
  );
}
