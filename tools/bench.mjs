// Prints the figures that the project promises, each beside the bare engine: `npm run bench [name of a file]`.
import { spawnSync } from 'node:child_process';
import { installChromium, installPackages, root } from './setup.mjs';

installPackages();
installChromium();
/** @type {Set<string>} */
const failed = new Set();
// One after the other, with nothing beside it: figures taken on a busy machine mean little.
for (const project of ['bench (chromium)', 'bench-pages']) {
  const { stdout, stderr, status } = spawnSync(
    `${root}node_modules/.bin/vitest`,
    [
      'run',
      '--project',
      project,
      '--silent=false',
      '--no-file-parallelism',
      '--passWithNoTests',
      ...process.argv.slice(2),
    ],
    {
      cwd: root,
      encoding: 'utf8',
      maxBuffer: 64 * 1024 * 1024,
      env: { ...process.env, NO_COLOR: '1' }, // else the figures can't be told from the rest
    },
  );
  const lines = stdout.split('\n').filter((line) => line.startsWith('BENCH '));
  for (const line of lines) console.log(line.slice('BENCH '.length));
  if (status !== 0) console.log(stdout.slice(-4000), stderr.slice(-4000));
  for (const [, file = ''] of stdout.matchAll(/^ *FAIL .*?(\S+\.bench\.ts)/gm)) failed.add(file);
  process.exitCode ||= status ?? 1;
}
if (failed.size) console.log(`\nFailed: ${[...failed].join(', ')}`);
