import { Script } from 'node:vm';
import { bundle } from 'tavrin-common/core/testing/bundled';
import { seedsUpTo, testSeeds } from 'tavrin-common/core/testing/seeds';
import { beforeAll } from 'vitest';
import { liveThrough, SEEDS_OF_ALL_FAULTS } from './testing/day/liveThrough';

const at = (path: string): URL => new URL(`./testing/day/${path}`, import.meta.url);
let app: Script;

beforeAll(async () => {
  const code = await bundle(at('app.tsx'), { browserEnvironment: at('deviceEnvironment.ts') });
  app = new Script(`${code}\nglobalThis.loaded = loaded;`);
}, 120_000);

testSeeds('the office ends with what the technician has done', seedsUpTo(SEEDS_OF_ALL_FAULTS), (seed) =>
  liveThrough(seed, app),
);
