// The pieces that formatters share.
import { asText, escapeHTML } from '../../core/escape';
import { createIcon } from '../../core/icons';
import { stripHTML } from '../../core/sanitize';

const SIGNS: Readonly<Record<string, string>> = {
  amp: '&',
  lt: '<',
  gt: '>',
  quot: '"',
  apos: "'",
  bsol: '\\',
};

/** A row's value as formatters get it: a text is escaped, and so is each text of a list. */
export const escapeValue = (value: unknown): unknown =>
  Array.isArray(value) ? value.map(escapeValue) : escapeHTML(value);

/** Undoes `escapeHTML` without the help of a document. */
export const unescaped = (text: string): string =>
  text.replace(/&(amp|lt|gt|quot|apos|bsol);/g, (entity, name: string) => SIGNS[name] ?? entity);

/** The text that a formatter's markup shows. */
export const shownText = (markup: string): string => unescaped(stripHTML(markup));

/** The markup of a value that went through `escapeValue`. What is no text yet is escaped when it becomes one. */
export function textOf(value: unknown): string {
  if (typeof value === 'string') return value;
  if (typeof value === 'number') return String(value);
  return Array.isArray(value) ? value.map(textOf).join(',') : asText(value);
}

/** Joins the class names that are there. */
export const classes = (...names: unknown[]): string => names.filter(Boolean).join(' ');

/** An attribute with a blank before it, or nothing for an empty value. The value is markup already. */
export const attribute = (name: string, value: unknown): string =>
  value ? ` ${name}="${String(value).replaceAll('"', '&quot;')}"` : '';

/** An icon that has its own name as a class. */
export const namedIcon = (icon: string): string => createIcon({ icon, classes: `icon-${icon}` });
