// Cleaning works on a tree that is no part of the page, and always ends with the sanitiser: whatever is rewritten
// after the sanitiser can turn into something that it never saw.
import type { Config } from 'dompurify';
import { cleanMarkup } from '../../core/cleanMarkup';
import { RICH } from '../../core/sanitize';

/** A style sheet would restyle the whole page, and a form or its fields would send data or join the page's form. */
const FORBID_TAGS = ['style', 'form', 'input', 'button', 'select', 'textarea'];

/** A link that takes no typing can be clicked, and stays so. */
const ADD_ATTR = (name: string, tag: string): boolean =>
  (RICH.ADD_ATTR as string[]).includes(name) || (tag === 'a' && name === 'contenteditable');

/** An editor's text outlives the page and its own addresses, such as "blob:". */
const WRITTEN: Config = { ...RICH, ADD_ATTR, FORBID_TAGS, ALLOW_UNKNOWN_PROTOCOLS: false };

/** Makes markup fit for an editor: nothing that runs, no style sheet and no form. */
export const cleanContent = (html: string): string => cleanMarkup(html, WRITTEN);

export type Step = (root: DocumentFragment) => void;

/** Runs steps on the tree of some markup, and gives the sanitised result. */
export function rewrite(html: string, steps: readonly Step[]): string {
  const inert = document.createElement('template');
  // The first pass spares the steps hostile trees. It leaves applets, so that a step can drop their content too.
  inert.innerHTML = cleanMarkup(html, { ...WRITTEN, ADD_TAGS: ['use', 'applet'] });
  for (const step of steps) step(inert.content);
  return cleanContent(inert.innerHTML);
}

/** A step that visits the elements that match, the inner ones first. */
export const each =
  (selector: string, visit: (element: Element) => void): Step =>
  (root) => {
    for (const element of [...root.querySelectorAll(selector)].reverse()) visit(element);
  };

/** A step that rewrites all texts but those of `pre` elements, in which white space is content. */
export const eachText =
  (change: (text: string) => string): Step =>
  (root) => {
    root.normalize();
    const walker = root.ownerDocument.createTreeWalker(root, NodeFilter.SHOW_TEXT);
    for (let node = walker.nextNode(); node; node = walker.nextNode())
      if (!node.parentElement?.closest('pre')) node.nodeValue = change(node.nodeValue ?? '');
  };

export const unwrap = (element: Element): void => element.replaceWith(...element.childNodes);

/** Puts a new element with the same children in the place of one, and gives it. */
export function rename(element: Element, tag: string): HTMLElement {
  const renamed = element.ownerDocument.createElement(tag);
  renamed.append(...element.childNodes);
  element.replaceWith(renamed);
  return renamed;
}
