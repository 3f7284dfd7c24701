const ENTITIES: Readonly<Record<string, string>> = {
  '&': '&amp;',
  '<': '&lt;',
  '>': '&gt;',
  '"': '&quot;',
  "'": '&apos;',
  '\\': '&bsol;',
};
const entity = (sign: string): string => ENTITIES[sign] ?? sign;

/** Escapes a text for use in markup, also inside a quoted attribute. */
export function escapeHTML(text: string): string;
export function escapeHTML<T>(value: T): T;
export function escapeHTML(value: unknown): unknown {
  return typeof value === 'string' ? value.replace(/[&<>"'\\]/g, entity) : value;
}
/** Escapes like `escapeHTML`, but leaves the apostrophe: not for attributes in single quotes. */
export function htmlEntities(value: unknown): string {
  return String(value).replace(/[&<>"\\]/g, entity);
}
/** Writes any value as escaped text; null and undefined are the empty text. */
export const asText = (value: unknown): string => escapeHTML(String(value ?? ''));
