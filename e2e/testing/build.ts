import { execFile } from 'node:child_process';
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { promisify } from 'node:util';
import { root } from '../../tools/setup.mjs';

async function viteBuild(folder: string, workspace: string, ...options: readonly string[]): Promise<void> {
  // The test runner's own NODE_ENV would give a build without the offline start.
  const env = { ...process.env, BUILD_DIR: folder, NODE_ENV: 'production' };
  const vite = `${root}node_modules/.bin/vite`;
  await promisify(execFile)(vite, ['build', workspace, '--bypass-lock', ...options], { cwd: root, env });
}

export const buildApp = (folder: string, ...options: readonly string[]) =>
  viteBuild(folder, 'app', ...options);
export const buildLibrary = (folder: string) => viteBuild(folder, 'voskix', '--outDir', folder);

/** Builds the app once for all stories, unless `npm test` has built it already. Returns what removes the build. */
export default async function build(): Promise<(() => void) | undefined> {
  if (process.env.BUILD_DIR) return undefined;
  const folder = mkdtempSync(join(tmpdir(), 'vokaline-build-'));
  process.env.BUILD_DIR = folder;
  await buildApp(folder);
  return () => rmSync(folder, { recursive: true });
}
