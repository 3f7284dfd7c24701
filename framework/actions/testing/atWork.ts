import type { FeatureConstants } from '../../common/constants';
import { newDevice } from './newDevice';

type Place = Awaited<ReturnType<typeof newDevice>>;

/** Loads what tests of lists and records call and look at. Each start of the app has modules of its own. */
async function modules() {
  return {
    ...(await import('../announce')),
    ...(await import('../EditableFilterActionCreator')),
    ...(await import('../EntityActionCreator')),
    ...(await import('../FilterListActionCreator')),
    ...(await import('../FilterListActionCreatorV2')),
    ...(await import('../NotebookActionCreator')),
    ...(await import('../ServiceAssignmentEntityActionCreator')),
    ...(await import('../../common/cache/LocalCache')),
    ...(await import('../../common/dispatch/CommonDispatcher')),
    ...(await import('../../common/facts/features')),
    ...(await import('../../common/storage/LeftPanelLocalStorage')),
    ...(await import('../../common/storage/ParamLocalStorage')),
    ...(await import('../../common/storage/ServiceAssignmentLocalStorage')),
    ...(await import('../../stores/DetailStore')),
    ...(await import('../../stores/EditableFilterStore')),
    ...(await import('../../stores/FilterListStoreV2')),
  };
}

async function running(place: Place, enabled: readonly FeatureConstants[]) {
  const app = await modules();
  app.features.list = enabled.map((FeatureID) => ({ FeatureID, Enabled: true }));
  /** The types of all actions from now on. */
  const heard: string[] = [];
  app.CommonDispatcher.register(({ type }) => heard.push(type));
  return { ...place, ...app, heard };
}

/**
 * The demo technician, signed in with these features and no others. `prepare` changes the server before the base data
 * is loaded; without it none is. `restart` kills the app and opens it again.
 */
export async function atWork(enabled: readonly FeatureConstants[] = [], prepare?: (place: Place) => void) {
  const place = await newDevice();
  /** The addresses of all writes that have reached the server, and their bodies. */
  const posts: { address: string; body: unknown }[] = [];
  place.device.fetch = async (request) => {
    const { pathname, search } = new URL(request.url);
    if (request.method !== 'GET' && /\/(Save|Update|Remove)/.test(pathname)) {
      const body = await request.clone().text();
      posts.push({ address: pathname.replace('/REST', '') + search, body: body && JSON.parse(body) });
    }
    return place.server.fetch(request);
  };
  prepare?.(place);
  const first = await place.start();
  await first.signIn();
  if (prepare) await first.loadBaseData();
  const restart = async () => {
    await (await place.start()).verify();
    return running(place, enabled);
  };
  return { ...(await running(place, enabled)), posts, restart };
}
export type Work = Awaited<ReturnType<typeof atWork>>;
