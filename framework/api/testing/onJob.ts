/*
 * Sets up a signed-in client with an open job for tests, against a demo server. It starts the work
 * environment first, then loads the client modules, fills their features, settings, session and
 * open assignment, and returns handles for reading the state on both sides. IndexedDB is faked by
 * the first import, ahead of whatever the later ones load.
 */
import 'fake-indexeddb/auto';
import { usualFeatures } from 'tavrin-server/data/features';
import { assignment, element } from 'tavrin-server/data/keys';
import { fieldServiceSettings } from 'tavrin-server/data/settings';
import type { DemoTable } from 'tavrin-server/data/tables';
import type { FeatureConstants } from '../../common/constants/FeatureConstants';
import type { CrmUser } from '../../common/records/session';
import { startWork } from '../../services/testing/work';

export const MINUTE_MS = 60_000;

export interface Switches {
  /**
   * A name left out keeps the demo's value; false switches a usual feature off.
   */
  readonly features?: Partial<Record<FeatureConstants, boolean>>;
  readonly settings?: Partial<Record<keyof typeof fieldServiceSettings, string>>;
}

/** The demo technician with one of the demo's jobs open, and the demo's features and settings but for `switches`. */
export async function onJob(job: number, { features: switched = {}, settings = {} }: Switches = {}) {
  const work = await startWork();
  const { device, server, requests } = work;
  // Loaded here and not at the top, so that this code does not evaluate them before `startWork`
  // has resolved.
  const { LocalCache } = await import('../../common/cache/LocalCache');
  const { dispatch } = await import('../../common/dispatch/CommonDispatcher');
  const { features } = await import('../../common/facts/features');
  const { LeftPanelLocalStorage } = await import('../../common/storage/LeftPanelLocalStorage');
  const { ParamLocalStorage } = await import('../../common/storage/ParamLocalStorage');
  await import('../../stores/SettingsStore');
  await import('../../stores/SigninStore');

  const [id, elementId] = [assignment(job), element(job)];
  const usual = Object.fromEntries([...usualFeatures].map((name) => [name, true]));
  // The later spread wins: a usual feature passed as false is listed once, with Enabled false, and
  // a name outside the usual ones is added.
  features.list = Object.entries({ ...usual, ...switched }).map(([FeatureID, Enabled]) => ({
    FeatureID,
    Enabled,
  }));
  // The server is given only the differences, the client the whole list.
  server.switchTo({ features: switched });
  dispatch('FIELD_SERVICE_SETTINGS_RECEIVED', { ...fieldServiceSettings, ...settings });
  const user = server.store.table('CRMUser').get(work.user) as unknown as CrmUser;
  work.UserLocalStorage.crmUser.set(user);
  dispatch('SIGNIN_DONE', {
    user,
    authToken: '',
    userContext: { User: '', LoginName: '', UserLanguage: '' },
  });
  LeftPanelLocalStorage.serviceAssignmentData.set({
    serviceAssignmentID: id,
    serviceAssignmentElementId: elementId,
  });
  ParamLocalStorage.addParams({ P0: id });

  return {
    ...work,
    LocalCache,
    id,
    elementId,
    crmUser: user,
    /** Lets the queues run until what was queued has arrived or failed. */
    letArrive: () => device.advance(30_000),
    onServer: (table: DemoTable, key: string) => server.store.table(table).get(key),
    // Undefined when the device holds no upload for the key.
    statusOf: async (key: string) => (await LocalCache.getEntityUpload(key))?.status,
    /** The request lines that have changed something, in order. */
    writes: () => requests.map(({ line }) => line).filter((line) => /^(POST|DELETE) /.test(line)),
    /** The changes that a sync point would send. */
    waiting: async () =>
      (await LocalCache.getCachedTransactionsPerAssignment(id)).map(({ dataForCache }) => dataForCache),
  };
}
