import { readdirSync, readFileSync } from 'node:fs';
import { expect, it } from 'vitest';
import { texts } from './texts';

const house = new URL('../../', import.meta.url);

/** The app's own sources, without what only tests use. */
function sources(): string[] {
  const files = ['framework', 'app'].flatMap((folder) =>
    readdirSync(new URL(folder, house), { recursive: true, encoding: 'utf8' }).map(
      (file) => `${folder}/${file}`,
    ),
  );
  return files.filter(
    (file) => /\.tsx?$/.test(file) && !/node_modules|dist\/|\.test\.|\.bench\.|\/testing\//.test(file),
  );
}

/** An attribute of the document server, not a text. */
const ATTRIBUTE = 'Service_Num';

it('a server can translate every text of the app', () => {
  const keys = texts.map(({ KeyValue }) => String(KeyValue));
  const known = new Set(keys.map((key) => key.toLowerCase()));
  const beginnings = new Set(keys.flatMap((key) => /^[A-Z][A-Za-z]+(?=_)/.exec(key) ?? []));
  const literal = new RegExp(`(?<=')(?:${[...beginnings].join('|')})_\\w+(?=')`, 'g');
  const missing = sources().flatMap((file) =>
    (readFileSync(new URL(file, house), 'utf8').match(literal) ?? [])
      .filter((key) => key !== ATTRIBUTE && !known.has(key.toLowerCase()))
      .map((key) => `${key} in ${file}`),
  );
  expect(missing).toEqual([]);
});
