/*
 * Checks how the cells of a row become the title and lines of a card. Most tests build columns
 * with `layoutOf`, read a flat row through `flatCells` and compare what `cardOf` gives; two call
 * `cardLines` directly, where the joining and placing of lines matter by themselves. Number
 * formats and texts come from shared module state, so the test that changes them also puts them
 * back.
 */
import { expect, test } from 'vitest';
import { ServiceLineStatus } from '../../../common/constants';
import { regional } from '../../../common/facts/regional';
import { getString, setTexts } from '../../../common/facts/texts';
import { validateUsedQtyMaterial } from '../../../common/validation/materialRules';
import { layoutOf } from '../testing/rows';
import { cardLines, cardOf, flatCells } from './cardOf';

test.each([
  ['texts of one line are joined, and an empty line is left out', [0, 0, 2, -1], 'a | b', ['c']],
  ['a layout without a card gives nothing', [-1, -1, -1, -1], '', []],
  ['a card may have no title', [1, 2, 2, 1], '', ['a | d', 'b | c']],
])('%s', (_, places, title, lines) => {
  const { ColumnList } = layoutOf(places.map((CardViewIndex) => ({ ColumnName: 'T.C', CardViewIndex })));
  const row = { PrimaryKey: 'K', ColumnOrder1: 'a', ColumnOrder2: 'b', ColumnOrder3: 'c', ColumnOrder4: 'd' };
  // Reversed, the columns show that the order comes from `ColumnOrder`; frozen, they make any sort
  // in place throw.
  const columns = Object.freeze(ColumnList.toReversed());
  expect(cardOf('K', columns, flatCells(row), {})).toEqual({ primaryKey: 'K', title, lines });
});

test('codes become words; an amount has its caption, and zero shows only there', () => {
  const { ColumnList } = layoutOf([
    { ColumnName: 'T.UnitCODE', CardViewIndex: 0, CodeGroupID: 'G' },
    { ColumnName: 'T.Amount', CardViewIndex: 1, FilterFieldType: 8, Caption: 'Used' },
    { ColumnName: 'T.Text', CardViewIndex: 1 },
  ]);
  const codeGroups = { G: [{ PrimaryKey: 'U', GlobalCodeId: 'l', Description: 'Litre' }] };
  // The cell "u" has to find the code "U". Both zeros are read as empty, yet the amount shows 0.
  const row = { PrimaryKey: 'K', ColumnOrder1: 'u', ColumnOrder2: 0, ColumnOrder3: 0 };
  expect(cardOf('K', ColumnList, flatCells(row), { codeGroups })).toMatchObject({
    title: 'l - Litre',
    lines: ['Used 0'],
  });
});

test('hours need no caption on a card: the type of the report says whether they are labor or travel', () => {
  const [ColumnName, Caption] = ['ServiceAssignmentReportedTime.LaborRunTimeHrs', 'Labor time'];
  const { ColumnList } = layoutOf([{ ColumnName, Caption, CardViewIndex: 1, FilterFieldType: 8 }]);
  const { lines } = cardOf('K', ColumnList, flatCells({ PrimaryKey: 'K', ColumnOrder1: 1.5 }), {});
  expect(lines).toEqual(['1 Label_hours 30 Label_minutes']);
});

test('cards and questions write an amount as the fields do', () => {
  // `regional` is shared by everything that formats, so the old values are copied here and
  // restored before the assertion, which may throw.
  const before = { ...regional };
  Object.assign(regional, { useDeviceLocale: false, serverLocale: 'de-DE' });
  const { ColumnList } = layoutOf([
    { ColumnName: 'T.Qty', CardViewIndex: 1, FilterFieldType: 8, Caption: 'Used' },
    { ColumnName: 'T.SalesPrice', CardViewIndex: 1, FilterFieldType: 8, Caption: 'Price' },
  ]);
  const row = { PrimaryKey: 'K', ColumnOrder1: '1.50', ColumnOrder2: 4.5 };
  const { lines } = cardOf('K', ColumnList, flatCells(row), {});
  // Numbers are written in the locale, but a string such as a version goes in unchanged.
  const question = getString('Amounts', '{0} of {1}, version {2}', 1.5, 20, '1.5');
  setTexts([{ KeyValue: 'MessageBox_UsedQtyGreaterThanReportedPickQty', Description: '{0} of {1}' }]);
  const picked = { issueMethod: 1, lineStatus: ServiceLineStatus.ReqPickList, reportedPickQty: '1.50' };
  const refusal = validateUsedQtyMaterial({ ...picked, usedQty: '2.5' });
  setTexts([]);
  Object.assign(regional, before);
  expect([lines, question, refusal]).toEqual([
    ['Used 1,5 | Price 4,50'],
    '1,5 of 20, version 1.5',
    '2,5 of 1,50',
  ]);
});

test('a unit stands with its number', () => {
  const { ColumnList } = layoutOf(
    ['Qty', 'UsedQty', 'QtyBasicUnitCODE', 'Remark'].map((name) => ({
      ColumnName: `T.${name}`,
      CardViewIndex: 0,
    })),
  );
  const line = (...texts: string[]) =>
    cardLines(ColumnList, ({ ColumnOrder }) => texts[ColumnOrder - 1] ?? '');
  // A unit joins by a space only if the text before it ends in a digit: "1.5" takes it, and "2"
  // does when the used quantity is empty, but "None" does not.
  expect(line('2', '1.5', 'l', 'Old')).toEqual(['2 | 1.5 l | Old']);
  expect(line('2', '', 'l')).toEqual(['2 l']);
  expect(line('None', '', 'l')).toEqual(['None | l']);
});

test('a line that the office has not numbered yet is not called 0', () => {
  const { ColumnList } = layoutOf([
    { ColumnName: 'ServiceLine.ServiceLineNumber', CardViewIndex: 1, Caption: 'Line' },
  ]);
  // Zero is read as empty, which is no number, and words take no caption.
  const linesOf = (ColumnOrder1: unknown) =>
    cardOf('K', ColumnList, flatCells({ PrimaryKey: 'K', ColumnOrder1 }), {}).lines;
  expect([linesOf(20), linesOf(0)]).toEqual([['Line 20'], ['No number yet']]);
});

test('cardLines keeps the place of a line without text', () => {
  const { ColumnList } = layoutOf([{ ColumnName: 'T.C', CardViewIndex: 2 }]);
  expect(cardLines(ColumnList, () => 'x')).toEqual(['', '', 'x']);
});
