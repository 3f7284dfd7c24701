import { FeatureActionCreator } from 'tavrin-common/actions/FeatureActionCreator';
import { StringTableActionCreator } from 'tavrin-common/actions/StringTableActionCreator';
import { LoggerUtils } from 'tavrin-common/common/device/LoggerUtils';
import { IsFeatureEnabled } from 'tavrin-common/common/facts/features';
import type { CrmUser } from 'tavrin-common/common/records/session';
import { zelk } from 'tavrin-common/core/zelk';
import { BaseDataLoadingStore } from 'tavrin-common/stores/BaseDataLoadingStore';
import { VoklOnlyBaseDataActionCreators } from '../../base/basedata/VoklOnlyBaseDataActionCreators';
import { VoklOnlyBaseDataStore } from '../../base/basedata/VoklOnlyBaseDataStore';
import { fetchStartMenu } from '../startMenu';
import { keptDay } from './keptDay';
import { loadBaseData } from './loadBaseData';
import { fetchBeside } from './prefetchBeside';
import { readBaseData } from './readBaseData';
import { isServerSilent } from './serverSilence';

/** What the user waits for; each in two halves. */
export type Phase = 'configuration 1' | 'configuration 2' | 'data 1' | 'data 2';

/** Everything that the day's work needs. Rejects with the reason when something is missing without which nobody can work. */
export async function prefetch(user: CrmUser, show: (phase: Phase) => void): Promise<void> {
  show('configuration 1');
  const features = FeatureActionCreator.getFeatureList();
  // Nobody waits out every single request of a server that is silent.
  if (await isServerSilent()) return keptDay.open();
  await features;
  fetchBeside(user);
  await fetchStartMenu();
  show('configuration 2');
  await fetchVoklData();
  show('data 1');
  await fetchBaseData(user, () => show('data 2'));
}

/** What has changed since the last time, while the technician works already. */
export async function refresh(user: CrmUser): Promise<void> {
  if (!zelk.isOnline() || (await isServerSilent())) return;
  await FeatureActionCreator.getFeatureList();
  fetchBeside(user);
  await fetchStartMenu();
  await fetchVoklData();
  await loadBaseData(user);
  await readChanges();
}

async function readChanges(): Promise<void> {
  await StringTableActionCreator.fetchStringTable();
  await readBaseData();
}

function failWith(reason: string | null | undefined): void {
  if (reason) throw new Error(reason);
}

/** Also says which columns the tables have to have from their next load on. */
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
  await VoklOnlyBaseDataActionCreators.downloadVoklOnlyBaseData();
  failWith(VoklOnlyBaseDataStore.getError());
}

async function fetchBaseData(user: CrmUser, onBegin: () => void): Promise<void> {
  const load = loadBaseData(user);
  onBegin();
  // With the data of an earlier day the technician can work while the differences come.
  if (await hasBegunWithDifferences(load)) {
    void load.then(readChanges);
    return;
  }
  failWith(BaseDataLoadingStore.getError());
  await StringTableActionCreator.fetchStringTable();
  void readBaseData();
  void import('./customerLists')
    .then(({ fetchCustomerLists }) => fetchCustomerLists())
    .catch((error: unknown) => LoggerUtils.logZelkError('[prefetchChain - customer lists]', error));
}

/** Resolves when that is known: at the latest when the load has ended. */
function hasBegunWithDifferences(load: Promise<void>): Promise<boolean> {
  return new Promise((resolve, reject) => {
    const stop = BaseDataLoadingStore.subscribe(() => {
      if (BaseDataLoadingStore.isDeltaUpdate() && BaseDataLoadingStore.isFetchingData()) resolve(true);
    });
    load.then(() => resolve(false), reject).finally(stop);
  });
}
