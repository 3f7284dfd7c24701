// The clean-up of pasted markup, and of markup that comes back from the source view.
import { reduceStyle } from './styles';
import { each, eachText, rename, rewrite, type Step, unwrap } from './tree';
import { isWordFormat, WORD_STEPS } from './wordHtml';

/** Event handlers, comments and the tags of a whole page are not named here: they fall to the sanitiser. */
const FOREIGN_ATTRIBUTE = /^(?:xmlns|ng-)/;
/** Elements that mean something with nothing in them. Without its empty cells, a table's columns would shift. */
const MAY_BE_EMPTY = 'img, col, td, th, video, audio, svg, svg *';
/** An empty element also stays when its opening tag has one of these signs: `br`, `hr`, `b`, a link with `href`. */
const KEEPS_EMPTY = /[br/()|]/i;
const BULLET = '·';

function cleanAttributes(element: Element): void {
  for (const name of element.getAttributeNames())
    if (element.localName === 'ul' || FOREIGN_ATTRIBUTE.test(name)) element.removeAttribute(name);
  const style = reduceStyle(element.getAttribute('style') ?? '');
  if (style) element.setAttribute('style', style);
  else element.removeAttribute('style');
}

/** Takes away an element that holds nothing but white space, which stays, since it may part two words. */
function dropIfEmpty(element: Element): void {
  const { textContent: text, childElementCount } = element;
  if (childElementCount || /[^ \t\r\n]/.test(text) || element.matches(MAY_BE_EMPTY)) return;
  const openingTag = element.outerHTML.replace(/<\/[^<]*$/, '');
  const isOneSpace = text === ' ' && element.matches('div, span, p');
  if (isOneSpace || element.matches('ul, ol') || !KEEPS_EMPTY.test(openingTag)) unwrap(element);
}

/** Turns each run of paragraphs that begin with a word processor's bullet into one list. */
const listBullets: Step = (root) => {
  let list: Element | undefined;
  for (const paragraph of root.querySelectorAll('p')) {
    const bullet = paragraph.querySelector(':scope > span:first-child > span')?.parentElement;
    if (bullet?.textContent.trim() !== BULLET || !paragraph.textContent.trim().startsWith(BULLET)) continue;
    bullet.remove();
    const gap = paragraph.previousSibling;
    if (list && gap?.previousSibling === list && gap.nodeValue?.trim() === '') gap.remove();
    if (!list || paragraph.previousSibling !== list) {
      list = paragraph.ownerDocument.createElement('ul');
      paragraph.before(list);
    }
    list.append(rename(paragraph, 'li'));
  }
};

const PASTED_STEPS: readonly Step[] = [
  // A part of a list that was copied is a list of its own.
  each('ol', (list) => list.removeAttribute('start')),
  // A picture comes without what the other page has made of it.
  each('img', (image) => {
    for (const name of ['id', 'style', 'srcset']) image.removeAttribute(name);
  }),
  // An online document comes in one that isn't bold. The caret would stand in front of its last paragraph.
  each('b', (wrapper) => {
    if ((wrapper as HTMLElement).style.fontWeight === 'normal') unwrap(wrapper);
  }),
];

const STEPS: readonly Step[] = [
  each('*', cleanAttributes),
  eachText((text) => text.replace(/[ \t\r\n]{2,}/g, ' ')),
  each('*', dropIfEmpty),
  listBullets,
];

/** Markup without foreign attributes, empty elements and what a word processor adds, and safe for the page. */
export function getCleanedHtml(html?: string | null, isPasted = true): string {
  const steps = [
    ...(html && isWordFormat(html) ? WORD_STEPS : []),
    ...(isPasted ? PASTED_STEPS : []),
    ...STEPS,
  ];
  return html ? rewrite(html, steps) : '';
}
