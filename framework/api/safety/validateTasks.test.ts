/*
 * Checks which failure validation gives for a single task under different settings, and how tasks
 * are put into groups. The validation tests go through `validate`, which turns a string of rule
 * letters into features, settings and an editable column, then validates one task with the key T
 * in the element E. That state is shared and is not reset between tests, so `validate` sets all of
 * it anew at each call. The expected messages are the English texts that the validation code
 * passes to getString.
 */
import { expect, test } from 'vitest';
import { dispatch } from '../../common/dispatch/CommonDispatcher';
import { features } from '../../common/facts/features';
import type { EntityRecord } from '../../common/records/uploads';
import { ServiceAssignmentLocalStorage } from '../../common/storage/ServiceAssignmentLocalStorage';
import { SafetyCheckStore } from '../../stores/SafetyCheckStore';
import { groupInspectionTasks, toTask, VALUE } from './tasks';
import { validateInspectionTasks } from './validateTasks';

const REMARK = `${VALUE}.Remark`;

/** `rules` has M where values are mandatory, F where they must pass, R with remarks and ! where those are mandatory. */
function validate(
  rules: string,
  value: EntityRecord,
  ServiceCheckListTask: EntityRecord = {},
  ResultType = 1,
) {
  // hasRemarks needs the feature and a group that is not null. The group is set at each call, so
  // the letter R alone decides.
  features.list = [{ FeatureID: 'AllowRemarksAgainstSafetyCheckTasks', Enabled: rules.includes('R') }];
  ServiceAssignmentLocalStorage.safetyInspectionGroup.set({
    DialogGroupID: '',
    FieldAttributes: {},
    FilterGroupID: '',
  });
  dispatch('FIELD_SERVICE_SETTINGS_RECEIVED', {
    reportingsafetyinspectionmandatory: String(rules.includes('M')),
    reportsafetyinspectionagaintaskfailed: String(rules.includes('F')),
  });
  // readRules looks at this attribute only with remarks on, so "!" has no effect without R.
  const columnAttributes = { name: REMARK, type: 'Text', mandatory: rules.includes('!') ? '1' : '0' };
  SafetyCheckStore.getEditableColumns = () => [{ columnName: REMARK, columnAttributes }];
  // The result's table is spelled the other way on purpose: toTask has to move it to
  // `ServiceCheckListResult` before the type is read.
  const task = toTask({
    [VALUE]: { PrimaryKey: 'T', ...value },
    ServiceCheckListTask,
    ServiceChecklistResult: { ResultType },
  });
  return validateInspectionTasks({ E: [task] });
}

const [MISSING, MISMATCH, RANGE] = [
  'Inspection is mandatory.',
  'Does not match expected value.',
  'Out of range.',
];
// Some rows pin edge cases. A blank value fails against an expected 5 even when nothing is
// mandatory. The number 0 as expected value or limit is passed over, while the text '0' as a limit
// refuses -1. Texts are compared trimmed but with their case. The operator 'constructor', a name
// that plain objects inherit, must end as out of range.
test.each([
  ['M', '', {}, 1, MISSING],
  ['M', ' null ', {}, 2, MISSING],
  ['M', '0', {}, 1, undefined],
  ['', '', {}, 1, undefined],
  ['', '', { ExpectedValue: 5 }, 1, MISMATCH],
  ['', '12', { ExpectedValue: '12.0 bar' }, 1, undefined],
  ['', '3', { ExpectedValue: 0 }, 1, undefined],
  ['', ' Yes ', { ExpectedValue: 'Yes ' }, 4, undefined],
  ['', 'yes', { ExpectedValue: 'Yes' }, 4, MISMATCH],
  ['', '5', { RangeValueFrom: 5, Operator1: '>=', RangeValueTo: '10', Operator2: '<' }, 1, undefined],
  ['', '10', { RangeValueTo: 10, Operator2: '<' }, 1, RANGE],
  ['', '5', { ExternalLimitFrom: 5, Operator3: '>' }, 1, RANGE],
  ['', '6', { ExternalLimitTo: 5, Operator4: '<=' }, 1, RANGE],
  ['', '-1', { AlarmLimitFrom: '0', Operator5: '>=' }, 1, RANGE],
  ['', '5', { AlarmLimitTo: '5.0', Operator6: '=' }, 1, undefined],
  ['', '1', { TrendLimit: 5, Operator7: 'constructor' }, 1, RANGE],
  ['', '9', { RangeValueTo: 0, Operator2: '<=' }, 1, undefined],
  ['', '9', { RangeValueTo: '10', Operator2: '<=' }, 2, RANGE],
])(
  'under "%s" the value "%s" against %j, of result type %i: %s',
  (rules, ReportedValue, task, type, expected) => {
    const { failedMandatorySafetyInspectionIDs: lacking, failedTaskSafetyInspectionIDs: wrong } = validate(
      rules,
      { ReportedValue },
      task,
      type,
    );
    // Both maps are compared, so a message in the wrong one fails the test. Without an expected
    // message both must be empty.
    expect([lacking.T, wrong.T]).toEqual(
      expected === MISSING ? [expected, undefined] : [undefined, expected],
    );
  },
);

const BLANK = "Can't be blank.";
const [REQUIRED, OUT] = [
  'Values for mandatory fields need to be entered.',
  'One or more inspection tasks were out of range.',
];
// The limit is 5. Under "R!" the value 9 without a remark gives NOERROR, as the missing remark is
// what refuses the save. Under "RF!" the value itself is refused, so even the remark "leaks"
// counts as blank and has to be written anew. A remark without a value makes the value mandatory,
// though M is not set.
test.each([
  ['R', '', 'leaks', 'MANDATORY', null, [REQUIRED]],
  ['R!', '1', ' ', 'NOERROR', BLANK, [REQUIRED]],
  ['R!', '9', '', 'NOERROR', BLANK, [REQUIRED]],
  ['R!', '9', 'leaks', 'OUTOFRANGE', null, []],
  ['RF!', '9', 'leaks', 'OUTOFRANGE', BLANK, [OUT]],
  ['RF!', '1', '', 'NOERROR', BLANK, [REQUIRED]],
])(
  'under "%s" the value "%s" with the remark "%s" is %s',
  (rules, ReportedValue, Remark, ErrorType, ErrorMessage, messages) => {
    const result = validate(rules, { ReportedValue, Remark }, { RangeValueTo: 5, Operator2: '<=' });
    expect(
      result.failedMandatorySafetyInspectionIDs.T ?? result.failedTaskSafetyInspectionIDs.T,
    ).toMatchObject({
      [`${VALUE}.ReportedValue`]: { ErrorType, Empty: ErrorType === 'MANDATORY' },
      [REMARK]: { ErrorMessage },
      ServiceAssignmentElementID: 'E',
    });
    expect(result.errorMessageList).toEqual(messages);
  },
);

// As numbers 20 comes before '100'; compared as texts it would be the other way round. C comes
// before A because its task has the lowest sequence among the active ones. B is called off, so its
// new version does not bring it into the third group.
test('tasks are grouped by element in their sequence; called-off ones apart, new versions twice', () => {
  const task = (PrimaryKey: string, SequenceNumber: unknown, Status = 140, NewVersion = 0) =>
    toTask({ [VALUE]: { SequenceNumber }, ServiceAssignmentElement: { PrimaryKey, Status, NewVersion } });
  const groups = groupInspectionTasks([
    task('A', '100'),
    task('A', 20),
    task('B', 10, 198, 1),
    task('C', 10, 140, 1),
  ]);
  expect(groups.map(Object.keys)).toEqual([['C', 'A'], ['B'], ['C']]);
  expect(groups[0].A?.map((one) => one[VALUE].SequenceNumber)).toEqual([20, '100']);
});

test.each(['abc', '12x', '1:30'])('under any rules "%s" is refused as a number', (ReportedValue) => {
  for (const rules of ['', 'M', 'F', 'MR'])
    expect(Object.keys(validate(rules, { ReportedValue }).failedSafetyInspectionIDs)).toEqual(['T']);
});
