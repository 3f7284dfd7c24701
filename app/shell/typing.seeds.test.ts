import type { Script } from 'node:vm';
import { base64 } from 'tavrin-common/core/codec/base64';
import { seedsUpTo, testSeeds } from 'tavrin-common/core/testing/seeds';
import { beforeAll } from 'vitest';
import type { Day } from './testing/day/Day';
import { columnOf, fieldsIn, isNumber, keyOf, TYPED } from './testing/day/fields';
import { type DemoForm, ENTRIES, FORMS } from './testing/day/forms';
import { inForm, saveForm } from './testing/day/inForm';
import { loadApp } from './testing/day/loadApp';
import { type Change, changesSince, recordsOf } from './testing/day/office';
import { type Language, meaningOf, textFor } from './testing/day/typing';

let app: Script;
beforeAll(async () => {
  app = await loadApp();
}, 120_000);

const isRefused = (field: Element): boolean => field.getAttribute('aria-invalid') === 'true';
/** Notes are stored encoded. */
const readable = ({ column, value }: Change): unknown =>
  column.endsWith('.TextData') ? base64.decode(String(value)) : value;
const digitsIn = (text: string): string => text.replace(/\D/g, '');

/** Types and pastes into the fields of a form, takes back what it refuses, and compares the rest with what the office gets. */
async function typeAll(day: Day, form: DemoForm, language: Language): Promise<string | undefined> {
  const { page, dice, server } = day;
  const before = recordsOf(server);
  const fields = () => fieldsIn(page, form.within).filter((field) => field.matches(TYPED));
  const first = new Map(fields().map((field) => [keyOf(field), field.value]));
  for (const key of first.keys()) {
    const field = fields().find((one) => keyOf(one) === key);
    if (!field || dice.chance(0.3)) continue;
    const text = textFor(dice, language, isNumber(field));
    day.note(`${key}: "${text}"`);
    await page.type(field, text, dice.chance(0.5));
    // A pattern may only set other characters between the digits.
    if (
      field.value !== text &&
      (isNumber(field) || !digitsIn(text) || digitsIn(field.value) !== digitsIn(text))
    )
      return `${key} makes "${field.value}" of "${text}"`;
  }

  const look = () =>
    fields().map((field) => ({
      key: keyOf(field),
      column: columnOf(field),
      text: field.value,
      isNumeric: isNumber(field),
    }));
  let shown = look();
  for (let tries = 0; !(await saveForm(day, form)); tries++) {
    if (tries > 2) return undefined;
    for (const field of fields())
      if (tries || isRefused(field))
        await page.type(field, first.get(keyOf(field)) || (isNumber(field) ? '1' : ''));
    shown = look();
  }

  const changes = changesSince(before, server);
  for (const { key, column, text, isNumeric } of shown) {
    const meaning = (one = '') => meaningOf(one, column, isNumeric, language);
    const change = changes.find(
      (one) =>
        one.column === (form.countedIn?.[column] ?? column) && (key === column || key.includes(one.key)),
    );
    const [meant, kept] = [meaning(text), change ? readable(change) : meaning(first.get(key))];
    const isSame = typeof meant === 'number' ? Math.abs(Number(kept) - meant) < 1e-9 : (kept ?? '') === meant;
    if (!isSame) return `${key} shows "${text}", and the office has ${JSON.stringify(kept)}`;
  }
  return undefined;
}

const all = [...FORMS, ...ENTRIES];
testSeeds('the office gets what the fields show', seedsUpTo(all.length), (seed) =>
  inForm(seed, app, all, typeAll),
);
