/*
 * Checks how placeholders become bound values in each position they can take, and how the columns
 * of a row are joined into card texts.
 */
import { expect, test } from 'vitest';
import { rowTexts } from './rowTexts';
import { statementOf } from './statement';

/**
 * Names match in any case. The user below has no WarehouseID, so {0} is bound as an empty text;
 * {3} has no entry at all and stays as written.
 */
const params = ['CurrentUser.WarehouseID', 'parentPrimaryKEY', 'CurrentUser.LanguageID'];
const KEY = "x' OR '1'='1";

test.each([
  ["a = '{1}' OR b <> '{1}'", 'a = ? OR b <> ?', [KEY, KEY]],
  ["a = '{0}' AND b = {1}", 'a = ? AND b = ?', ['', KEY]],
  ["a = {2} AND b = '{2}'", 'a = ? AND b = ?', [7, '7']],
  ["a LIKE '%{1}''s {2}'", "a LIKE ('%' || ? || '''s ' || ? || '')", [KEY, '7']],
  [`"{1}" = 'it''s' -- {1}`, `"{1}" = 'it''s' -- {1}`, []],
  ["a = '{3}'", "a = '{3}'", []],
])('%s', (sql, bound, values) => {
  expect(statementOf({ sql, params }, KEY, { LanguageID: 7 })).toEqual({ sql: bound, values });
});

/**
 * 'Gone' is not in the row and drops out of its joined line.
 */
const definition = { headerCol: ['Name', 'Zero'], itemsCol: ['Zero', ['Gone', 'City', 'Size']] };
const row = { Name: 'North', Zero: 0, City: 'Oslo', Size: 12, Note: 'hidden' };

test('joined columns leave out what is empty or zero; a line of its own shows a zero', () => {
  expect(rowTexts(row, definition, 'short')).toEqual(['North', '0', 'Oslo | 12']);
});
