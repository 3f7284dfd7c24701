// What the safety check says of its groups and tasks.
import {
  checkValue,
  getParsedValue,
  isMissing,
  limitsOf,
  validateUsingOperator,
} from 'tavrin-common/api/safety/checkValue';
import { hasRemarks, VALUE } from 'tavrin-common/api/safety/tasks';
import type { FilterColumn } from 'tavrin-common/common/records/lists';
import { StringUtils } from 'tavrin-common/common/utils/StringUtils';
import { writtenNumber } from 'tavrin-common/common/utils/writtenNumber';
import { SafetyCheckStore, type SafetyTask } from 'tavrin-common/stores/SafetyCheckStore';
import { text } from 'tavrin-common/ui/kit/text';
import { cardOf, cellText, rawCells } from 'tavrin-common/ui/lists/cards/cardOf';
import { withDetail } from '../base/kit/withDetail';

export const REPORTED_VALUE = `${VALUE}.ReportedValue` as const;
const REMARK = `${VALUE}.Remark` as const;

const columnOf = (name: string | undefined): FilterColumn | undefined =>
  SafetyCheckStore.getSafetyCheckLayout()?.ColumnList.find(({ ColumnName }) => ColumnName === name);

/** Gives the skill under which an element's tasks stand. A list with remarks names it by its code. */
export function skillOf(task: SafetyTask | undefined): string {
  const { InspectionSkill, InspectionSkillCODE } = task?.ServiceCheckList ?? {};
  const groupId = hasRemarks() ? columnOf('ServiceCheckList.InspectionSkillCODE')?.CodeGroupID : undefined;
  const code = SafetyCheckStore.getSafetyCheckFilterCodeGroups()?.[groupId ?? '']?.find(({ PrimaryKey }) =>
    StringUtils.equalsIgnoreCase(String(PrimaryKey), String(InspectionSkillCODE)),
  );
  return String(code?.Description ?? InspectionSkill ?? '');
}

/** Gives what the last save has found wrong with one of a task's inputs. */
export function failureOf(task: SafetyTask, column: string): string | null {
  const failure = SafetyCheckStore.getFailedSafetyInspectionIDs()?.[String(task[VALUE].PrimaryKey)];
  if (typeof failure !== 'object') return failure ?? null;
  return column === REPORTED_VALUE || column === REMARK ? failure[column].ErrorMessage : null;
}

const LIMIT_TEXTS = new Map<string, readonly [key: string, english: string]>([
  ['>=', ['Label_AtLeast', 'at least {0}']],
  ['<=', ['Label_AtMost', 'at most {0}']],
  ['>', ['Label_MoreThan', 'more than {0}']],
  ['<', ['Label_LessThan', 'less than {0}']],
]);

/** A number as it is typed here. A text is to be typed as it stands. */
const valueText = (resultType: unknown, value: unknown): string =>
  typeof getParsedValue(resultType, value) === 'number' ? writtenNumber(value) : String(value);

/** Says which values a task allows, such as "2 to 5 V" or "at most 5 V". Of two limits of a kind the narrower counts. */
export function allowedValues(task: SafetyTask, unit: string): string {
  const { ResultType } = task.ServiceCheckListResult ?? {};
  const shown = (limit: unknown): string => valueText(ResultType, limit);
  const narrowest = new Map<string, unknown>();
  for (const { operator, limit } of limitsOf(task.ServiceCheckListTask ?? {})) {
    const other = narrowest.get(operator);
    const isNarrower =
      other === undefined ||
      validateUsingOperator(operator, other, getParsedValue(ResultType, limit), ResultType);
    if (isNarrower) narrowest.set(operator, limit);
  }
  const [from, to] = [narrowest.get('>='), narrowest.get('<=')];
  if (narrowest.size === 2 && from !== undefined && to !== undefined) {
    return text('Label_RangeFromTo', '{0} to {1}', shown(from), `${shown(to)} ${unit}`.trim());
  }
  return [...narrowest]
    .flatMap(([operator, limit]) => {
      const words = LIMIT_TEXTS.get(operator);
      return words ? text(...words, `${shown(limit)} ${unit}`.trim()) : [];
    })
    .join(', ');
}

/** Says which value would do: the expected one in place of another, else those that are allowed. */
export function wantedValue(task: SafetyTask, unit: string): string {
  const { ResultType } = task.ServiceCheckListResult ?? {};
  const rules = task.ServiceCheckListTask ?? {};
  const value = getParsedValue(ResultType, task[VALUE].ReportedValue);
  return !isMissing(value) && checkValue(value, rules, ResultType) === 'MISMATCH'
    ? text('Label_Only', 'only {0}', `${valueText(ResultType, rules.ExpectedValue)} ${unit}`.trim())
    : allowedValues(task, unit);
}

/** Gives what is wrong with a task's value, and which one would do. */
export function failureOfValue(task: SafetyTask, unit: string): string | null {
  const failure = failureOf(task, REPORTED_VALUE);
  return failure && withDetail(failure, wantedValue(task, unit));
}

/** Gives the texts of a task's row in a list with remarks. What stands in or beside an input is left off its card. */
export function rowTexts(task: SafetyTask) {
  const key = String(task[VALUE].PrimaryKey);
  const row = SafetyCheckStore.getFilterRow()?.find(({ PrimaryKey }) => PrimaryKey === key);
  const cell = row ? rawCells(row) : () => null;
  const texts = { codeGroups: SafetyCheckStore.getSafetyCheckFilterCodeGroups() };
  const shownApart = (SafetyCheckStore.getEditableColumns() ?? []).flatMap((column) => [
    column.columnName,
    column.readOnlyColumnName,
  ]);
  const columns = SafetyCheckStore.getSafetyCheckLayout()?.ColumnList ?? [];
  return {
    ...cardOf(
      key,
      columns.filter(({ ColumnName }) => !shownApart.includes(ColumnName)),
      cell,
      texts,
    ),
    textOf(columnName: string | undefined): string {
      const column = columnOf(columnName);
      return column ? cellText(column, cell(column), texts) : '';
    },
  };
}
