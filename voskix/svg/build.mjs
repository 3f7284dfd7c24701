// Draws the icon sprite from the icon package: `icons.json` says which of its icons stands for which of our names.
import { readFileSync } from 'node:fs';
import { createRequire } from 'node:module';
import { dirname } from 'node:path';

const require = createRequire(import.meta.url);
const pack = dirname(require.resolve('@tabler/icons/package.json'));
/** Our own mark: a round bar, held in a V block. */
const LOGO =
  '<symbol id="icon-logo" viewBox="0 0 64 64"><path d="M10 28h5.5L32 44.5 48.5 28H54v26H10z" fill="currentColor" stroke="none"/><circle cx="32" cy="22.5" r="12.5" fill="#80ce4d" stroke="none"/></symbol>';

/** The list, our name to theirs; a star before it asks for the filled form. */
export const iconNames = /** @type {Record<string, string>} */ (
  JSON.parse(readFileSync(new URL('icons.json', import.meta.url), 'utf8'))
);

/** All symbols in one hidden element, to be put into the page. */
export function drawSprite() {
  const symbols = Object.entries(iconNames).map(([name, drawing]) => {
    const isFilled = drawing.startsWith('*');
    const file = `${pack}/icons/${isFilled ? 'filled' : 'outline'}/${drawing.replace('*', '')}.svg`;
    const paths = readFileSync(file, 'utf8')
      .replace(/<path stroke="none" d="M0 0h24v24H0z"[^>]*>/, '')
      .replace(/^[\s\S]*?<svg[^>]*>|<\/svg>\s*$/g, '')
      .replace(/\s*\n\s*/g, '')
      .replace(/ \/>/g, '/>');
    const content = isFilled ? `<g fill="currentColor" stroke="none">${paths}</g>` : paths;
    return `<symbol id="icon-${name}" viewBox="0 0 24 24">${content}</symbol>`;
  });
  return `<svg xmlns="http://www.w3.org/2000/svg" style="display:none" aria-hidden="true">${LOGO}${symbols.join('')}</svg>`;
}
