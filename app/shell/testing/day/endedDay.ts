// A day on which the system ends the app between two keys, and the technician goes on where he was.
import type { Script } from 'node:vm';
import { Day } from './Day';
import { columnOf, fieldsIn, isNumber, keyOf, pickAnother, TYPED } from './fields';
import { beginEdit, type DemoForm, fillIn, pressSave } from './forms';
import { goHome, openTab, sendJob } from './hands';
import { BY_THE_WAY, changesSince, recordsOf } from './office';
import { saveAndCompare } from './saving';
import { PLACES_OF_DAYS } from './spots';
import { type Language, meaningOf } from './typing';

/** Visits after that each place has had its own. */
const MORE_VISITS = 3;
/** A form that stands already gets its fields by then. */
const LOADED_MS = 1_000;
/** A text is handed on when the typing pauses. */
const PAUSE_MS = 400;
/** Calls into the databases that a save takes at most, with what follows it. */
const CALLS_OF_A_SAVE = 25;
const PART = 'ServiceLine.ProductNo';
type Texts = ReadonlyMap<string, string>;

/** One place, and what the technician knows of it. */
class Spot {
  /** What its fields show without entries, and what they showed last. */
  #untyped: Texts | undefined;
  #shown: Texts = new Map();
  /** Whether its fields are open without a tap on Edit. */
  #isOpenAtOnce: boolean | undefined;
  hasEntries = false;
  #isOfAnotherPart = false;

  constructor(
    readonly day: Day,
    readonly form: DemoForm,
    readonly language: Language,
  ) {}

  #fields = (): HTMLInputElement[] => fieldsIn(this.day.page, this.form.within);
  #textOf(field: HTMLInputElement): string {
    if (field.type === 'checkbox') return String(field.checked);
    return field.matches(TYPED) ? field.value : this.day.page.text(field);
  }
  /**
   * A number is written in another way once its field was left, a field that opens with 0 is empty, and a picked item's
   * name comes after its code.
   */
  #isSame(field: HTMLInputElement, text: string): boolean {
    const meaning = (one: string) =>
      field.matches(TYPED)
        ? meaningOf(one, columnOf(field), isNumber(field), this.language) || ''
        : one.split(' - ')[0];
    return meaning(this.#textOf(field)) === meaning(text);
  }
  #look = (): Texts => new Map(this.#fields().map((field) => [keyOf(field), this.#textOf(field)]));

  /** Opens it. What was typed must stand there, ready to be saved, and nothing else. */
  async visit(): Promise<void> {
    const { day, form, hasEntries } = this;
    day.note(`${form.name}${hasEntries ? ', where something was typed' : ''}`);
    await this.#open();
    if (!hasEntries) await beginEdit(day.page, form);
    await day.device.advance(1_000);
    if (!this.#fields().length) throw new Error(`${form.name} has no fields: ${day.page.text()}`);
    for (const [key, text] of (hasEntries ? this.#shown : this.#untyped) ?? []) {
      const field = this.#fields().find((one) => keyOf(one) === key);
      const isClock = key.endsWith('DATE') && text === this.#untyped?.get(key);
      if (!isClock && !(field && this.#isSame(field, text)))
        throw new Error(`${form.name}: ${key} was "${text}" and is "${field && this.#textOf(field)}"`);
    }
    const shown = this.#look();
    if (!hasEntries) this.#untyped = shown;
    this.#shown = shown;
    this.hasEntries ||= form.begin !== undefined;
  }

  async #open(): Promise<void> {
    const { day, form, hasEntries } = this;
    await form.open(day.page);
    await day.device.advance(LOADED_MS);
    const isOpen = this.#fields().length > 0;
    this.#isOpenAtOnce ??= isOpen;
    if (isOpen !== (hasEntries || this.#isOpenAtOnce))
      throw new Error(`${form.name}: ${isOpen ? 'in' : 'not in'} edit mode`);
  }

  /** Whether it can't be found or changed any more once it was saved, as hours that were handed in or a line of another part. */
  get isFinal(): boolean {
    const isHandedIn = this.#shown.get('ServiceAssignmentReportedTime.ForApproval') === 'true';
    return this.form.isFinal || isHandedIn || this.#isOfAnotherPart;
  }

  /** Changes one field. A text may be cut off between two of its keys. */
  async type(): Promise<void> {
    const { day, form } = this;
    const field = day.dice.pick(this.#fields());
    const key = keyOf(field);
    if (field.matches(TYPED)) {
      const text = isNumber(field)
        ? String((Number.parseInt(field.value, 10) || 2) + 1)
        : String(4321 + day.nextNumber());
      const begun = text.slice(0, 1 + day.dice.below(text.length));
      const keys = begun === field.value ? text : begun;
      day.note(`${key}: "${keys}"`);
      await day.page.typeKeys(field, keys, PAUSE_MS);
      await day.device.advance(PAUSE_MS);
    } else {
      await pickAnother(day, field);
      await day.device.advance(1_000);
      day.note(`${key}: ${this.#look().get(key)}`);
    }
    this.#shown = this.#look();
    this.hasEntries =
      form.begin !== undefined || [...this.#shown].some(([each, text]) => text !== this.#untyped?.get(each));
  }

  /** Whoever leaves and says yes gives up what he has typed. */
  async giveUp(): Promise<void> {
    this.day.note('given up');
    await goHome(this.day.page);
    this.hasEntries = false;
  }

  /** Saves, and has the app ended meanwhile. What was typed is then saved or still typed, and never both. */
  async endDuringSave(): Promise<void> {
    const { day, form } = this;
    const before = recordsOf(day.server);
    const calls = 1 + day.dice.below(CALLS_OF_A_SAVE);
    day.note(`ended during the save, after ${calls} calls`);
    day.device.killAfter(calls);
    await day.attempt(() => pressSave(day));
    await day.reopen();
    await form.open(day.page);
    await day.device.advance(LOADED_MS);
    const way = ['Cancel', 'Back'].find((name) => day.page.named('button', name));
    if (way) await day.page.press(way); // beside a list, a form has neither unless it is edited
    await day.page.idle();
    const isTyped = day.page.front !== day.page.body; // whoever leaves is asked
    await this.giveUp();
    if (form.job) {
      await openTab(day.page, form.job, 'Details');
      await sendJob(day.page);
    }
    await day.pass(3);
    const saved = changesSince(before, day.server).filter(({ column }) => !BY_THE_WAY.test(column));
    if (isTyped === saved.length > 0)
      throw new Error(
        `${form.name}: ${isTyped ? 'still typed, though saved' : 'neither typed nor saved'} ${JSON.stringify(saved)}`,
      );
    await goHome(day.page);
  }

  /** Saves what was typed. Nothing of it waits any more when the app is opened again. */
  async save(): Promise<void> {
    const { day, form, language } = this;
    const beginning = { first: this.#untyped ?? new Map(), before: recordsOf(day.server) };
    this.#isOfAnotherPart = beginning.first.get(PART) !== this.#shown.get(PART);
    const wrong = await saveAndCompare(day, form, beginning, language);
    if (wrong) throw new Error(wrong);
    this.#untyped = undefined; // what was saved stands there now
    if (this.#isOpenAtOnce || this.#fields().length) return; // refused
    await day.reopen();
    this.hasEntries = false;
    await this.#open();
  }
}

async function signOutAndIn(day: Day, ...users: readonly string[]): Promise<void> {
  for (const user of users) {
    await day.signOut();
    await day.signIn(user);
  }
}
async function clearUserData(day: Day): Promise<void> {
  await day.signOut();
  for (const name of ['Connection Settings', 'Clear the user data', 'Save']) await day.page.press(name);
  await day.signIn('mlind');
}
async function endSignIn(day: Day): Promise<void> {
  const { page, server } = day;
  server.failures.order({ on: '/REST/', times: 'always', failure: { kind: 'refused' } });
  await page.press('More');
  await page.press('Refresh');
  await page.see('sign-in has expired');
  server.failures.clear();
  await page.press('Close');
  await day.signIn('mlind');
}
/** What happens between two visits: usually nothing. */
const BETWEEN: readonly (readonly [what: string, happen: (day: Day) => Promise<void>, isEnd: boolean])[] = [
  ['another user signs in', (day) => signOutAndIn(day, 'jberg', 'mlind'), true],
  ['the user data is cleared', clearUserData, true],
  ['the sign-in ends', endSignIn, false],
  ['the same user signs out and in', (day) => signOutAndIn(day, 'mlind'), false],
];

export const SEEDS_OF_ENDED_DAYS = PLACES_OF_DAYS.length;

export async function liveThroughEnds(seed: number, app: Script): Promise<void> {
  const places = PLACES_OF_DAYS[seed % PLACES_OF_DAYS.length] ?? [];
  const turn = seed + Math.floor(seed / PLACES_OF_DAYS.length);
  const language = turn & 2 ? 'de-DE' : 'en-US';
  const isModern = turn % 2 === 0 && !places.slice(0, 2).some(({ isClassic }) => isClassic);
  const forms = places.filter(({ isClassic }) => !isModern || !isClassic);
  const day = await Day.begin(seed, app, {
    screen: turn % 3 === 0 && !forms.some(({ needsTablet }) => needsTablet) ? 'phone' : 'tablet',
    isModern,
    language,
    hasDelays: Boolean(turn & 4),
    features: Object.assign({}, ...forms.map(({ features }) => features)),
    prepare: (server) => {
      for (const form of forms) fillIn(server, form);
    },
  });
  const { dice } = day;
  const spots = forms.map((form) => new Spot(day, form, language));
  try {
    for (const spot of spots) {
      await spot.visit();
      await spot.giveUp();
    }
    for (const spot of [...spots, ...Array.from({ length: MORE_VISITS }, () => dice.pick(spots))]) {
      await spot.visit();
      await spot.type();
      if (dice.chance(0.2)) await spot.giveUp();
      else await day.reopen();
      if (dice.chance(0.8)) continue;
      const [what, happen, isEnd] = dice.pick(BETWEEN);
      day.note(what);
      await happen(day);
      if (isEnd) for (const each of spots) each.hasEntries = false;
    }
    const spot = dice.pick(spots);
    await spot.visit();
    await spot.type();
    await spot.save();
    if (spot.form.save || spot.isFinal) return;
    await spot.giveUp();
    await spot.visit();
    await spot.type();
    await spot.endDuringSave();
  } catch (error) {
    throw day.blame(String((error as Error).stack));
  }
}
