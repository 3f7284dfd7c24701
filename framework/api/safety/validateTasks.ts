import type { InspectionValidationErrorTypes as Code } from '../../common/constants';
import { getString } from '../../common/facts/texts';
import { isPlainNumber, ParseUtils } from '../../common/utils/ParseUtils';
import { StringUtils } from '../../common/utils/StringUtils';
import {
  SafetyCheckStore,
  type SafetyTask,
  type TaskFailure,
  type TaskFailures,
  type TasksByElement,
} from '../../stores/SafetyCheckStore';
import { SettingsStore } from '../../stores/SettingsStore';
import { checkValue, getParsedValue, isMissing } from './checkValue';
import { hasRemarks, VALUE } from './tasks';

export interface SafetyCheckValidationResult {
  /** The tasks that lack their value or their remark. */
  readonly failedMandatorySafetyInspectionIDs: TaskFailures;
  /** The tasks whose value is not the expected one, or out of range. */
  readonly failedTaskSafetyInspectionIDs: TaskFailures;
  /** The failures for which a save is refused. Validation names those that no setting lets pass: a text for a number. */
  readonly failedSafetyInspectionIDs: TaskFailures;
  readonly errorMessageList: readonly string[];
}
type Text = readonly [key: string, english: string];

const NO_NUMBER: Text = ['ToolTip_PleaseSpecifyANumber', 'Please specify a valid number'];
const MESSAGES: Readonly<Record<Code, Text | null>> = {
  MANDATORY: ['Label_InspectionMandatory', 'Inspection is mandatory.'],
  MISMATCH: ['Label_ExpectedValueNotMatch', 'Does not match expected value.'],
  OUTOFRANGE: ['Label_OutOfRange', 'Out of range.'],
  NONUMBER: NO_NUMBER,
  NOERROR: null,
};
const FIELDS_REQUIRED: Text = [
  'MessageBox_FieldsRequired',
  'Values for mandatory fields need to be entered.',
];
const NOT_REPORTED: Text = [
  'MessageBox_MandatorySafetyReportFailed',
  'One or more safety inspection are not yet reported.',
];
const OUT_OF_RANGE: Text = [
  'MessageBox_SafetyCheckFailedOutOfRange',
  'One or more inspection tasks were out of range.',
];

/** The type of result for which a number is typed. */
const NUMBER = 1;
const isBlank = StringUtils.isNullOrEmptyOrNULLStringWithTrim;
const isWrongValue = (code: Code): boolean => code === 'MISMATCH' || code === 'OUTOFRANGE';

/** What the screen shows at a task that has failed: a message, or with remarks one for each column. */
export function getErrorMessage(
  code: Code,
  elementKey: string,
  { Remark }: { readonly Remark: { readonly Value: unknown; readonly Mandatory: boolean } },
): TaskFailure {
  const text = MESSAGES[code];
  const message = text && getString(...text);
  if (!hasRemarks()) return message ?? '';
  // The remark on a value that is refused has to be written anew.
  const isEmpty =
    isBlank(Remark.Value) || (isWrongValue(code) && SettingsStore.getReportSafetyInspectionTaskFailed());
  return {
    'ServiceAssignmentElementValue.ReportedValue': {
      ErrorMessage: message,
      ErrorType: code,
      Empty: code === 'MANDATORY',
    },
    'ServiceAssignmentElementValue.Remark': {
      ErrorMessage:
        Remark.Mandatory && isEmpty ? getString('MessageBox_CantBeBlank', "Can't be blank.") : null,
      ErrorType: code,
      Empty: isEmpty,
      Mandatory: Remark.Mandatory,
    },
    ServiceAssignmentElementID: elementKey,
  };
}

function readRules() {
  const remark = SafetyCheckStore.getEditableColumns()?.find(
    ({ columnName }) => columnName === `${VALUE}.Remark`,
  );
  return {
    mustReport: SettingsStore.getReportSafetyInspection(),
    mustPass: SettingsStore.getReportSafetyInspectionTaskFailed(),
    withRemarks: hasRemarks(),
    mustRemark: hasRemarks() && remark?.columnAttributes?.mandatory === '1',
  };
}

/** The first thing that is wrong with a task. NOERROR stands for a remark that is missing beside a value. */
function failureOf(task: SafetyTask, rules: ReturnType<typeof readRules>): Code | undefined {
  const resultType = (task.ServiceCheckListResult ?? task.ServiceChecklistResult)?.ResultType;
  const typed = String(task[VALUE].ReportedValue ?? '').trim();
  if (ParseUtils.parseInt(resultType) === NUMBER && !isBlank(typed) && !isPlainNumber(typed))
    return 'NONUMBER';
  const value = getParsedValue(resultType, typed);
  const hasRemark = rules.withRemarks && !isBlank(task[VALUE].Remark);
  if (isMissing(value) && (rules.mustReport || rules.mustPass || hasRemark)) return 'MANDATORY';
  const lacksRemark = rules.mustRemark && !hasRemark && !isMissing(value);
  // A wrong value that would be saved must not hide the missing remark, which does refuse the save.
  if (lacksRemark && !rules.mustPass) return 'NOERROR';
  return (
    checkValue(value, task.ServiceCheckListTask ?? {}, resultType) ?? (lacksRemark ? 'NOERROR' : undefined)
  );
}

export function validateInspectionTasks(tasks: TasksByElement): SafetyCheckValidationResult {
  const rules = readRules();
  const lacking: Record<string, TaskFailure> = {};
  const wrong: Record<string, TaskFailure> = {};
  const unreadable: Record<string, TaskFailure> = {};
  for (const [elementKey, group] of Object.entries(tasks)) {
    for (const task of group) {
      const code = failureOf(task, rules);
      if (!code) continue;
      const Remark = { Value: task[VALUE].Remark, Mandatory: rules.mustRemark };
      const failures = code === 'NONUMBER' ? unreadable : isWrongValue(code) ? wrong : lacking;
      failures[String(task[VALUE].PrimaryKey)] = getErrorMessage(code, elementKey, { Remark });
    }
  }
  const messages: Text[] = [];
  if (!StringUtils.isEmpty(lacking)) messages.push(rules.withRemarks ? FIELDS_REQUIRED : NOT_REPORTED);
  if (!StringUtils.isEmpty(wrong) && rules.mustPass) messages.push(OUT_OF_RANGE);
  // Each such task says so itself. Above a list with others, it would ask for a number in those too.
  if (!StringUtils.isEmpty(unreadable) && !messages.length) messages.push(NO_NUMBER);
  return {
    failedMandatorySafetyInspectionIDs: lacking,
    failedTaskSafetyInspectionIDs: wrong,
    failedSafetyInspectionIDs: unreadable,
    errorMessageList: messages.map((text) => getString(...text)),
  };
}
