/*
 * Wraps matches of a term in `mark` elements and unwraps them again. The walk works on one text
 * node at a time, so a match that runs across two elements is not found.
 */
import { definePlugin } from './plugin';
import { stringUtils } from './strings';

function innerHighlight(node: Node, pattern: RegExp): void {
  if (node instanceof Text) {
    const parts = node.data.split(pattern); // every second one is a match
    if (parts.length === 1) return;
    node.replaceWith(
      ...parts.map((part, index) => {
        if (index % 2 === 0) return part;
        const found = document.createElement('mark');
        found.className = 'highlight';
        found.textContent = part;
        return found;
      }),
    );
  } else if (!/script|style/i.test(node.nodeName)) {
    // Works on a copy, because replacing a text changes the live `childNodes`.
    for (const child of [...node.childNodes]) innerHighlight(child, pattern);
  }
}

/** Marks each occurrence of a term in the texts of an element, in either case. */
definePlugin('highlight', (element, term: string) => {
  // The group makes `split` keep the matches: "a cat" split by "cat" gives "a ", "cat", "".
  if (term) innerHighlight(element, new RegExp(`(${stringUtils.escapeRegExp(term)})`, 'i'));
});

definePlugin('unhighlight', (element) => {
  for (const found of element.querySelectorAll('mark.highlight')) found.replaceWith(found.textContent);
  // Joins the text pieces again, so that a later term can match across them.
  element.normalize();
});

declare global {
  interface JQuery {
    highlight(term: string): this;
    unhighlight(): this;
  }
}
