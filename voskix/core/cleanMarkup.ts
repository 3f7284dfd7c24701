import DOMPurify, { type Config, type DOMPurify as Purifier } from 'dompurify';
import { LINKABLE } from './addresses';

/** The elements that a fragment must stand in to be read, found by the fragment's first tag. */
const SURROUNDINGS: readonly (readonly [firstTag: RegExp, wrappers: readonly string[]])[] = [
  [/^t[dh]$/, ['table', 'tbody', 'tr']],
  [/^tr$/, ['table', 'tbody']],
  [/^col$/, ['table', 'colgroup']],
  [/^(?:thead|tbody|tfoot|caption|colgroup)$/, ['table']],
  [/^(?:tspan|text|g|use|defs|path|rect|circle|ellipse|line|polyline|polygon)$/, ['svg']],
];

const FIELD = /^(?:input|select|textarea|button)$/i;
/** Members of every element that a form can do without. */
const DISPENSABLE = /^(?:id|part|prefix|role|slot)$/;

let purifier: Purifier | undefined;

/** Makes the library's own instance of the cleaner, whose rules must not reach other users of DOMPurify. */
function makePurifier(): Purifier {
  const purify = DOMPurify(window);
  // An icon shows a symbol of this very page. A reference elsewhere would bring in foreign content.
  purify.addHook('uponSanitizeAttribute', (node, attribute) => {
    if (node.nodeName.toLowerCase() !== 'use' || !attribute.attrName.endsWith('href')) return;
    const [page, fragment] = attribute.attrValue.split('#');
    attribute.keepAttr = fragment !== undefined && (!page || page === location.href.split('#')[0]);
  });
  // Left to itself, the cleaner takes names such as "title" or "name" from a form's fields, and so their entries.
  purify.addHook('uponSanitizeAttribute', (node, attribute) => {
    const { attrName, attrValue: name } = attribute;
    if (!FIELD.test(node.nodeName) || (attrName !== 'id' && attrName !== 'name')) return;
    // A field hides the member of its form that has its name. What every element has must stay within reach.
    if (/^\w+$/.test(name) && (DISPENSABLE.test(name) || !(name in Element.prototype)))
      attribute.forceKeepAttr = true;
  });
  return purify;
}

/** Cleans markup with DOMPurify. Parts of a table or a drawing, which a parser drops when they stand alone, stay. */
export function cleanMarkup(markup: string, given: Config): string {
  purifier ??= makePurifier();
  const config: Config = { ...given, ALLOWED_URI_REGEXP: LINKABLE };
  const firstTag = /<([a-z][^\s/>]*)/i.exec(markup)?.[1]?.toLowerCase() ?? '';
  const [, wrappers] = SURROUNDINGS.find(([tags]) => tags.test(firstTag)) ?? [];
  if (!wrappers) return purifier.sanitize(markup, config);

  const { ALLOWED_TAGS: allowed } = config;
  const body = purifier.sanitize(wrappers.map((name) => `<${name}>`).join('') + markup, {
    ...config,
    ...(allowed && { ALLOWED_TAGS: [...allowed, ...wrappers] }),
    // These tags are read differently in a drawing and in a page, and the fragment may be put into either.
    FORBID_TAGS: [...(config.FORBID_TAGS ?? []), 'style', 'title'],
    RETURN_DOM: true,
  }) as HTMLElement;
  for (const name of wrappers) {
    const found = [...body.querySelectorAll(name)];
    const unwanted = allowed && !allowed.includes(name) ? found : found.slice(0, 1);
    for (const element of unwanted) element.replaceWith(...element.childNodes);
  }
  return body.innerHTML;
}
