import { seedsUpTo, testSeeds } from 'tavrin-common/core/testing/seeds';
import type { Day } from './testing/day/Day';
import { columnOf, isNumber, keyOf, typedFieldsIn } from './testing/day/fields';
import { type DemoForm, ENTRIES, FORMS } from './testing/day/forms';
import { inForm } from './testing/day/inForm';
import { loadApp } from './testing/day/loadApp';
import { recordsOf } from './testing/day/office';
import { saveAndCompare } from './testing/day/saving';
import { isSameNumber, type Language, textFor } from './testing/day/typing';

const app = await loadApp();

const digitsIn = (text: string): string => text.replace(/\D/g, '');

/** Types and pastes into the fields of a form, takes back what it refuses, and compares the rest with what the office gets. */
async function typeAll(day: Day, form: DemoForm, language: Language): Promise<string | undefined> {
  const { page, dice, server } = day;
  const before = recordsOf(server);
  const fields = () => typedFieldsIn(page, form.within);
  const first = new Map(fields().map((field) => [keyOf(field), field.value]));
  for (const key of first.keys()) {
    const field = fields().find((one) => keyOf(one) === key);
    if (!field || dice.chance(0.3)) continue;
    const text = textFor(dice, language, isNumber(field));
    day.note(`${key}: "${text}"`);
    await page.type(field, text, dice.chance(0.5));
    // A pattern may only set other characters between the digits, and the blanks around a line are no part of it.
    const isSameText = digitsIn(text)
      ? digitsIn(field.value) === digitsIn(text)
      : field.value.trim() === text.trim();
    const isSame = isNumber(field)
      ? field.value === text || isSameNumber(field.value, text, columnOf(field), language)
      : isSameText;
    if (!isSame) return `${key} makes "${field.value}" of "${text}"`;
  }

  return saveAndCompare(day, form, { first, before }, language);
}

const all = [...FORMS, ...ENTRIES];
testSeeds('the office gets what the fields show', seedsUpTo(all.length), (seed) =>
  inForm(seed, app, all, typeAll),
);
