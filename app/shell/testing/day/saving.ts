/*
 * Holds what a form's fields show against what the office has stored after a save. The fields are
 * read before each attempt, because those texts are what the save sends off. Each text's meaning
 * is then compared with the change found in its column, and the first difference comes back as a
 * sentence. Undefined means that all agree, or that the form stayed refused.
 */
import { base64 } from 'tavrin-common/core/codec/base64';
import type { Day } from './Day';
import { columnOf, isNumber, keyOf, typedFieldsIn } from './fields';
import type { DemoForm } from './forms';
import { saveForm } from './inForm';
import { type Change, changesSince, type Records } from './office';
import { type Language, meaningOf } from './typing';

const isRefused = (field: Element): boolean => field.getAttribute('aria-invalid') === 'true';
/** Notes are stored encoded. */
const readable = ({ column, value }: Change): unknown =>
  column.endsWith('.TextData') ? base64.decode(String(value)) : value;

interface Beginning {
  /** The texts of the fields, by their keys. */
  readonly first: ReadonlyMap<string, string>;
  /** What the office had then. */
  readonly before: Records;
}

/** Saves a form, takes back what it refuses, and says what the office has got that its fields don't show. */
export async function saveAndCompare(
  day: Day,
  form: DemoForm,
  { first, before }: Beginning,
  language: Language,
): Promise<string | undefined> {
  const { page, server } = day;
  const look = () =>
    typedFieldsIn(page, form.within).map((field) => ({
      key: keyOf(field),
      column: columnOf(field),
      text: field.value,
      isNumeric: isNumber(field),
    }));
  let shown = look();
  // The first refusal resets just the fields marked invalid, later ones reset all, to their first
  // texts or to 1 for a number without one. A fourth refused save ends the attempt.
  for (let tries = 0; !(await saveForm(day, form)); tries++) {
    if (tries > 2) return undefined;
    for (const field of typedFieldsIn(page, form.within))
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
    // Where the office has no change for a field, its first text must still hold, so that text's
    // meaning is compared instead.
    const [meant, kept] = [meaning(text), change ? readable(change) : meaning(first.get(key))];
    const isSame = typeof meant === 'number' ? Math.abs(Number(kept) - meant) < 1e-9 : (kept ?? '') === meant;
    if (!isSame) return `${key} shows "${text}", and the office has ${JSON.stringify(kept)}`;
  }
  return undefined;
}
