/*
 * Runs the time rules over tables of cases in which times are plain hours: first service lines,
 * then time reports, then admission beside other work, and last the fields that are written. The
 * first two tables share one matcher for findings, and the reports of nearly all tables come from
 * one builder. Rows often differ in a single value, so that a failing row points to the condition
 * behind it.
 */
import type { EntityRecord } from 'tavrin-common/common/records/uploads';
import { expect, test } from 'vitest';
import type { Finding } from '../RecordCheck';
import { at, checkOf, type Given } from '../testing/checkOf';
import { admit } from './admission';
import { validateTimeReport } from './lineTime';
import { REPORT, validateServiceAssignmentReportedTime } from './reportedTime';
import { asFutureDraft, withTimeReportFields } from './timeReportFields';

type Hour = number | null;
/**
 * Null stays null, and an hour of 0 would stay 0 without reaching `at`, so the rows use other
 * hours. Negative hours reach back before hour 0: -16 to 8 is 24 hours. `more` is spread last and
 * can replace the line type.
 */
const from = (start: Hour, finish: Hour, more: EntityRecord = {}): EntityRecord => ({
  TimeReportLineType: 32,
  ActualStartDATE: start && at(start),
  ActualFinishDATE: finish && at(finish),
  ...more,
});
/** An error by a piece of its text, any other finding by its kind, '' for none. */
const expectFinding = (finding: Finding | undefined, expected: string): void =>
  expect(finding?.kind === 'error' ? finding.text : finding?.kind).toEqual(
    expected ? expect.stringContaining(expected) : undefined,
  );

// The other line runs from 9 to 10, so 8 to 9 and 10 to 11 only touch it, while 8 to 11 encloses
// it. Exactly 24 hours pass, and 24.1 do not.
test.each<[Hour, Hour, number, string]>([
  [null, null, 0, 'InputUsedQuantity'],
  [null, null, 1.5, ''],
  [8, 9, 0, ''],
  [10, 11, 0, ''],
  [8, 7, 0, 'StartDateTimevsFinish'],
  [11, 13, 1, 'FutureDateNotAllowed'],
  [8, 9.5, 0, 'OverlappingTime'],
  [8, 11, 0, 'OverlappingTime'],
  [9, null, 1, 'OverlappingTime'],
  [-16, 8, 0, ''],
  [-16.1, 8, 0, 'one-day difference'],
  [7, 8, 1, 'dateOrQuantity'],
  [7, null, 1, 'reportQuantityOnly'],
  [null, 11, 1, 'reportQuantityOnly'],
  [7, null, 0, 'Date/Time or Quantity'],
])(
  'a line from %s to %s with quantity %s, beside one from 9 to 10: "%s"',
  (start, finish, UsedQty, expected) => {
    const otherLineTimes = [{ StartDate: at(9), FinishDate: at(10) }];
    const check = checkOf(
      'ServiceLine',
      { ServiceLine: from(start, finish, { UsedQty }) },
      { otherLineTimes },
    );
    expectFinding(validateTimeReport(check), expected);
  },
);

/**
 * Both parts are needed for a report to count as running: the setting, and a loaded record that is
 * automatic and has no finish. The row's own report is the edited one, which may already have a
 * finish.
 */
const running: Given = {
  reportsTimeAutomatically: true,
  loaded: { [REPORT]: from(8, null, { AutoReporting: 1 }) },
};
/**
 * Sets a key that `running` does not use, so a row can spread both into one set of conditions.
 */
const beside = (...otherReports: EntityRecord[]): Given => ({ otherReports });

// Some rows pin the order of the checks. 13 to 13 also lies ahead, yet is refused for its equal
// ends; 11 to 13 beside 10 to 12 is an overlap even where drafts are allowed.
test.each<[string, EntityRecord, Given, string]>([
  ['no hours', { TimeReportLineType: 31, LaborRunTimeHrs: '0.00' }, {}, 'equal to zero'],
  ['no hours where that is allowed', { TimeReportLineType: 31 }, { allowsZeroHours: true }, ''],
  ['hours of travel', { TimeReportLineType: '41', TravelTimeHrs: 0.15 }, {}, ''],
  ['no finish', from(8, null), {}, 'Date/Time or Quantity'],
  ['no finish while it runs', from(8, null), { ...running, ...beside(from(6, 7)) }, ''],
  [
    'a start that would run over a later report',
    from(8, null),
    { ...running, ...beside(from(9, 10)) },
    'OverlappingStartTime',
  ],
  ['a finish before the start of a running one', from(8, 7), running, 'StartDateTimevsFinish'],
  ['no length', from(13, 13), {}, 'must be greater than'],
  ['time ahead', from(11, 13), {}, 'FutureDateNotAllowed'],
  ['time ahead as a draft', from(11, 13), { draftsFutureTime: true }, 'futureDraft'],
  [
    'time ahead that overlaps',
    from(11, 13),
    { draftsFutureTime: true, ...beside(from(10, 12)) },
    'OverlappingTime',
  ],
  [
    'the same times',
    from(8, 9),
    { controlsSeveralOperations: true, ...beside(from(8, 9)) },
    'AlreadyReported',
  ],
  ['a finish within another', from(7, 8.5), beside(from(8, 9)), 'OverlappingTime'],
  ['a finish after another has begun to run', from(8, 9), beside(from(7, null)), 'OverlappingTime'],
  ['neighbours end to end', from(8, 9), beside(from(7, 8), from(9, null)), ''],
  ['steps within it that were pressed at once', from(8, 9), beside(from(8.5, 8.5)), ''],
  ['such steps after the start of a running one', from(8, null), { ...running, ...beside(from(9, 9)) }, ''],
  [
    'a deleted one and one by hours',
    from(8, 9),
    beside(from(8, 9, { Status: 99 }), from(8, 9, { TimeReportLineType: 31 })),
    '',
  ],
  ['more than a day', from(-16.1, 8), {}, 'one-day difference'],
])('a time report with %s', (_, report, given, expected) =>
  expectFinding(
    validateServiceAssignmentReportedTime(checkOf(REPORT, { [REPORT]: report }, given)),
    expected,
  ),
);

const refused = (key: string) => ({ end: 'refused', text: expect.stringContaining(`MessageBox_${key}`) });
const [admitted, starting] = [{ end: 'admitted' }, { end: 'needs a start', status: 'WorkStarted' }];

// The last four rows keep 8 to 9 under setting 2 and change only the status and the other work. At
// 145 it is admitted while no other work has started; with other work started, or at 140, a start
// is needed first.
test.each<[EntityRecord, number, number, boolean, object]>([
  [from(6, 7, { TimeReportLineType: 31 }), 0, 140, true, admitted],
  [from(6.5, null), 1, 145, false, refused('StartStopAlreadyReported')],
  [from(8, 9), 0, 141, false, refused('OperationHasNotBeenStarted')],
  [from(8, 9, { TimeReportLineType: 42 }), 0, 145, false, refused('TravelHasNotBeenStarted')],
  [from(8, 9), 0, 145, true, admitted],
  [from(8, 9), 1, 140, true, admitted],
  [from(8, 9), 2, 145, false, admitted],
  [from(8, 9), 2, 145, true, { ...starting, isStatusRight: true, stopsOthers: true }],
  [from(8, 9), 2, 140, false, { ...starting, isStatusRight: false, stopsOthers: false }],
])(
  '%o with parallel work %s in status %s, other work started: %s',
  (report, parallelOperation, status, isOtherStarted, expected) => {
    // One finished report and one still open. The open one begins at 7.5, yet rows from 8 to 9 can
    // be admitted beside it.
    const reports = [from(6, 7), from(7.5, null)];
    expect(admit(report, { status, parallelOperation, isOtherStarted, reports })).toMatchObject(expected);
  },
);

test('hours are converted when they were typed, also to the digits of the stored ones, and only in what is written', () => {
  // The record holds the number 1.5 while the edit holds the text '1.50'. The edit only shows that
  // the hours were typed; the value converted is the record's.
  const current = { [REPORT]: from(8, 9, { TimeReportLineType: 31, Status: 10, LaborRunTimeHrs: 1.5 }) };
  const typed = { [`${REPORT}.LaborRunTimeHrs`]: '1.50' };
  const hoursOf = (changes: EntityRecord) => withTimeReportFields(current, changes)[REPORT]?.LaborRunTimeHrs;
  // 1.50 means 1 hour 50 minutes, or 1 + 50 / 60 units. The second call gives the same, which it
  // could not if the first had changed `current`.
  expect([hoursOf(typed), hoursOf(typed), hoursOf({})]).toEqual([1 + 50 / 60, 1 + 50 / 60, 1.5]);
  expect(withTimeReportFields(current, {})[REPORT]).toMatchObject({
    ActualStartDATE: null,
    ActualFinishDATE: null,
    TimeReportMode: 1,
  });
});

// Status 0 is a draft and keeps its mode, while status 10 gets mode 2. Only a `TimeSuffix` of null
// clears `TransactionDATE`; a missing one leaves the 5.
test.each<[EntityRecord, EntityRecord]>([
  [
    { Status: 10, TimeSuffix: null },
    { TimeReportMode: 2, TransactionDATE: null },
  ],
  [{ Status: 0 }, { TimeReportMode: 0, TransactionDATE: 5 }],
])('a report by start and stop, %o, loses its hours', (own, expected) => {
  const current = {
    [REPORT]: from(8, 9, { LaborRunTimeHrs: 1, TimeReportMode: 0, TransactionDATE: 5, ...own }),
  };
  expect(withTimeReportFields(current, {})[REPORT]).toMatchObject({
    ...from(8, 9),
    LaborRunTimeHrs: null,
    ...expected,
  });
  // The mode stands after `expected` to replace its 2: a future draft keeps the mode it came with.
  expect(asFutureDraft(current)[REPORT]).toMatchObject({
    ...expected,
    LaborRunTimeHrs: null,
    Status: 0,
    TimeReportMode: 0,
  });
});
