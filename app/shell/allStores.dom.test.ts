/*
 * Guards the rule that nothing of one user is left in the stores for the next. The first test
 * reads the answers of the stores before anybody signs in, fills them with a day's work, and
 * compares them again after another user has signed in. The second reads the source text instead
 * and looks for fields that are kept outside `hold`, which the first would miss if its day never
 * filled them.
 */
import { readdirSync, readFileSync } from 'node:fs';
import { basename, join } from 'node:path';
import { newDevice } from 'tavrin-common/actions/testing/newDevice';
import { expect, test, vi } from 'vitest';

/** State that belongs to the device, whoever uses it. */
const OF_DEVICE = [
  'AppStore.ts #name',
  'ApplicationStore.ts #isInitialized',
  'UXSettingsStore.ts #useModernUi',
];
/** The new user and their texts are there with the sign-in. */
const WITH_SIGN_IN = ['SigninStore', 'StringTableStore'];
/**
 * The capital after the verb keeps names such as "issue" or "hash" from being called.
 */
const QUESTION = /^(get|is|has|check)[A-Z]/;

/** Every getter of a store, and every operation that asks something without an argument, with its answer. */
function answersOf(store: object): [string, unknown][] {
  const answers: [string, unknown][] = [];
  // Getters and methods lie on the prototypes, so the walk goes up through the base classes and
  // ends before what every object has.
  for (let owner = store; owner !== Object.prototype; owner = Object.getPrototypeOf(owner))
    for (const [name, { get, value }] of Object.entries(Object.getOwnPropertyDescriptors(owner))) {
      // A function that needs an argument has a length above 0 and is not asked.
      const ask = get ?? (QUESTION.test(name) && value?.length === 0 ? value : undefined);
      // The version is recorded as undefined, so it cannot make two readings differ. `call` is
      // needed because a getter taken from a prototype has no store of its own.
      const answer: unknown = name === 'version' ? undefined : ask?.call(store);
      // A rejected promise would fail the run if nobody caught it. Other answers are cloned, or a
      // store that changes its object in place would change the earlier reading too.
      if (answer instanceof Promise)
        answer.catch(() => undefined); // from a database, not from the store
      else if (ask) answers.push([name, structuredClone(answer)]);
    }
  return answers;
}

test('another user finds every store as empty as the first one did', async () => {
  const { start, during } = await newDevice();
  const app = await start();
  const { frameworkStores } = await import('tavrin-common/stores/allStores');
  const { appStores } = await import('./allStores');
  const { Store } = await import('tavrin-common/stores/Store');
  const { dispatch } = await import('tavrin-common/common/dispatch/CommonDispatcher');
  const { Dispatcher } = await import('../base/dispatch/Dispatcher');
  const { prefetch } = await import('./prefetch/prefetchChain');
  const { CalendarFilterStore } = await import('../base/state/CalendarFilterStore');
  const { MaterialStore } = await import('tavrin-common/stores/MaterialStore');
  const { ViewTransactionStore } = await import('tavrin-common/stores/ViewTransactionStore');
  const stores = Object.values({ ...frameworkStores, ...appStores })
    .flatMap((module) => Object.entries(module))
    .filter(([name, store]) => store instanceof Store && !WITH_SIGN_IN.includes(name));
  const answers = () =>
    Object.fromEntries(stores.map(([name, store]) => [name, Object.fromEntries(answersOf(store))]));
  // This has to be read before the first sign-in, as all later readings are measured against it.
  const empty = answers();

  await app.signIn('mlind');
  const user = app.SigninStore.getCurrentUser()?.user;
  if (!user) throw new Error('Nobody is signed in');
  await during(prefetch(user, () => undefined));
  dispatch('SAVE_SERVICELINE_TO_CART_DONE', { ServiceLine: { Qty: 1 } });
  dispatch('CREATE_NOTEBOOK_DONE', { entityData: { PrimaryKey: 'N' }, textData: 'Pump replaced' });
  dispatch('CREATE_ENTITY_DONE', { entityName: 'ServiceLine', entityData: { PrimaryKey: 'L' } });
  dispatch('ON_LIST_ITEM_CHANGED', { primaryKey: 'L', editableColumn: 'ServiceLine.Qty', reportValue: 2 });
  dispatch('LIST_BY_EQUIPMENTID_SUCCESS', [{ PrimaryKey: 'H', EquipmentID: 'E' }]);
  MaterialStore.choose({ searchBarValue: 'seal' });
  ViewTransactionStore.setEditedFieldName('ServiceAssignment.ServiceID');
  Dispatcher.dispatch('QM_SYNC_ERROR', true);
  // Waits until the last dispatch has arrived, so that the sign-out meets filled stores.
  await vi.waitFor(() => expect(CalendarFilterStore.isQMSyncErrorEncounterred()).toBe(true));

  // The same user finds the work as it was left.
  await during(app.signinActionCreator.signOut());
  await app.signIn('mlind');
  const used = Object.entries(answers()).filter(
    ([name, now]) => JSON.stringify(now) !== JSON.stringify(empty[name]),
  );
  // Proves that the work has left traces. Without this, the comparison at the end would also pass
  // if nothing had ever been filled.
  expect(used.map(([name]) => name)).toEqual(
    expect.arrayContaining([
      'MaterialStore',
      'DetailStore',
      'FeatureStore',
      'PrefetchStore',
      'CalendarFilterStore',
    ]),
  );

  await during(app.signinActionCreator.signOut());
  await app.signIn('jberg');
  expect(app.SigninStore.getCurrentUser()?.user.LoginName).toBe('jberg');
  expect(answers()).toEqual(empty);
});

// The day above cannot fill every field, least of all those of stores to come.
test('no store keeps state outside `hold`, or lies where the start does not load it', () => {
  const house = join(import.meta.dirname, '../..');
  const sources = ['framework', 'app']
    .flatMap((folder) =>
      readdirSync(join(house, folder), { recursive: true, encoding: 'utf8' }).map((file) =>
        join(folder, file),
      ),
    )
    .filter((file) => /(?<!\.test)\.tsx?$/.test(file) && !/node_modules|dist/.test(file))
    .map((file) => ({ file, text: readFileSync(join(house, file), 'utf8') }));
  // A class is taken from its unindented first line to the next line that begins with a closing
  // brace.
  const STORE_CLASS =
    /^(?:export )?(?:abstract )?class \w+ extends (?:(?:Base)?Store|FormNotes|OpenRecord|OpenForm)\b.*?^}/gms;
  const stores = sources.filter(({ text }) => text.match(STORE_CLASS));
  // A pattern that no longer matches the sources would find no stores and let the checks below
  // pass on nothing.
  expect(stores.length).toBeGreaterThan(40);

  const isLoaded = (file: string) =>
    /^(app\/.*Store|framework\/stores\/(\w+Store(V2)?|detail\/\w+))\.ts$/.test(file);
  expect(stores.map(({ file }) => file).filter((file) => !isLoaded(file))).toEqual([]);

  // A field is known by its indent of two blanks and the sign after its name: `#name = ''` gives
  // "#name", while `clear()` is no match because of the bracket.
  const FIELD = /^ {2}(?:private |protected )?(?:(#?\w+)[?:; ]|readonly (#?\w+)(?::.*)? = (?:new |\[|\{))/gm;
  const unheld = stores.flatMap(({ file, text }) => {
    const fields = [...(text.match(STORE_CLASS) ?? []).join('\n').matchAll(FIELD)];
    // A `let` at the top of a store's module outlives a user just as a field does, so it counts
    // too.
    const names = [...fields, ...text.matchAll(/^let (\w+)/gm)].map((match) => match[1] ?? match[2] ?? '');
    return names
      .filter((name) => !/^(get|set|async|readonly|override|private|protected|static)$/.test(name))
      .map((name) => `${basename(file)} ${name}`);
  });
  // The lists are compared in sorted order, capitals before small letters, so an addition to
  // `OF_DEVICE` has to stand in its sorted place.
  expect(unheld.sort()).toEqual(OF_DEVICE);
});
