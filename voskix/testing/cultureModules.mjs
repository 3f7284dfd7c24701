import { cultureFile, cultureNames } from '../cultures/build.mjs';

const ID = 'virtual:cultures';

/**
 * Offers the culture files to tests as modules, in jsdom and in the browser. `testing/cultures.ts` imports them.
 * @returns {import('vite').Plugin}
 */
export function cultureModules() {
  return {
    name: 'culture-modules',
    resolveId: (id) => (id.startsWith(ID) ? `\0${id}` : undefined),
    load(id) {
      if (!id.startsWith(`\0${ID}`)) return undefined;
      const [, name] = id.split('/');
      if (name) return cultureFile(name, true);
      return `export default {${cultureNames.map((each) => `'${each}': () => import('${ID}/${each}')`)}};`;
    },
  };
}
