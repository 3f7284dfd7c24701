// Runs before anything is installed: plain JavaScript, Node's own modules only.
import { execFileSync, spawnSync } from 'node:child_process';
import { createHash } from 'node:crypto';
import { existsSync, readFileSync, rmSync, statSync, writeFileSync } from 'node:fs';
import { fileURLToPath } from 'node:url';

export const root = fileURLToPath(new URL('..', import.meta.url));
const mark = `${root}node_modules/.installed`;
const lock = `${root}.installing`;

const wanted = () =>
  createHash('sha256')
    .update(readFileSync(`${root}package-lock.json`))
    .digest('hex');
const isInstalled = () => existsSync(mark) && readFileSync(mark, 'utf8') === wanted();

/**
 * Whether the lock was left behind. It holds the id of the process that installs, which may have been stopped
 * meanwhile.
 */
function isLockLeft() {
  try {
    process.kill(Number(readFileSync(lock, 'utf8')), 0);
    return Date.now() - statSync(lock).mtimeMs > 600_000; // by now the id is another process's
  } catch (error) {
    return /** @type {NodeJS.ErrnoException} */ (error).code === 'ESRCH';
  }
}

/** Installs the packages when the lock file has changed since the last time; one process at a time. */
export function installPackages() {
  while (!isInstalled()) {
    try {
      writeFileSync(lock, String(process.pid), { flag: 'wx' });
    } catch (error) {
      if (/** @type {NodeJS.ErrnoException} */ (error).code !== 'EEXIST') throw error;
      if (isLockLeft()) rmSync(lock, { force: true });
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
      rmSync(lock, { force: true });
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

/** Sees to it that there is a browser to test with: the system's own, else one that Playwright downloads. */
export function installChromium() {
  if (chromiumPath()) return;
  console.log('Installing Chromium ...');
  if (process.getuid?.() === 0) {
    for (const what of [['update'], ['install', '-y', 'chromium']])
      spawnSync('apt-get', ['-qq', ...what], { stdio: 'inherit' });
  }
  if (!chromiumPath()) {
    execFileSync('npx', ['playwright', 'install', 'chromium'], { cwd: root, stdio: 'inherit' });
  }
}
