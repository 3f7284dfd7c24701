import { mara } from 'tavrin-server/data/people';
import { createServer } from 'tavrin-server/server';
import { createDevice } from '../../core/testing/device';

export const HOUR_MS = 3_600_000;
export const LINE = '11111111-AAAA-4AAA-8AAA-111111111111';

/** The demo technician at work on a device in memory, with the demo server in process. Time is the device's. */
export async function startWork() {
  const place = await createPlace();
  return { ...place, ...(await place.start()) };
}

/** The same; `start` starts the app, also anew after it was killed. */
export async function createPlace() {
  const device = await createDevice();
  const server = createServer({ clock: { now: () => device.now, wait: () => new Promise(() => undefined) } });
  /** All requests in order: address, credentials, and a copy from which headers and body can be read. */
  const requests: { line: string; authorization: string | null; copy: Request }[] = [];
  device.fetch = (request) => {
    const { pathname, search } = new URL(request.url);
    requests.push({
      line: `${request.method} ${pathname.replace('/REST', '')}${search}`,
      authorization: request.headers.get('Authorization'),
      copy: request.clone(),
    });
    return server.fetch(request);
  };
  const start = () => device.start(async () => (await import('./app')).startApp());
  return { device, server, requests, user: mara, start };
}

/** One change of the technician: a new service line. */
export async function withServiceLine<T extends Pick<Awaited<ReturnType<typeof createPlace>>, 'server'>>(
  work: T,
) {
  const { LocalCache } = await import('../../common/cache/LocalCache');
  const { queueAndMark } = await import('../../common/cache/queueAndMark');
  const { TableIDs, WebApiModes } = await import('../../common/constants');
  const { MultipleEntityService } = await import('../MultipleEntityService');
  const assignment = work.server.store.table('ServiceAssignment').all()[0]?.PrimaryKey ?? '';
  const line = { PrimaryKey: LINE, ServiceAssignmentID: assignment, Qty: 2 };
  return {
    ...work,
    LocalCache,
    stateOf: async (entityId: string) => {
      const upload = await LocalCache.getEntityUpload(entityId);
      return upload && [upload.status, upload.errorMsg];
    },
    arrived: () => work.server.store.table('ServiceLine').get(LINE)?.Qty,
    keep: () =>
      LocalCache.upsertEntityAndMergeEntityMap({
        entityId: LINE,
        entityName: 'ServiceLine',
        entityMap: { ServiceLine: line },
        status: 'CACHED_NEW',
      }),
    send: () =>
      queueAndMark({ entityId: LINE }, (_, write) =>
        MultipleEntityService.updateToQM('ServiceLine', [{ TableID: TableIDs.ServiceLine, Value: line }], {
          ...write,
          mode: WebApiModes.SAVE,
          query: { Overwrite: true },
        }),
      ),
  };
}
