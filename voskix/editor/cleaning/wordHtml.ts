// The markup of word processors. Their comments, declarations, style sheets and prefixed tags fall to the sanitiser.
import { each, eachText, rename, rewrite, type Step } from './tree';

const WORD_SIGNS = /class=["']?Mso|style=["'][^>]*\bmso-|urn:schemas-[\w-]+:office|<[ow]:\w/i;
const SPACE_RUN = /^\s*mso-spacerun\s*:\s*yes\s*;?\s*$/i;

export const isWordFormat = (html: string): boolean => WORD_SIGNS.test(html);

/** Replaces a span that only holds a run of spaces by a run of about that width which does not collapse. */
function keepSpaceRun(span: Element): void {
  const spaces = span.textContent;
  if (!SPACE_RUN.test(span.getAttribute('style') ?? '') || spaces.trim()) return;
  const kept = spaces.replace(/./s, ' ').slice(Math.floor(spaces.length / 2));
  span.replaceWith([...kept].join('\u00a0'));
}

export const WORD_STEPS: readonly Step[] = [
  // The images are files on the author's disk.
  each('img, applet', (element) => element.remove()),
  each('s', (element) => void rename(element, 'strike')),
  each('span[style]', keepSpaceRun),
  each('[class^="Mso"]', (element) => element.removeAttribute('class')),
  eachText((text) => text.replace(/[\r\n]/g, ' ')),
];

export const cleanWordHtml = (html: string): string => rewrite(html, WORD_STEPS);
