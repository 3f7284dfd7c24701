import { playwright } from '@vitest/browser-playwright';
import { defineConfig } from 'vitest/config';
import type { BrowserCommandContext } from 'vitest/node';
import { chromiumPath } from './tools/setup.mjs';
import { cultureModules } from './voskix/testing/cultureModules.mjs';

const everywhere = '{platform,voskix,framework,app,server,tools}/**';
const skip = ['**/node_modules/**', '**/dist/**'];
// Found beforehand: found during a test, they would reload its page.
const optimizeDeps = {
  exclude: ['@sqlite.org/sqlite-wasm'],
  include: [
    'axe-core',
    'd3-array',
    'd3-axis',
    'd3-format',
    'd3-hierarchy',
    'd3-scale',
    'd3-selection',
    'd3-shape',
    'dompurify',
    'jquery',
    'qrcode',
    'zxing-wasm/reader',
    'react',
    'react-dom',
    'react-dom/client',
    'react/jsx-dev-runtime',
    'react-resizable-panels',
    '@tanstack/react-virtual',
    '@testing-library/dom',
    '@testing-library/react',
  ],
};
/** Limits that only a test which hangs will reach. A file's first test also loads the app's modules. */
const patient = {
  testTimeout: 120_000,
  hookTimeout: 120_000,
  expect: { poll: { timeout: 30_000 } },
  setupFiles: ['./tools/patience.ts'],
};
/**
 * Whole days in Node keep all cores busy, and the engine's own threads only take time from them. So it collects garbage less
 * often and on one thread, and optimizes only what runs longer. Later Nodes don't know the last option, and refuse to start.
 */
const execArgv = ['--max-semi-space-size=64', '--no-parallel-scavenge'];
if (process.version.startsWith('v20.')) execArgv.push('--interrupt-budget=270000');
/** One for each project: its runner writes into it. */
const browser = (isMeasured = false) => ({
  enabled: true,
  headless: true,
  screenshotFailures: false,
  provider: playwright({
    persistentContext: isMeasured, // a private window writes files many times slower
    launchOptions: {
      executablePath: chromiumPath(),
      args: ['--no-sandbox', '--disable-background-networking'],
      ignoreDefaultArgs: ['--hide-scrollbars'], // as on most desktops, bars take room
    },
  }),
  instances: [{ browser: 'chromium' as const }],
  commands: { parkPointer: ({ page }: BrowserCommandContext) => page.mouse.move(-1, -1) },
});
/** Keeps the error of one file that fails to load from covering the pages of all tests. */
const noErrorOverlay = {
  name: 'no-error-overlay',
  enforce: 'post' as const, // after the runner has set its own `server`
  config: () => ({ server: { hmr: { overlay: false } } }),
};

export default defineConfig({
  test: {
    silent: 'passed-only', // what a test provokes stands in the log only when it fails
    projects: [
      // Rules, services and the database in memory: plain Node.
      {
        test: {
          name: 'unit',
          ...patient,
          execArgv,
          environment: 'node',
          include: [`${everywhere}/*.test.{ts,tsx}`],
          exclude: [...skip, '**/*.dom.test.*', '**/*.seeds.test.*', '**/*.browser.test.*'],
        },
      },
      // What needs a document: jsdom.
      {
        plugins: [cultureModules()],
        test: {
          name: 'dom',
          ...patient,
          setupFiles: [...patient.setupFiles, './tools/performanceMarks.ts'],
          environment: 'jsdom',
          // Loading jsdom anew for each file takes as long as the tests themselves.
          pool: 'vmForks',
          vmMemoryLimit: '1GB',
          include: [`${everywhere}/*.dom.test.{ts,tsx}`],
          exclude: skip,
        },
      },
      // What only a real browser has (files, locks, camera, layout): the installed Chromium.
      {
        optimizeDeps,
        plugins: [cultureModules(), noErrorOverlay],
        define: { 'process.env.SEEDS': JSON.stringify(process.env.SEEDS ?? '') },
        test: {
          name: 'browser',
          include: [`${everywhere}/*.browser.test.{ts,tsx}`],
          exclude: skip,
          ...patient,
          setupFiles: [...patient.setupFiles, './tools/parkPointer.ts'],
          browser: browser(),
        },
      },
      // Figures beside the bare engine: `npm run bench`.
      {
        optimizeDeps,
        test: {
          name: 'bench',
          include: [`${everywhere}/*.bench.ts`],
          exclude: skip,
          testTimeout: 300_000,
          fileParallelism: false,
          browser: browser(true),
        },
      },
      // How long whole pages take to start.
      {
        test: { name: 'bench-pages', environment: 'node', include: ['e2e/*.bench.ts'], testTimeout: 300_000 },
      },
      // A technician's day against the built app.
      {
        test: {
          name: 'e2e',
          environment: 'node',
          include: ['e2e/*.e2e.ts'],
          globalSetup: './e2e/testing/build.ts',
          testTimeout: 420_000, // stories are long, and run side by side
          hookTimeout: 120_000,
          expect: { poll: { timeout: 45_000 } },
        },
      },
      // Long seeded runs: part of `npm test`, not of `npm run unit`.
      {
        test: {
          name: 'seeds',
          execArgv,
          environment: 'node',
          include: [`${everywhere}/*.seeds.test.ts`],
          exclude: skip,
          testTimeout: 120_000,
        },
      },
    ],
  },
});
