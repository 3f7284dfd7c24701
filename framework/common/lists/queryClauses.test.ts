/*
 * Checks the clause parsers and the matching of device records against one shared query. That
 * query holds an ORDER BY and a doubled quote inside a text, and a join of two columns that must
 * not turn up as a condition.
 */
import { expect, test } from 'vitest';
import {
  getParsedOrderByClause,
  getParsedWhereClause,
  validateIfCachedFilterIsAllowed,
} from './queryClauses';

const query = `SELECT Time.Status FROM Time JOIN User ON Time.UserID = User.UserID
  WHERE Time.Status <> 99 AND Time.Type NOT IN (41, 42) AND Time.Note = 'it''s ORDER BY me'
  AND Time.ActualStartDATE >= '2026-03-01T00:00:00' ORDER BY Time.ActualFinishDATE DESC, User.Name`;

test('the clauses of a list query', () => {
  expect(getParsedWhereClause(query)).toEqual([
    { table: 'Time', column: 'Status', condition: '!=', value: 99 },
    { table: 'Time', column: 'Type', condition: 'NOT IN', value: [41, 42] },
    { table: 'Time', column: 'Note', condition: '==', value: "it's ORDER BY me" },
    { table: 'Time', column: 'ActualStartDATE', condition: '>=', value: '2026-03-01T00:00:00' },
  ]);
  expect(getParsedOrderByClause(query)).toEqual([
    { table: 'Time', column: 'ActualFinishDATE', direction: 'DESC' },
    { table: 'User', column: 'Name', direction: '' },
  ]);
  expect(getParsedWhereClause(undefined)).toEqual([]);
});

// The first record passes: '10' is not 99, 31 is not listed, the note matches without regard to
// case, and the milliseconds equal midnight UTC of 1 March. The others each fail once: on 28
// February, on status 99, and on the absent note.
test.each([
  [{ Status: '10', Type: 31, Note: "IT'S order by me", ActualStartDATE: Date.UTC(2026, 2, 1) }, true],
  [{ Status: 10, Note: "it's ORDER BY me", ActualStartDATE: Date.UTC(2026, 1, 28) }, false],
  [{ Status: 99, Note: "it's ORDER BY me", ActualStartDATE: Date.UTC(2026, 2, 1) }, false],
  [{ Status: 10, ActualStartDATE: Date.UTC(2026, 2, 1) }, false],
])('a report kept on the device beside the list query: %o', (Time, isAllowed) => {
  expect(validateIfCachedFilterIsAllowed({ Time }, getParsedWhereClause(query))).toBe(isAllowed);
});
