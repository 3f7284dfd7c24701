/*
 * Runs Biome in a temporary folder that holds the repository's lint configuration and one small
 * file for each row of a table. The rows that the linter's plugin complains about are then
 * compared with those marked as refused. A file's path matters as much as its import, since the
 * same import is refused in one place and allowed in another.
 */
import { spawnSync } from 'node:child_process';
import { copyFileSync, mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { dirname, join } from 'node:path';
import { expect, onTestFinished, test } from 'vitest';
import { root } from './setup.mjs';

const IMPORTS: readonly [file: string, source: string, isRefused: boolean][] = [
  ['platform/up.ts', "import '../framework/core/zelk';", true],
  ['platform/later.ts', "await import('../framework/core/zelk');", true],
  ['app/shell/relative.ts', "export * from '../../server/server';", true],
  ['framework/api/demo.ts', "import 'tavrin-server/server';", true],
  ['app/shell/helper.ts', "import 'tavrin-common/actions/testing/newDevice';", true],
  ['framework/api/demo.test.ts', "import 'tavrin-server/server';", false],
  ['framework/api/testing/demo.ts', "import 'tavrin-server/server';", false],
  ['app/shell/byName.ts', "import 'tavrin-common/core/zelk';", false],
];

test('the linter refuses relative imports across workspaces, and the demo server outside tests', () => {
  const house = mkdtempSync(join(tmpdir(), 'imports-'));
  onTestFinished(() => rmSync(house, { recursive: true }));
  const place = (file: string): string => {
    mkdirSync(dirname(join(house, file)), { recursive: true });
    return join(house, file);
  };
  // The copies keep their relative paths, and `root` has to end in a slash for these joins.
  for (const file of ['biome.json', '.gitignore', 'tools/workspaces.grit'])
    copyFileSync(root + file, place(file));
  for (const [file, source] of IMPORTS) writeFileSync(place(file), source);

  const { stdout } = spawnSync(`${root}node_modules/.bin/biome`, ['lint', '--reporter=github'], {
    cwd: house,
    encoding: 'utf8',
  });
  const refusals = stdout.split('\n').filter((line) => line.includes('title=plugin'));
  // A row is matched by its path within a message, so no path in the table may be part of another.
  const refused = IMPORTS.filter(([file]) => refusals.some((line) => line.includes(file)));
  expect(refused).toEqual(IMPORTS.filter(([, , isRefused]) => isRefused));
});
