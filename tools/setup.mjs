// Runs before anything is installed: plain JavaScript, Node's own modules only.
import { execFileSync, spawnSync } from 'node:child_process';
import { createHash } from 'node:crypto';
import { existsSync, mkdirSync, readFileSync, rmdirSync, statSync, writeFileSync } from 'node:fs';
import { fileURLToPath } from 'node:url';

export const root = fileURLToPath(new URL('..', import.meta.url));
const mark = `${root}node_modules/.installed`;
const lock = `${root}.installing`;

const wanted = () =>
  createHash('sha256')
    .update(readFileSync(`${root}package-lock.json`))
    .digest('hex');
const isInstalled = () => existsSync(mark) && readFileSync(mark, 'utf8') === wanted();

/** Installs the packages when the lock file has changed since the last time; one process at a time. */
export function installPackages() {
  while (!isInstalled()) {
    try {
      mkdirSync(lock);
    } catch {
      // Another process installs. A lock older than ten minutes was left by one that was killed.
      if (Date.now() - (statSync(lock, { throwIfNoEntry: false })?.mtimeMs ?? Date.now()) > 600_000)
        rmdirSync(lock);
      Atomics.wait(new Int32Array(new SharedArrayBuffer(4)), 0, 0, 500);
      continue;
    }
    try {
      if (isInstalled()) return;
      console.log('Installing packages ...');
      // `npm ci` empties node_modules first, under whatever else runs from it: only until one install was complete.
      const how = existsSync(mark) ? ['install', '--no-save'] : ['ci'];
      execFileSync('npm', [...how, '--no-audit', '--no-fund', '--loglevel=error'], {
        cwd: root,
        stdio: 'inherit',
      });
      writeFileSync(mark, wanted());
    } finally {
      rmdirSync(lock);
    }
  }
}

/** An installed Chromium, or nothing: Playwright then takes its own download. */
export function chromiumPath() {
  const named = ['chromium', 'chromium-browser', 'google-chrome'].map((name) =>
    spawnSync('which', [name], { encoding: 'utf8' }).stdout?.trim(),
  );
  return process.env.CHROMIUM || named.find(Boolean);
}

/** Sees to it that there is a browser to test with. */
export function installChromium() {
  if (chromiumPath()) return;
  console.log('Installing Chromium ...');
  if (process.getuid?.() === 0 && spawnSync('which', ['apt-get']).status === 0) {
    execFileSync('apt-get', ['update', '-qq'], { stdio: 'inherit' });
    execFileSync('apt-get', ['install', '-y', '-qq', 'chromium'], { stdio: 'inherit' });
  } else {
    execFileSync('npx', ['playwright', 'install', 'chromium'], { cwd: root, stdio: 'inherit' });
  }
}
