import { readFileSync } from 'node:fs';
import { defineConfig, type Plugin } from 'vite';
import { cultureFiles } from './cultures/build.mjs';
import { drawSprite, iconFaults } from './svg/build.mjs';

const read = (file: string): string => readFileSync(new URL(`css/${file}.css`, import.meta.url), 'utf8');
const families = ['classic', 'new'];
const modes = ['light', 'dark', 'contrast'];

/** The icons: inside the example page, and as a file for pages that use the built library. */
const icons: Plugin = {
  name: 'icons',
  transformIndexHtml: (html) => html.replace('<!-- icons -->', drawSprite()),
  generateBundle() {
    const faults = iconFaults();
    if (faults.length) this.error(faults.join('\n'));
    this.emitFile({ type: 'asset', fileName: 'icons.svg', source: drawSprite() });
  },
};

/** One style sheet for each theme: its values, then the styles of the page and of all controls. */
const themes: Plugin = {
  name: 'themes',
  enforce: 'post', // when the styles of the controls are there
  generateBundle(_options, bundle) {
    let controls = '';
    for (const file of Object.values(bundle))
      if (file.type === 'asset' && file.fileName.endsWith('.css')) {
        controls += String(file.source);
        delete bundle[file.fileName];
      }
    const styles = ['base', 'forms', 'layout', 'controls'].map(read).join('') + controls;
    for (const theme of families.flatMap((family) => modes.map((mode) => `theme-${family}-${mode}`))) {
      // In a sheet of its own a theme holds without its class on the page.
      const own = read(`themes/${theme}`).replace(`.${theme} {`, `:root, .${theme} {`);
      const sheet = read('tokens') + read('themes/theme-new-light') + own + styles;
      const short = sheet.replace(/\/\*[\s\S]*?\*\//g, '').replace(/\s+/g, ' ');
      this.emitFile({ type: 'asset', fileName: `css/${theme}.css`, source: sheet });
      this.emitFile({ type: 'asset', fileName: `css/${theme}.min.css`, source: short });
    }
  },
};

// `npm run dev` serves the example page; `npm run build` makes what a page loads by itself: the library as one
// script, which brings `Vosk` and gives the page's jQuery its plugins, with themes, cultures and icons beside it.
export default defineConfig({
  root: import.meta.dirname,
  plugins: [icons, themes, cultureFiles()],
  server: { hmr: { overlay: false } }, // a broken example says so itself, and the page goes on
  build: {
    lib: { entry: 'index.ts', name: 'Vosk', formats: ['iife'], fileName: () => 'voskix.min.js' },
    rolldownOptions: { external: ['jquery'], output: { globals: { jquery: 'jQuery' } } },
    cssMinify: false,
  },
});
