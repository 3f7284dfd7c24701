import { execFileSync } from 'node:child_process';
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { root } from '../../tools/setup.mjs';

/** Builds the app once for all stories, unless `npm test` has built it already. Returns what removes the build. */
export default function build(): (() => void) | undefined {
  if (process.env.BUILD_DIR) return undefined;
  const folder = mkdtempSync(join(tmpdir(), 'vokaline-build-'));
  process.env.BUILD_DIR = folder;
  // The test runner's own NODE_ENV would give a build without the offline start.
  const env = { ...process.env, NODE_ENV: 'production' };
  execFileSync(`${root}node_modules/.bin/vite`, ['build', 'app', '--bypass-lock'], {
    cwd: root,
    env,
    stdio: 'pipe',
  });
  return () => rmSync(folder, { recursive: true });
}
