import { LoggerUtils } from '../device/LoggerUtils';
import { columnValue } from '../entities/entityMaps';
import type { EntityMap } from '../records/uploads';
import { CONDITION_OPERATORS } from './DialogTriggerEvaluator';

/*
 * A field's own rule about other columns, as it stands in its user-defined data:
 *
 *   { Col: [["A.X", "A.Y"], ["B.Z"]], Optr: [["==", ">"], ["!="]], TriggerVal: [[1, 5], [null]],
 *     EventOptr: "&&", Action: "Enable" }          enabled while (A.X == 1 && A.Y > 5) or (B.Z != null)
 *
 * Values are compared as the form's triggers compare them. Nothing of layout or record is ever run as code.
 */

export interface RuledField {
  readonly columnName: string;
  readonly userDefinedData?: Readonly<Record<string, unknown>> | null;
}
export type RuleAction = 'Enable' | 'Mandatory' | 'Show';
type Condition = (entities: EntityMap) => boolean;

/** The signs for the triggers' operators, whose own names are understood as well. */
const OPERATOR_NAMES = new Map([
  ['=', 'equal'],
  ['==', 'equal'],
  ['===', 'equal'],
  ['!=', 'notequal'],
  ['!==', 'notequal'],
  ['<>', 'notequal'],
  ['>', 'greaterthan'],
  ['>=', 'greaterthanorequal'],
  ['<', 'lessthan'],
  ['<=', 'lessthanorqual'],
  ...Object.keys(CONDITION_OPERATORS).map((name) => [name, name] as const),
]);
const JOINS = new Map<string, 'every' | 'some'>([
  ['&&', 'every'],
  ['and', 'every'],
  ['||', 'some'],
  ['or', 'some'],
]);
const WORDS = new Map([
  ['true', 1],
  ['false', 0],
  ['null', null],
]);

const listOf = (value: unknown): readonly unknown[] => (Array.isArray(value) ? value : [value]);
const wordOf = (value: unknown): string => String(value).trim().toLowerCase();
/** Records keep a tick as 1 or 0, and sometimes as true or false. */
const comparable = (value: unknown): unknown => (typeof value === 'boolean' ? Number(value) : value);

/** A number, a text with or without quotes, true, false or null; undefined for anything else. */
function literalOf(written: unknown): unknown {
  if (typeof written !== 'string')
    return written && typeof written === 'object' ? undefined : comparable(written);
  if (WORDS.has(written.trim())) return WORDS.get(written.trim());
  return /^\s*(['"])(.*)\1\s*$/s.exec(written)?.[2] ?? written;
}

function readComparison(column: unknown, operator: unknown, written: unknown): Condition | undefined {
  const name = OPERATOR_NAMES.get(wordOf(operator)) ?? '';
  const compare = CONDITION_OPERATORS[name];
  const literal = name.endsWith('null') ? null : literalOf(written);
  if (typeof column !== 'string' || !compare || literal === undefined) return undefined;
  return (entities) => compare(comparable(columnValue(entities, column)), literal);
}

function readGroup(
  columns: unknown,
  operators: unknown,
  values: unknown,
  join: unknown,
): Condition | undefined {
  const read = listOf(columns).map((column, k) =>
    readComparison(column, listOf(operators)[k], listOf(values)[k]),
  );
  const comparisons = read.filter((comparison) => comparison !== undefined);
  const how = read.length === 1 ? 'every' : JOINS.get(wordOf(join));
  if (!how || !read.length || comparisons.length < read.length) return undefined;
  return (entities) => comparisons[how]((comparison) => comparison(entities));
}

function readRule({ columnName, userDefinedData: data }: RuledField): readonly Condition[] {
  if (!data?.Col) return [];
  return listOf(data.Col).map((columns, i) => {
    const join = Array.isArray(data.EventOptr) ? (data.EventOptr[i] ?? data.EventOptr[0]) : data.EventOptr;
    const condition = readGroup(columns, listOf(data.Optr)[i], listOf(data.TriggerVal)[i], join);
    if (!condition)
      LoggerUtils.warn(
        `[conditionalRule] Condition ${i + 1} of ${columnName} cannot be read and never holds`,
      );
    return condition ?? (() => false);
  });
}

const known = new WeakMap<RuledField, readonly Condition[]>();

/** Whether the field's rule lets it be enabled, mandatory or shown; undefined when it has no rule for that action. */
export function conditionalRule(
  field: RuledField,
  action: RuleAction,
  entities: EntityMap,
): boolean | undefined {
  if (field.userDefinedData?.Action !== action || !Object.keys(entities).length) return undefined;
  const conditions = known.get(field) ?? readRule(field);
  known.set(field, conditions);
  return conditions.length ? conditions.some((holds) => holds(entities)) : undefined;
}
