/*
 * Checks how one list row becomes cards, sub-header lines and plain lines. The rows are made by
 * listOf from column names and values, and the order in which these are written is part of each
 * case, because panelCards cuts the row by it.
 */
import { TableIDs } from 'tavrin-common/common/constants';
import type { LayoutAndContent } from 'tavrin-common/common/records/lists';
import { layoutOf, rowOf } from 'tavrin-common/ui/lists/testing/rows';
import { expect, test } from 'vitest';
import { panelCards } from './panelCards';
import { plainLines } from './panelFields';
import { subHeaderLines } from './subHeaderLines';

/** A list of one row. Its keys are hidden. */
function listOf(MainTableID: string, values: Record<string, unknown>): LayoutAndContent {
  // Columns and cells both follow the order of the keys in values, so they stay paired. A name
  // that ends in 'ID' is hidden, yet panelCards still needs its value to decide whether there is a
  // card.
  const columns = Object.keys(values).map((ColumnName) => ({
    ColumnName,
    Hidden: ColumnName.endsWith('ID') ? (1 as const) : (0 as const),
  }));
  const Content = { MainTableID, FilterRow: [rowOf('KEY', Object.values(values))] };
  return { Layout: layoutOf(columns, { MainTableID }), Content };
}

/**
 * Two fields here must vanish: the service, which stands before any card has begun, and the phone
 * 0999, whose contact has no key.
 */
const job = listOf(TableIDs.ServiceAssignment, {
  'ServiceAssignment.ServiceAssignmentID': 'A',
  'ServiceOrderHead.AccountID': 'B',
  'ServiceOrderHead.ContactID': null,
  'Service.Service': 'before the first card',
  'ServiceOrderHead.OrderNumber': '4711',
  'ServiceAssignment.ServiceAssignmentNumber': 10,
  'ServiceAssignmentElement.ElementNumber': 1,
  'ServiceAssignmentElement.Status': 145,
  'ServiceOrderHeadAddress.Address': 'Mill Lane',
  'Account.AccountNumber': 'C-1',
  'Account.Name1': 'Dairy',
  'Account.Phone': '0113',
  'Contact.ContactIdentifier': 'nobody',
  'Contact.Phone': '0999',
});

// toMatchObject also compares the length of arrays, so a third card or a stray detail line would
// fail.
test('each field goes to the card before it, and a card without its record takes its fields along', () => {
  expect(panelCards(job, [], [])).toMatchObject([
    { title: '4711 | 10', mapAddress: 'Mill Lane', details: [{ text: 'Mill Lane' }] },
    { title: 'C-1', subtitle: 'Dairy', contactNumber: '0113', details: [{ text: '0113' }] },
  ]);
});

test('the sub-header follows the chosen card', () => {
  // The first line is empty in both cases; only the account's own table puts the number C-1 before
  // the name.
  expect(subHeaderLines(job, TableIDs.ServiceAssignment)).toEqual(['', 'Dairy']);
  expect(subHeaderLines(job, TableIDs.Account)).toEqual(['', 'C-1 | Dairy']);
});

// Of 1.5 hours, 1 stays as hours and the remaining 0.5 becomes 30 minutes. A field that the type
// does not use keeps its line with an empty text, so two texts are expected each time.
test.each([
  [31, ['', '1 Label_hours 30 Label_minutes']],
  [32, ['eight', '']],
])('a time report of type %i shows only the fields that it uses', (type, texts) => {
  const report = listOf(TableIDs.ServiceAssignmentReportedTime, {
    'ServiceAssignmentReportedTime.TimeReportLineType': type,
    'ServiceAssignmentReportedTime.ActualStartDATE': 'eight',
    'ServiceAssignmentReportedTime.LaborRunTimeHrs': 1.5,
  });
  expect(plainLines(report, []).map(({ text }) => text)).toEqual(texts);
});
