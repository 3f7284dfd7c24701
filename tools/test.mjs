import { spawn } from 'node:child_process';
import { mkdtempSync, readFileSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { installChromium, installPackages, root } from './setup.mjs';

installPackages();
installChromium();
const reports = mkdtempSync(`${tmpdir()}/vokaline-test-`);
const env = { ...process.env, BUILD_DIR: `${reports}/app` };
let passed = 0;
let failed = 0;
/**
 * What the tools that failed said of it: shown again at the end, where a log that is cut still has it.
 * @type {string[]}
 */
const failures = [];

/**
 * Runs one tool of the project and shows what it said once it is done.
 * @param {string} name
 * @param {string[]} args
 * @returns {Promise<boolean>}
 */
function run(name, ...args) {
  const started = Date.now();
  return new Promise((resolve) => {
    const child = spawn(`${root}node_modules/.bin/${name}`, args, { cwd: root, env });
    let said = '';
    for (const stream of [child.stdout, child.stderr]) stream.on('data', (text) => (said += text));
    child.on('close', (code) => {
      console.log(
        `\n── ${name} ${args[0] ?? ''}: ${code === 0 ? 'ok' : `FAILED (${code})`}, ${((Date.now() - started) / 1000).toFixed(1)} s`,
      );
      if (code !== 0 || name === 'vitest') console.log(said.trim());
      if (code !== 0)
        failures.push(said.slice(Math.max(0, said.search(/Failed (Suites|Tests)|Unhandled Errors/))).trim());
      resolve(code === 0);
    });
  });
}
/** @param {[string, ...string[]]} args */
const check = async (...args) => ((await run(...args)) ? passed++ : failed++);

/**
 * @param {string} name
 * @param {string[]} projects
 * @param {string[]} options
 */
async function tests(name, projects, ...options) {
  const report = `${reports}/${name}.json`;
  const ok = await run(
    'vitest',
    'run',
    ...projects.flatMap((p) => ['--project', p]),
    ...options,
    '--reporter=default',
    '--reporter=json',
    `--outputFile.json=${report}`,
  );
  try {
    const { numPassedTests, numFailedTests } = JSON.parse(readFileSync(report, 'utf8'));
    passed += numPassedTests;
    failed += numFailedTests || (ok ? 0 : 1);
  } catch {
    failed++;
  }
}

await Promise.all([
  check('tsc', '-p', '.'),
  check('biome', 'check', '--error-on-warnings', '.'),
  check('vite', 'build', 'app', '--bypass-lock'),
  tests('unit', ['unit', 'dom', 'seeds']),
]);
// One after the other: side by side their browsers starve each other, and tests that wait on time fail.
await tests('browser', ['browser*']);
await tests('e2e', ['e2e'], '--maxWorkers=40%'); // a story keeps two or three cores busy
rmSync(reports, { recursive: true });
for (const said of failures) console.log(`\n── What failed:\n${said.slice(0, 8000)}`);
console.log(`\n${passed} passed, ${failed} failed`);
process.exitCode = failed ? 1 : 0;
