import type { FeatureConstants } from '../../common/constants';
import type { EntityMap, EntityUpload } from '../../common/records/uploads';
import { atWork } from './atWork';

/** The technician of `atWork` with the base data, a way to save changes, and a record of every request. */
export async function withChanges(...enabled: readonly FeatureConstants[]) {
  const { device, server, during, LocalCache, heard } = await atWork(enabled, () => undefined);
  /** The writes that the server has got, in order, as "POST /path?query" with their bodies. */
  const writes: { line: string; body: unknown }[] = [];
  const reads: URL[] = [];
  device.fetch = async (request) => {
    const url = new URL(request.url);
    const line = `${request.method} ${url.pathname.replace('/REST', '')}${url.search}`;
    if (request.method === 'GET') reads.push(url);
    else writes.push({ line, body: JSON.parse((await request.clone().text()) || 'null') });
    return server.fetch(request);
  };

  return {
    device,
    server,
    during,
    LocalCache,
    writes,
    reads,
    actions: heard,
    /** Lets the queues run, and gives the writes that have reached the server since it was last called. */
    async sent(): Promise<string[]> {
      await device.advance(120_000);
      return writes.splice(0).map(({ line }) => line);
    },
    /** Saves a change of an assignment on the device. */
    async keep(
      assignmentId: string,
      entityId: string,
      entityName: string,
      entityMap: EntityMap,
      more: Partial<EntityUpload> = {},
    ): Promise<void> {
      await LocalCache.upsertEntityAndMergeEntityMap({
        entityId,
        queueId: entityId,
        entityName,
        entityMap,
        status: 'CACHED',
        filterGroupId: 'LIST',
        childFilterParams: { P0: assignmentId },
        ...more,
      });
    },
    statusOf: async (entityId: string) => (await LocalCache.getEntityUpload(entityId))?.status,
  };
}
