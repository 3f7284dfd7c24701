/*
 * Turns a template and data into markup, level by level. `compile` repeats a template for each
 * item, `render` cuts it at its outermost sections, and `fillValues` fills the tags between them.
 * Each item's fields are laid over a copy of the surrounding context, so inner levels see outer
 * values without changing them.
 */
import { escapeHTML } from './escape';

/** The values that a template can name. The empty key holds the current item, which templates call ".". */
type Context = Readonly<Record<string, unknown>>;

const SECTION_TAG = /\{\{([#^/])(.+?)\}\}/g;
/**
 * Three braces are tried first, or `{{{x}}}` would match as a name that begins with a brace.
 */
const VALUE_TAG = /\{\{\{(.+?)\}\}\}|\{\{([&>!]?)(.+?)\}\}/g;

/**
 * Fills a template: `{{name}}` as text, `{{{name}}}` as markup, `{{#name}}...{{/name}}` once for each item or for
 * a true value, `{{^name}}...{{/name}}` where there is none, `{{>name}}` a template in the data.
 */
function compile(template: string, data: unknown, context: Context = {}, inverted = false): string {
  const items = Array.isArray(data) ? data : data ? [data] : [];
  if (inverted) return items.length ? '' : render(template, context);
  return items.map((item) => render(template, { ...context, ...fieldsOf(item), '': item })).join('');
}
const fieldsOf = (item: unknown): object => (typeof item === 'object' && item !== null ? item : {});

function render(template: string, context: Context): string {
  let markup = '';
  let depth = 0;
  let start = 0;
  let isInverted = false;
  for (const { 0: tag, 1: kind, 2: name = '', index } of template.matchAll(SECTION_TAG)) {
    if (kind === '/') {
      // Depth alone pairs the tags: in `{{#a}}1{{#a}}2{{/a}}3{{/a}}` it goes 1, 2, 1, 0, and the
      // inner pair stays in the body for the next `compile`.
      if (depth === 0 || --depth > 0) continue;
      markup += renderSection(name, template.slice(start, index), isInverted, context);
    } else {
      if (depth++ > 0) continue;
      markup += fillValues(template.slice(start, index), context);
      isInverted = kind === '^';
    }
    start = index + tag.length;
  }
  return markup + fillValues(template.slice(start), context);
}

function renderSection(name: string, body: string, isInverted: boolean, context: Context): string {
  const value = lookUp(name, context);
  if (typeof value !== 'function' || isInverted) return compile(body, value, context, isInverted);
  // The function gets the body unfilled, and its result goes in unescaped.
  return asText(value.call(context, body, (text: string) => compile(text, context)));
}

function fillValues(text: string, context: Context): string {
  return text.replace(VALUE_TAG, (_tag, raw?: string, kind?: string, name = '') => {
    if (kind === '!') return '';
    const value = asText(lookUp(raw ?? name, context));
    // The context is the data here, so "." inside the inserted template means the whole context,
    // not the current item.
    if (kind === '>') return value && compile(value, context);
    return raw || kind === '&' ? value : escapeHTML(value);
  });
}

function lookUp(name: string, context: Context): unknown {
  if (name === '.') return context[''];
  const [first = '', ...rest] = name.split('.');
  // A key that itself contains a dot, such as "a.b", counts when "a" holds nothing truthy.
  if (!context[first] && name in context) return context[name];
  return rest.reduce<unknown>((value, part) => (value as Context | null | undefined)?.[part], context[first]);
}
/**
 * Only null and undefined vanish: 0 gives "0".
 */
const asText = (value: unknown): string => (value === undefined || value === null ? '' : String(value));

export const Tmpl = {
  compile: (template: string, data: unknown, context?: Context, inverted?: boolean): string =>
    compile(template, data, context, inverted),
};
