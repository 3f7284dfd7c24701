import { resultOf } from 'tavrin-common/actions/announce';
import { FeatureActionCreator } from 'tavrin-common/actions/FeatureActionCreator';
import { StringTableActionCreator } from 'tavrin-common/actions/StringTableActionCreator';
import { TableIDs } from 'tavrin-common/common/constants';
import { LoggerUtils } from 'tavrin-common/common/device/LoggerUtils';
import { dispatch } from 'tavrin-common/common/dispatch/CommonDispatcher';
import { features, IsFeatureEnabled } from 'tavrin-common/common/facts/features';
import type { CrmUser } from 'tavrin-common/common/records/session';
import { DialogDefinitionLocalStorage } from 'tavrin-common/common/storage/DialogDefinitionLocalStorage';
import { zelk } from 'tavrin-common/core/zelk';
import { ApplicationService } from 'tavrin-common/services/ApplicationService';
import { BaseDataService } from 'tavrin-common/services/basedata/BaseDataService';
import { VoklOnlyBaseDataActionCreators } from '../../base/basedata/VoklOnlyBaseDataActionCreators';
import { fetchStartMenu } from '../startMenu';
import { keptDay } from './keptDay';
import { loadBaseData, needsOnlyDifferences } from './loadBaseData';
import { fetchBeside } from './prefetchBeside';
import { readBaseData } from './readBaseData';
import { retryWhenServerIsBack } from './retryWhenServerIsBack';

/** What the user waits for: configuration and data, each in two halves, and last the texts. */
export type Phase = 'configuration 1' | 'configuration 2' | 'data 1' | 'data 2' | 'complete';

/**
 * Fetches everything that the day's work needs. Rejects with the reason when something is missing without which nobody
 * can work. With the data of an earlier day on the device nobody waits for a server that is silent or gone: that day is
 * opened, and the rest comes while the technician works.
 */
export async function prefetch(user: CrmUser, show: (phase: Phase) => void): Promise<void> {
  const { reloadBaseData } = await BaseDataService.isLoadBaseData(user.LoginName);
  const fetching = fetchAll(user, show);
  if (reloadBaseData) return fetching;
  const hasEnded = await zelk.unlessServerSilent(fetching).catch(async (error: unknown) => {
    if (zelk.isServerUsable() && (await zelk.endpointIsReachable())) throw error;
    return false;
  });
  if (hasEnded) return;
  try {
    await keptDay.open(user);
  } catch {
    return fetching;
  }
  void refreshUntilDone(user, fetching);
}

async function fetchAll(user: CrmUser, show: (phase: Phase) => void): Promise<void> {
  show('configuration 1');
  await FeatureActionCreator.getFeatureList();
  fetchBeside(user);
  await fetchStartMenu();
  show('configuration 2');
  await fetchVoklData();
  show('data 1');
  await fetchBaseData(user, show);
}

/** Fetches what has changed since the last time, while the technician works already. Resolves once that has worked. */
export function refresh(user: CrmUser): Promise<void> {
  fetchBeside(user); // without a server its kept answers serve
  return refreshUntilDone(user, fetchChanges(user));
}

/** Waits for a load that is under way. Each failure is shown in the menu, and tried again when a server is back. */
function refreshUntilDone(user: CrmUser, load: Promise<void>): Promise<void> {
  return retryWhenServerIsBack(
    load,
    () => fetchChanges(user),
    (error) => dispatch('FETCH_BASE_DATA_FAILED', { error }),
  );
}

async function fetchChanges(user: CrmUser): Promise<void> {
  const oldFeatures = JSON.stringify(features.list);
  // Asked past the action creator, whose failure would switch off the features that the technician is working with.
  const featureList = await ApplicationService.getFeatureList('WAIT_FOR_NETWORK');
  dispatch('GET_FEATURE_LIST_SUCCESS', { featureList });
  if (JSON.stringify(features.list) !== oldFeatures) fetchBeside(user);
  await fetchStartMenu();
  await fetchVoklData();
  resultOf(await loadBaseData(user));
  await readChanges();
}

/** Reads anew what a load of differences may have changed: forms, texts and the lists that stores hold. */
async function readChanges(): Promise<void> {
  DialogDefinitionLocalStorage.clear();
  await StringTableActionCreator.fetchStringTable();
  await readBaseData();
}

/** Fetches what only this application needs, and says which columns the tables have to have from their next load on. */
async function fetchVoklData(): Promise<void> {
  const ofService = [
    ...(IsFeatureEnabled('AllowBlankFacilityInCreateWOWR') ? ['ComponentInstalled'] : []),
    ...(IsFeatureEnabled('DisplayShutdownFlagInAssignmentDetails') ? ['ShutdownFlag'] : []),
  ];
  zelk.staticData.setNewTableColumns({
    ServiceCheckList: ['InspectionSkillCODE'],
    Product: ['ModelSite'],
    ProductStructureOperation: ['SeqNo'],
    Code: ['FlagField'],
    ...(ofService.length && { Service: ofService }),
  });
  resultOf(await VoklOnlyBaseDataActionCreators.downloadVoklOnlyBaseData());
}

async function fetchBaseData(user: CrmUser, show: (phase: Phase) => void): Promise<void> {
  const isOnlyDifferences = await needsOnlyDifferences(user);
  const load = loadBaseData(user);
  show('data 2');
  // With the data of an earlier day the technician can work while the differences come.
  if (isOnlyDifferences) {
    void refreshUntilDone(user, load.then(resultOf).then(readChanges));
    return;
  }
  resultOf(await load);
  show('complete');
  await StringTableActionCreator.fetchStringTable();
  void readBaseData();
  void import('tavrin-common/actions/FilterListActionCreator')
    .then(({ FilterListActionCreator }) => FilterListActionCreator.fetchChildFilterLayouts(TableIDs.Account))
    .catch((error: unknown) => LoggerUtils.logZelkError('[prefetchChain - customer lists]', error));
}
