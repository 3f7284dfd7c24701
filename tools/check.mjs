// Formats and checks some folders only: `npm run check -- framework/core platform/sql`. For several people in one work tree.
import { spawnSync } from 'node:child_process';
import { relative } from 'node:path';
import { installPackages, root } from './setup.mjs';

installPackages();
const paths = process.argv.slice(2);
/** @param {string[]} command */
const tool = ([name = '', ...args]) =>
  spawnSync(`${root}node_modules/.bin/${name}`, args, { cwd: root, encoding: 'utf8' });

const errors = tool(['tsc', '-p', '.', '--pretty', 'false'])
  .stdout.split('\n')
  .filter((line) => line.includes('error TS'));
// The compiler names its files without a "./".
const types = errors.filter((line) => paths.some((path) => line.startsWith(relative('', path))));
const lint = tool(['biome', 'check', '--write', '--error-on-warnings', ...paths]);
const quietly = ['--reporter=dot', '--no-color', '--maxWorkers=3', '--passWithNoTests'];
const tests = tool(['vitest', 'run', '--project', 'unit', '--project', 'dom', ...quietly, ...paths]);
console.log([...types, lint.stderr || lint.stdout, tests.stdout, tests.stderr].join('\n'));
console.log(`Type errors elsewhere: ${errors.length - types.length}`);
process.exitCode = types.length || lint.status || tests.status ? 1 : 0;
