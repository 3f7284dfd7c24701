import { type Outcome, resultOf } from 'tavrin-common/actions/announce';
import { FeatureActionCreator } from 'tavrin-common/actions/FeatureActionCreator';
import { NavigationActionCreator } from 'tavrin-common/actions/NavigationActionCreator';
import { FORM_FACTOR } from 'tavrin-common/common/constants';
import { features } from 'tavrin-common/common/facts/features';
import type { CrmUser } from 'tavrin-common/common/records/session';
import { DAY_FACTS, type DayFact, DayFactsStore } from 'tavrin-common/stores/DayFactsStore';
import { PrefetchActionCreator } from '../../base/access/PrefetchActionCreator';
import { VoklOnlyBaseDataActionCreators } from '../../base/basedata/VoklOnlyBaseDataActionCreators';
import { fetchBeside } from './prefetchBeside';

const mode = 'WAIT_FOR_NETWORK';

const ASK: Readonly<Record<DayFact, (user: CrmUser) => Promise<Outcome<unknown>>>> = {
  async features(user) {
    const known = JSON.stringify(features.list);
    const outcome = await FeatureActionCreator.getFeatureList(mode);
    if (JSON.stringify(features.list) !== known) fetchBeside(user);
    return outcome;
  },
  async settings() {
    const outcome = await NavigationActionCreator.fetchFieldServiceSettings(mode);
    await VoklOnlyBaseDataActionCreators.keepSwitches();
    return outcome;
  },
  rights: ({ PrimaryKey }) => PrefetchActionCreator.getEntityPermissionForUser(PrimaryKey, mode),
  menu: () => NavigationActionCreator.fetchMenu(FORM_FACTOR, mode),
  documents: NavigationActionCreator.findDocumentServer,
};

/** Asks for the facts of the day that the server has not answered yet. Rejects while one is left. */
export async function askForFacts(user: CrmUser): Promise<void> {
  const due = DAY_FACTS.filter((fact) => !DayFactsStore.isAnswered(fact));
  const outcomes = await Promise.all(due.map(async (fact) => ({ fact, outcome: await ASK[fact](user) })));
  for (const { fact, outcome } of outcomes) if (!DayFactsStore.isAnswered(fact)) resultOf(outcome);
}
