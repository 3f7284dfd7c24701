import type { SqlParam, SqlRow } from 'platform/sql/engine';
import { database } from '../database/database';
import { ZelkError } from '../errors';
import { IN_USE, quoted } from './names';

/** Statements that were found to read base data only, as they are run. Screens ask with the same few texts. */
const checked = new Map<string, string>();
const MAX_CHECKED = 200;

/** Runs a SELECT whose statement uses the tables' plain names. */
export async function select(statement: string, values: readonly unknown[] = []): Promise<SqlRow[]> {
  const known = checked.get(statement);
  if (known) return (await database().exec(known, values as readonly SqlParam[])).rows;
  const sql = withStoredNames(statement);
  const [found, foreign] = await database().batch([
    { sql, lists: [values as readonly SqlParam[]] },
    { sql: FOREIGN_READS, lists: [[sql, sql]] },
  ]);
  if (foreign?.rows.length) throw new ZelkError('Only base-data tables can be read');
  if (checked.size >= MAX_CHECKED) checked.clear();
  checked.set(statement, sql);
  return found?.rows ?? [];
}

/**
 * The database itself tells what a statement reads: tables directly or through an index, and virtual tables,
 * some of which show the whole file. So it does not matter how the text hides a name.
 */
const FOREIGN_READS = `
  SELECT 1 FROM tables_used(?) AS used LEFT JOIN sqlite_schema AS known ON known.name = used.name
    WHERE ifnull(known.tbl_name, '') NOT LIKE '${IN_USE.replace('_', '\\_')}%' ESCAPE '\\'
  UNION ALL
  SELECT 1 FROM bytecode(?) WHERE opcode = 'VOpen'`;

const BLANK = /^(\s|--|\/\*)/;
const TOKENS =
  /\s+|--[^\n]*|\/\*.*?(?:\*\/|$)|'(?:[^']|'')*'|"(?:[^"]|"")*"|`(?:[^`]|``)*`|\[[^\]]*\]|[\p{L}_][\p{L}\p{N}_$]*|./gsu;
const WRITES = /^(INSERT|UPDATE|DELETE)$/i;
const ENDS_TABLES = /^(SELECT|WHERE|GROUP|HAVING|ORDER|LIMIT|WINDOW|UNION|INTERSECT|EXCEPT)$/i;
/** Any other word after a table is its alias. */
const AFTER_TABLE =
  /^(ON|USING|JOIN|NATURAL|LEFT|RIGHT|FULL|INNER|CROSS|OUTER|INDEXED|NOT|WHERE|GROUP|HAVING|ORDER|LIMIT|WINDOW|UNION|INTERSECT|EXCEPT|[^\p{L}_"'`[].*)$/iu;

/** `FROM Code` becomes `FROM "NewBasedata_Code" AS "Code"`, so columns can go on naming their table as before. */
export function withStoredNames(statement: string): string {
  const tokens = statement.match(TOKENS) ?? [];
  const places = tokens.flatMap((token, place) => (BLANK.test(token) ? [] : [place]));
  const words = places.map((place) => tokens[place] ?? '');
  if (!/^SELECT$/i.test(words[0] ?? '') || words.some((word) => WRITES.test(word))) {
    throw new ZelkError('Only SELECT queries are permitted');
  }
  /** Says, for each open parenthesis, whether a comma in it leads to another table. */
  const listsTables = [false];
  let isTableNext = false;
  for (const [index, word] of words.entries()) {
    const isFrom = /^FROM$/i.test(word) && !/^DISTINCT$/i.test(words[index - 1] ?? ''); // IS DISTINCT FROM
    if (word === '(') {
      listsTables.push(isTableNext);
    } else if (word === ')') {
      listsTables.pop();
      isTableNext = false;
    } else if (isFrom || /^JOIN$/i.test(word) || (word === ',' && listsTables.at(-1))) {
      listsTables[listsTables.length - 1] = true;
      isTableNext = true;
    } else if (ENDS_TABLES.test(word)) {
      listsTables[listsTables.length - 1] = false;
      isTableNext = false;
    } else if (isTableNext) {
      const name = word.replace(/^["'`[]|["'`\]]$/g, '');
      const alias = AFTER_TABLE.test(words[index + 1] ?? ';') ? ` AS "${name}"` : '';
      tokens[places[index] ?? 0] = quoted(name, IN_USE) + alias;
      isTableNext = false;
    }
  }
  return tokens.join('');
}
