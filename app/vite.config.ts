import { createHash } from 'node:crypto';
import { readFile } from 'node:fs/promises';
import { resolve } from 'node:path';
import react from '@vitejs/plugin-react';
import { defineConfig, type Plugin } from 'vite';
import { VitePWA } from 'vite-plugin-pwa';
import { demoServer } from '../tools/demoServer.ts';
import { drawSprite } from '../voskix/svg/build.mjs';

const policy = [
  "default-src 'self'",
  "script-src 'self' 'wasm-unsafe-eval'",
  "style-src 'self' 'unsafe-inline'",
  "connect-src 'self' http: https: data: blob:",
  'img-src * data: blob:',
  "media-src 'self' blob:",
  "frame-src 'self' blob:",
  "worker-src 'self'",
  "object-src 'none'",
  "base-uri 'none'",
  "form-action 'none'", // scripts send what forms hold; a form sent by the browser would put a password into an address
].join('; ');

/** What a page cannot say about itself. Whoever serves the app has to send these too: see the README. */
const headers = {
  'X-Content-Type-Options': 'nosniff',
  'Content-Security-Policy': "frame-ancestors 'self'",
};

/** Starts the database's worker: see `EarlyWorker` in `platform/sql/browser.ts`. */
const startWorker = (file: string): string =>
  `{const worker=new Worker("/${file}",{type:"module"}),events=[];worker.onmessage=worker.onerror=event=>events.push(event);self.earlySqlWorker={worker,events}}`;

/**
 * Adds the content-security policy, to the built page only: the development server needs inline scripts. The built page has
 * a single one, which the policy knows by its checksum.
 */
const contentPolicy: Plugin = {
  name: 'content-policy',
  apply: 'build',
  transformIndexHtml: {
    order: 'post',
    handler(html, { bundle = {} }) {
      const worker = Object.keys(bundle).find((file) => /sql\.worker.*\.js$/.test(file));
      if (!worker) throw new Error('The build has no SQL worker');
      const script = startWorker(worker);
      const checksum = createHash('sha256').update(script).digest('base64');
      const content = policy.replace("script-src 'self'", `$& 'sha256-${checksum}'`);
      // Browsers look for the charset in the first 1,024 bytes only.
      return html.replace(
        /<meta charset[^>]*>/,
        `$&
    <meta http-equiv="Content-Security-Policy" content="${content}" />
    <script>${script}</script>`,
      );
    },
  },
};

/** All icons and the logo stand in the page from its first moment. */
const drawings: Plugin = {
  name: 'drawings',
  transformIndexHtml: async (html) =>
    html
      .replace('<!-- icons -->', drawSprite())
      .replace('<!-- logo -->', await readFile(resolve(import.meta.dirname, 'shell/logo.svg'), 'utf8')),
};

/** The parts of the app's first load, each with the modules that it begins at. A browser reads them side by side. */
const APP_PARTS = {
  react: /node_modules\/react(-dom)?\//,
  core: /framework\/(core\/zelk|common\/cache\/LocalCache)\.ts/,
  framework: /framework\/(actions\/signinActionCreator|api\/ApplicationAPI)\.ts/,
  app: /app\/shell\/app\.tsx/,
};

/**
 * The files of the start. Each takes its modules and all that they import, unless an earlier one has it. Left to itself
 * the bundler makes some thirty small files of the first screens, and each costs the page a request.
 */
const groups = [
  { name: 'start', tags: ['$initial' as const] },
  ...Object.entries(APP_PARTS).map(([name, test]) => ({ name, test })),
  { name: 'firstScreens', test: /app\/shell\/firstScreens\.ts/ },
  // What the cards' signs, a tap on them and the job's screen share comes right after the first cards.
  { name: 'entries', test: /app\/agenda\/cards\/cardFacts\.ts|framework\/api\/upload\/senders\.ts/ },
  { name: 'detail', test: /app\/detail\/ChildDetail\.tsx/ },
];

/**
 * Nearly all functions of these parts run in a start with a kept day. Compiled at once they are kept compiled; else the
 * browser keeps only what runs while the files load.
 */
const COMPILED_WHOLE = ['react', 'firstScreens'];

/** The page asks for the whole app at once, not only when its first script has come. */
const appPreload: Plugin = {
  name: 'app-preload',
  apply: 'build',
  transformIndexHtml: {
    order: 'post',
    handler: (html, { bundle = {} }) => {
      const chunks = Object.values(bundle).filter((file) => file.type === 'chunk');
      const parts = Object.keys(APP_PARTS).map((name) => {
        const part = chunks.find((chunk) => chunk.name === name);
        if (!part) throw new Error(`The build has no part "${name}"`);
        return part;
      });
      const links = (attrs: Record<string, string>, files: readonly string[]) =>
        [...new Set(files)]
          .filter((file) => !html.includes(file))
          .map((file) => ({
            tag: 'link',
            attrs: { ...attrs, crossorigin: true, href: `/${file}` },
            injectTo: 'head' as const,
          }));
      const scripts = parts.flatMap((part) => [...part.imports, part.fileName]);
      const styles = parts.flatMap((part) => [...(part.viteMetadata?.importedCss ?? [])]);
      // Asked for by the first cards' layout, they would have it look for another font first.
      const fonts = Object.keys(bundle).filter((file) => /roboto-latin-\d+-normal.*\.woff2$/.test(file));
      // For files that come by "modulepreload" Chromium passes over the compiled code that it has kept.
      return [
        ...links({ rel: 'preload', as: 'script' }, scripts),
        ...links({ rel: 'stylesheet' }, styles),
        ...links({ rel: 'preload', as: 'font', type: 'font/woff2' }, fonts),
      ];
    },
  },
};

let builtFolder = '';

/** Whoever starts a build can name another folder than this file does. */
const folderOfBuild: Plugin = {
  name: 'folder-of-build',
  configResolved(config) {
    builtFolder = resolve(config.root, config.build.outDir);
  },
};

async function checksum(file: string): Promise<string> {
  const content = await readFile(resolve(builtFolder, file));
  return `sha384-${createHash('sha384').update(content).digest('base64')}`;
}

/** What other servers on the app's origin answer; everything else is the app, also without a network. */
const serverPaths = (process.env.SERVER_PATHS ?? 'REST,kabro,gateway,developersts,_test').replaceAll(
  ',',
  '|',
);

export default defineConfig({
  root: import.meta.dirname,
  plugins: [
    react(),
    contentPolicy,
    drawings,
    appPreload,
    demoServer(),
    folderOfBuild,
    VitePWA({
      injectRegister: false, // the app does it, once it has started: see `shell/installation.ts`
      includeManifestIcons: false, // all files come by the patterns below
      integration: {
        beforeBuildServiceWorker: ({ workbox }) => {
          workbox.additionalManifestEntries = undefined;
        },
      },
      workbox: {
        cacheId: 'vokaline', // devices whose cache has the browser's first name for it may hold a network's sign-in page
        importScripts: ['installation.js'],
        // A network that wants a sign-in answers for the app's files, too. Its page must not become part of the app.
        manifestTransforms: [
          async (files) => ({
            manifest: await Promise.all(
              files.map(async (file) => ({ ...file, integrity: await checksum(file.url) })),
            ),
          }),
        ],
        clientsClaim: true, // the page that has installed the app gets its further screens without a network, too
        globPatterns: ['**/*.{js,css,html,wasm,png,svg,jpg,ttf,woff2,webmanifest}'],
        maximumFileSizeToCacheInBytes: 8 * 1024 * 1024,
        navigateFallback: 'index.html',
        navigateFallbackDenylist: [/oauth\.html/, new RegExp(`^/(${serverPaths})(/|$)`)],
      },
      manifest: {
        name: 'Vokaline',
        short_name: 'Vokaline',
        display: 'standalone',
        start_url: '.',
        theme_color: '#134d71',
        background_color: '#134d71',
        // No SVG: the browser reads an icon at each start, and to draw one it opens a document.
        icons: [
          { src: 'icons/icon-192.png', sizes: '192x192', type: 'image/png' },
          { src: 'icons/icon-512.png', sizes: '512x512', type: 'image/png' },
          { src: 'icons/icon-maskable.png', sizes: '512x512', type: 'image/png', purpose: 'maskable' },
        ],
      },
    }),
  ],
  server: { headers },
  preview: { headers },
  worker: { format: 'es' },
  optimizeDeps: { exclude: ['@sqlite.org/sqlite-wasm'] },
  build: {
    outDir: process.env.BUILD_DIR || 'dist', // a folder of its own for each test run, so that several can run side by side
    emptyOutDir: true,
    assetsInlineLimit: 0, // fonts stay files: the page's policy takes none from within its styles
    rolldownOptions: {
      output: {
        codeSplitting: { groups },
        postBanner: ({ name }) => (COMPILED_WHOLE.includes(name) ? '//# allFunctionsCalledOnLoad' : ''),
      },
    },
  },
});
