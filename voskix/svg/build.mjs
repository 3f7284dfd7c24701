// Draws the icon sprite from the icon package: each `icons.json` says which of its icons stands for which of our
// names. The common ones stand beside this file, and those of one control beside the control.
import { existsSync, readFileSync } from 'node:fs';
import { createRequire } from 'node:module';
import { dirname } from 'node:path';
import { gather } from '../gather.mjs';

const require = createRequire(import.meta.url);
const pack = dirname(require.resolve('@tabler/icons/package.json'));
/** Our own mark: a round bar, held in a V block. */
const LOGO =
  '<symbol id="icon-logo" viewBox="0 0 64 64"><path d="M10 28h5.5L32 44.5 48.5 28H54v26H10z" fill="currentColor" stroke="none"/><circle cx="32" cy="22.5" r="12.5" fill="#80ce4d" stroke="none"/></symbol>';

/**
 * The package's drawing for each of our names; a star before it asks for the filled form.
 * @returns {import('../gather.mjs').Gathered<string>}
 */
export const icons = () => gather('icons.json', (drawing) => drawing);

/** @param {string} drawing */
const fileOf = (drawing) =>
  `${pack}/icons/${drawing.startsWith('*') ? 'filled' : 'outline'}/${drawing.replace('*', '')}.svg`;

/** The mistakes in the icon lists: a name with two drawings, or a drawing that the package lacks. */
export function iconFaults() {
  const { entries, conflicts } = icons();
  const unknown = Object.values(entries).filter((drawing) => !existsSync(fileOf(drawing)));
  return [...conflicts, ...unknown.map((drawing) => `The icon package has no "${drawing}"`)];
}

/**
 * Makes one path of several that are only lines. A page has hundreds of icons, and each path costs it an element.
 * @param {string} paths
 */
const joined = (paths) =>
  paths.replace(
    /(?:<path d="M[^"]*"\/>){2,}/g,
    (run) => `<path d="${run.replace(/^<path d="|"\/>$/g, '').replaceAll('"/><path d="', '')}"/>`,
  );

/** All symbols in one hidden element, to be put into the page. `iconFaults` tells which are left out. */
export function drawSprite() {
  const symbols = Object.entries(icons().entries).map(([name, drawing]) => {
    const isFilled = drawing.startsWith('*');
    const file = fileOf(drawing);
    if (!existsSync(file)) return '';
    const paths = readFileSync(file, 'utf8')
      .replace(/<path stroke="none" d="M0 0h24v24H0z"[^>]*>/, '')
      .replace(/^[\s\S]*?<svg[^>]*>|<\/svg>\s*$/g, '')
      .replace(/\s*\n\s*/g, '')
      .replace(/ \/>/g, '/>');
    const content = isFilled ? `<g fill="currentColor" stroke="none">${paths}</g>` : joined(paths);
    return `<symbol id="icon-${name}" viewBox="0 0 24 24">${content}</symbol>`;
  });
  return `<svg xmlns="http://www.w3.org/2000/svg" style="display:none" aria-hidden="true">${LOGO}${symbols.join('')}</svg>`;
}
