// Joins the files of one name that the library's folders keep beside their controls: texts and icons.
import { readdirSync, readFileSync } from 'node:fs';
import { dirname, join, relative } from 'node:path';
import { fileURLToPath } from 'node:url';

/**
 * @template T
 * @typedef {{ entries: Record<string, T>; conflicts: string[] }} Gathered
 */

const library = dirname(fileURLToPath(import.meta.url));

/** @param {string} folder @param {string} fileName @returns {string[]} */
function filesNamed(folder, fileName) {
  return readdirSync(folder, { withFileTypes: true }).flatMap((each) => {
    const path = join(folder, each.name);
    if (!each.isDirectory()) return each.name === fileName ? [path] : [];
    return ['node_modules', 'dist'].includes(each.name) ? [] : filesNamed(path, fileName);
  });
}

/**
 * The entries of all JSON files of that name. Several may define a key, as long as it means the same in each;
 * `conflicts` has a sentence for every key that does not.
 * @template T
 * @param {string} fileName @param {(entry: T) => string} meaningOf @returns {Gathered<T>}
 */
export function gather(fileName, meaningOf, root = library) {
  /** @type {Map<string, { entry: T; file: string }>} */
  const found = new Map();
  const conflicts = [];
  for (const path of filesNamed(root, fileName).sort()) {
    const file = relative(root, path);
    for (const [key, entry] of Object.entries(JSON.parse(readFileSync(path, 'utf8')))) {
      const first = found.get(key) ?? { entry, file };
      found.set(key, first);
      const [one, other] = [meaningOf(first.entry), meaningOf(entry)];
      if (one !== other) conflicts.push(`${key} is "${one}" in ${first.file}, but "${other}" in ${file}`);
    }
  }
  return { entries: Object.fromEntries([...found].map(([key, { entry }]) => [key, entry])), conflicts };
}
