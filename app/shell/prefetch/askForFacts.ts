/*
 * Asks the server for the facts that the day depends on, and keeps track of which are still open.
 * A fact is due while `DayFactsStore` has no answer for it and this office or device needs it.
 * `askForFacts` waits for the network and rejects if something stays open, while `askBeside`
 * starts its requests and leaves them to themselves. The features come into play twice: a changed
 * list starts further loading, and it can make more facts due.
 */
import { ApplicationActionCreator } from 'tavrin-common/actions/ApplicationActionCreator';
import { AsBuiltRemoveInstallActionCreator } from 'tavrin-common/actions/AsBuiltRemoveInstallActionCreator';
import { type Outcome, resultOf } from 'tavrin-common/actions/announce';
import { FeatureActionCreator } from 'tavrin-common/actions/FeatureActionCreator';
import { NavigationActionCreator } from 'tavrin-common/actions/NavigationActionCreator';
import { OpportunityNumberSettingsActionCreator } from 'tavrin-common/actions/OpportunityNumberSettingsActionCreator';
import { ReportingSettingsActionCreator } from 'tavrin-common/actions/ReportingSettingsActionCreator';
import { FORM_FACTOR } from 'tavrin-common/common/constants';
import { features, IsFeatureEnabled } from 'tavrin-common/common/facts/features';
import type { CrmUser } from 'tavrin-common/common/records/session';
import type { ReadMode } from 'tavrin-common/core/types';
import { DAY_FACTS, type DayFact, DayFactsStore } from 'tavrin-common/stores/DayFactsStore';
import { PrefetchActionCreator } from '../../base/access/PrefetchActionCreator';
import { VoklOnlyBaseDataActionCreators } from '../../base/basedata/VoklOnlyBaseDataActionCreators';
import { controlsSeveralOperations } from '../../rules/time/severalOperations';
import { fetchBeside } from './prefetchBeside';

/**
 * The `Record` type demands a request for each `DayFact`, so a new fact without one does not
 * compile.
 */
const ASK: Readonly<Record<DayFact, (user: CrmUser, mode?: ReadMode) => Promise<Outcome<unknown>>>> = {
  async features(user, mode) {
    // The list is kept as text because the comparison is by content: a list that was fetched again
    // but says the same starts nothing.
    const known = JSON.stringify(features.list);
    const outcome = await FeatureActionCreator.getFeatureList(mode);
    if (JSON.stringify(features.list) !== known) fetchBeside(user);
    return outcome;
  },
  async settings(_, mode) {
    const outcome = await NavigationActionCreator.fetchFieldServiceSettings(mode);
    // Runs only after the settings request has ended, so it finds what that request has brought.
    await VoklOnlyBaseDataActionCreators.keepSwitches();
    return outcome;
  },
  rights: ({ PrimaryKey }, mode) => PrefetchActionCreator.getEntityPermissionForUser(PrimaryKey, mode),
  menu: (_, mode) => NavigationActionCreator.fetchMenu(FORM_FACTOR, mode),
  documents: NavigationActionCreator.findDocumentServer,
  reporting: (_, mode) => ReportingSettingsActionCreator.fetchReportingSettings(mode),
  asBuiltTypes: (_, mode) => AsBuiltRemoveInstallActionCreator.fetchAsBuiltUpdTransType(mode),
  opportunityNumbers: (_, mode) => OpportunityNumberSettingsActionCreator.getOpporunityNumberSettings(mode),
  applicationType: (_, mode) => ApplicationActionCreator.getApplicationType(mode),
  polling: (_, mode) => NavigationActionCreator.fetchBaseDataSettings(mode),
};

/** Facts by which only some offices, or devices, go. */
const IS_NEEDED: Readonly<Partial<Record<DayFact, () => boolean>>> = {
  reporting: controlsSeveralOperations,
  asBuiltTypes: () => IsFeatureEnabled('AsBuiltRemoveAndInstall'),
};
/**
 * A fact without an entry in `IS_NEEDED` counts as needed. The conditions are asked at each call,
 * so the result can grow when the features change.
 */
const dueFacts = (facts: readonly DayFact[] = DAY_FACTS): DayFact[] =>
  facts.filter((fact) => !DayFactsStore.isAnswered(fact) && (IS_NEEDED[fact]?.() ?? true));

/** Asks, once the features are known, for the facts that nobody waits for. Without a server its kept answers serve. */
export function askBeside(user: CrmUser): void {
  for (const fact of dueFacts([
    'rights',
    'reporting',
    'asBuiltTypes',
    'opportunityNumbers',
    'applicationType',
  ]))
    void ASK[fact](user);
}

/** Asks for the facts of the day that the server has not answered yet. Rejects while one is left. */
export async function askForFacts(user: CrmUser): Promise<void> {
  // The requests of one round run side by side. Each outcome stays paired with its fact, so that
  // it can be matched with what is left at the end.
  const ask = (facts: readonly DayFact[]) =>
    Promise.all(facts.map(async (fact) => ({ fact, outcome: await ASK[fact](user, 'WAIT_FOR_NETWORK') })));
  const due = dueFacts();
  const first = await ask(due);
  // If the first round switches on `AsBuiltRemoveAndInstall`, `asBuiltTypes` becomes due and is
  // asked here. A fact that failed in the first round is not asked again.
  const second = await ask(dueFacts().filter((fact) => !due.includes(fact))); // new features may need more
  const left = dueFacts();
  // The result itself is not used. Should `resultOf` throw, that error reaches the caller before
  // the general one below.
  for (const { fact, outcome } of [...first, ...second]) if (left.includes(fact)) resultOf(outcome);
  if (left.length) throw new Error(`The server has not told yet: ${left}`);
}
