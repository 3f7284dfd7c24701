import { resultOf } from 'tavrin-common/actions/announce';
import { FeatureActionCreator } from 'tavrin-common/actions/FeatureActionCreator';
import { StringTableActionCreator } from 'tavrin-common/actions/StringTableActionCreator';
import { TableIDs } from 'tavrin-common/common/constants';
import { LoggerUtils } from 'tavrin-common/common/device/LoggerUtils';
import { IsFeatureEnabled } from 'tavrin-common/common/facts/features';
import type { CrmUser } from 'tavrin-common/common/records/session';
import { DialogDefinitionLocalStorage } from 'tavrin-common/common/storage/DialogDefinitionLocalStorage';
import { zelk } from 'tavrin-common/core/zelk';
import { BaseDataService } from 'tavrin-common/services/basedata/BaseDataService';
import { DialogService } from 'tavrin-common/services/DialogService';
import { DayFactsStore } from 'tavrin-common/stores/DayFactsStore';
import { VoklOnlyBaseDataActionCreators } from '../../base/basedata/VoklOnlyBaseDataActionCreators';
import { StatusFlowLocalStorage } from '../../base/state/StatusFlowLocalStorage';
import { isServerThere } from '../isServerThere';
import { fetchStartMenu } from '../startMenu';
import { askBeside, askForFacts } from './askForFacts';
import { inSteps } from './inSteps';
import { keptDay } from './keptDay';
import { loadBaseData, needsOnlyDifferences } from './loadBaseData';
import { mayHaveNone } from './mayHaveNone';
import { fetchBeside } from './prefetchBeside';
import { loadDeferredTables, readBaseData } from './readBaseData';
import { retryWhenServerIsBack } from './retryWhenServerIsBack';

/** What the user waits for: configuration and data, each in two halves, and last the texts. */
export type Phase = 'configuration 1' | 'configuration 2' | 'data 1' | 'data 2' | 'complete';

/**
 * Fetches everything that the day's work needs. Rejects with the reason when something is missing without which nobody
 * can work. With the data of an earlier day on the device nobody waits for a server that is silent or gone: that day is
 * opened, and the rest comes while the technician works. `goesOnWithout` asks him whether he does so when nobody knows
 * the office's settings yet.
 */
export async function prefetch(
  user: CrmUser,
  show: (phase: Phase) => void,
  goesOnWithout: () => Promise<boolean> = async () => true,
): Promise<void> {
  const { reloadBaseData } = await BaseDataService.isLoadBaseData(user.LoginName);
  if (reloadBaseData) return fetchAll(user, show, goesOnWithout);
  const fetching = fetchAll(user, show);
  const hasEnded = await zelk.unlessServerSilent(fetching).catch(async (error: unknown) => {
    if (await isServerThere()) throw error;
    return false;
  });
  if (hasEnded) return;
  try {
    await keptDay.open(user);
  } catch {
    return fetching;
  }
  void finish(changesFor(user), fetching);
}

async function fetchAll(
  user: CrmUser,
  show: (phase: Phase) => void,
  goesOnWithout = async () => true,
): Promise<void> {
  show('configuration 1');
  await FeatureActionCreator.getFeatureList();
  fetchBeside(user);
  askBeside(user);
  await fetchStartMenu();
  while (DayFactsStore.lacksSettings()) {
    await askForFacts(user).catch(() => undefined);
    if (DayFactsStore.lacksSettings() && (await goesOnWithout())) break;
  }
  show('configuration 2');
  const fetchVoklData = voklData();
  const isVoklDataLeft = await fetchVoklData().then(
    () => false,
    (error: unknown) => {
      if (!StatusFlowLocalStorage.isKnown()) throw error;
      return true;
    },
  );
  show('data 1');
  const rest = [() => askForFacts(user), ...(isVoklDataLeft ? [fetchVoklData] : [])];
  const isOnlyDifferences = await needsOnlyDifferences(user);
  // With the data of an earlier day the technician can work while the differences come.
  if (isOnlyDifferences) {
    show('data 2');
    void finish(inSteps([() => loadChanges(user), ...rest, learnJobLists, loadLaterTables]));
    return;
  }
  const load = loadBaseData(user);
  show('data 2');
  resultOf(await load);
  show('complete');
  await StringTableActionCreator.fetchStringTable();
  void readBaseData();
  void finish(inSteps([...rest, learnJobLists, loadLaterTables, fetchCustomerLists]));
}

const loadLaterTables = mayHaveNone(loadDeferredTables);

/** Learns which lists a job has: among them that of its safety check. */
async function learnJobLists(): Promise<void> {
  const { keepChildLayouts } = await import('../../agenda/load/childLayouts');
  const { dialog } = await DialogService.getParsedDialogMeta(TableIDs.ServiceAssignment);
  await keepChildLayouts(dialog);
}

/** Fetches the columns of a customer's lists, so that they are known without a network too. */
async function fetchCustomerLists(): Promise<void> {
  const { FilterListActionCreator } = await import('tavrin-common/actions/FilterListActionCreator');
  resultOf(await FilterListActionCreator.fetchChildFilterLayouts(TableIDs.Account));
}

/** Fetches what has changed since the last time, while the technician works already. Resolves once that has worked. */
export function refresh(user: CrmUser): Promise<void> {
  fetchBeside(user);
  askBeside(user);
  return finish(changesFor(user));
}

const changesFor = (user: CrmUser): (() => Promise<void>) =>
  inSteps([
    renewStartMenu,
    () => askForFacts(user),
    voklData(1), // the technician's own requests come first
    () => loadChanges(user),
    learnJobLists,
    loadLaterTables,
    fetchCustomerLists,
  ]);

/** Fetches the menu and the settings. That this user's role has no menu is the server's word, too: the one that is shown stays. */
const renewStartMenu = (): Promise<void> =>
  fetchStartMenu().catch((error: unknown) => {
    if (!DayFactsStore.isAnswered('menu')) throw error;
  });

/** Does the work until it has succeeded, beginning with a try that may be under way. The menu shows what is missing. */
const finish = (work: () => Promise<void>, firstTry = work()): Promise<void> =>
  retryWhenServerIsBack(firstTry, work, (error) => LoggerUtils.logZelkError('[prefetchChain]', error));

/** Loads the differences, and reads anew what they may have changed: forms, texts and the lists that stores hold. */
async function loadChanges(user: CrmUser): Promise<void> {
  resultOf(await loadBaseData(user));
  DialogDefinitionLocalStorage.clear();
  await StringTableActionCreator.fetchStringTable();
  await readBaseData();
}

/** Makes the function that fetches what only this application needs. Called again, it asks for what is left. */
function voklData(sideBySide?: number): () => Promise<void> {
  const settled = new Set<string>();
  return mayHaveNone(async () => {
    askForNewColumns();
    return resultOf(await VoklOnlyBaseDataActionCreators.downloadVoklOnlyBaseData(settled, sideBySide));
  });
}

/** Says which columns the tables have to have from their next load on. */
function askForNewColumns(): void {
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
}
