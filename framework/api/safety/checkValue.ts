// How a reported value is compared with what its task expects.
import type { EntityRecord } from '../../common/records/uploads';
import { ParseUtils } from '../../common/utils/ParseUtils';
import { StringUtils } from '../../common/utils/StringUtils';

type Comparable = string | number;

const TEXT_RESULTS: readonly number[] = [2, 4];
const LIMITS = {
  RangeValueFrom: 'Operator1',
  RangeValueTo: 'Operator2',
  ExternalLimitFrom: 'Operator3',
  ExternalLimitTo: 'Operator4',
  AlarmLimitFrom: 'Operator5',
  AlarmLimitTo: 'Operator6',
  TrendLimit: 'Operator7',
};
const OPERATORS = new Map<unknown, (value: Comparable, limit: Comparable) => boolean>([
  ['>=', (value, limit) => value >= limit],
  ['<=', (value, limit) => value <= limit],
  ['>', (value, limit) => value > limit],
  ['<', (value, limit) => value < limit],
  ['=', (value, limit) => value === limit],
]);

/** The trimmed text for a text result; for any other the number at the text's start, or NaN. */
export function getParsedValue(resultType: unknown, raw: unknown): Comparable {
  const text = String(raw ?? '');
  return TEXT_RESULTS.includes(ParseUtils.parseInt(resultType)) ? text.trim() : Number.parseFloat(text);
}

export const isMissing = (value: Comparable): boolean =>
  typeof value === 'string' ? StringUtils.isNullOrEmptyOrNULLString(value) : Number.isNaN(value);

/** Whether a parsed value passes a limit. An unknown operator fails, as does what is no number. */
export const validateUsingOperator = (
  operator: unknown,
  limit: unknown,
  value: Comparable,
  resultType: unknown,
): boolean => OPERATORS.get(operator)?.(value, getParsedValue(resultType, limit)) ?? false;

/** The limits that a check-list task sets for its value. The server sends 0 for a number that is not set. */
export const limitsOf = (task: EntityRecord): readonly { operator: string; limit: unknown }[] =>
  Object.entries(LIMITS).flatMap(([name, operator]) =>
    task[name] ? [{ operator: String(task[operator]), limit: task[name] }] : [],
  );

/** What is wrong with a parsed value, by its check-list task. */
export function checkValue(
  value: Comparable,
  task: EntityRecord,
  resultType: unknown,
): 'MISMATCH' | 'OUTOFRANGE' | undefined {
  const expected = getParsedValue(resultType, task.ExpectedValue);
  if (expected && expected !== value) return 'MISMATCH';
  const isWithinLimits = limitsOf(task).every(({ operator, limit }) =>
    validateUsingOperator(operator, limit, value, resultType),
  );
  return isWithinLimits ? undefined : 'OUTOFRANGE';
}
