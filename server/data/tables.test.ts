import { baseDataColumns } from 'tavrin-common/common/records/tables';
import { expect, it } from 'vitest';
import { sources } from '../testing/sources';
import { tables } from './tables';

/** SQLite numbers the rows itself. */
const columnsOf = new Map(tables.map(({ name, columns }) => [name, ['PrimaryKey', 'rowid', ...columns]]));
const names = Object.keys(baseDataColumns).join('|');
const literal = /'[^'\n]*'|`[^`]*`/g;
/** "Table.Column" in a statement, or "Table_Column" as its rows call it. */
const qualified = new RegExp(`\\b(${names})([._])(\\w+)`, 'g');
const ofOneTable = new RegExp(`SELECT ([\\w, ]+) FROM (${names})\\b(?!\\s+(?:LEFT )?JOIN)`, 'g');

function* namedColumns(source: string): Generator<[table: string, column: string]> {
  for (const [text] of source.matchAll(literal)) {
    // A row has the key under the name that other tables have for it.
    for (const [, table = '', point, column = ''] of text.matchAll(qualified))
      yield [table, point === '_' && column === `${table}ID` ? 'PrimaryKey' : column];
    for (const [, columns = '', table = ''] of text.matchAll(ofOneTable))
      for (const column of columns.split(/, */)) if (/^[A-Z]/.test(column)) yield [table, column];
  }
}

it('queries over the base data name only columns that there are', () => {
  const misspelt = [...sources()]
    .filter(([, source]) => source.includes('SELECT '))
    .flatMap(([file, source]) =>
      [...namedColumns(source)]
        .filter(([table, column]) => !columnsOf.get(table)?.includes(column))
        .map(([table, column]) => `${table}.${column} in ${file}`),
    );
  expect(misspelt).toEqual([]);
});
