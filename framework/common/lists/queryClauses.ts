/*
 * Reads the comparisons and the sort columns out of a list's SQL text, and tests whether a record
 * held on the device meets those comparisons. Both parsers first cut the query at its ORDER BY
 * through splitAtOrder. The conditions then go to validateIfCachedFilterIsAllowed, which needs all
 * of them to hold.
 */
import type { EntityMap } from '../records/uploads';
import { compareValues } from './compareValues';

export interface QueryCondition {
  table: string;
  column: string;
  condition: '==' | '!=' | '<' | '>' | '<=' | '>=' | 'IN' | 'NOT IN';
  /** A list for IN and NOT IN. */
  value: string | number | null | readonly (string | number | null)[];
}
export interface QueryOrder {
  table: string;
  column: string;
  direction: string;
}

const COLUMN = String.raw`\[?(\w+)\]?\.\[?(\w+)\]?`;
/**
 * A doubled quote stays inside the text, so 'it''s' is matched as one literal.
 */
const TEXT = "N?'(?:[^']|'')*'";
const VALUE = String.raw`${TEXT}|-?\d+(?:\.\d+)?|NULL`;
const LIST = String.raw`\(\s*(?:${VALUE})(?:\s*,\s*(?:${VALUE}))*\s*\)`;
/**
 * The lookahead refuses a number that runs on: of "12x" neither 12 nor 1 is taken.
 */
const CONDITION = new RegExp(
  String.raw`${COLUMN}\s*(==|=|!=|<>|<=|>=|<|>|NOT\s+IN\b|IN\b)\s*(${LIST}|(?:${VALUE})(?![\w.]))`,
  'gi',
);
const OTHER_NAMES: Readonly<Record<string, string>> = { '=': '==', '<>': '!=' };

/** [before, after] the last ORDER BY that is not inside a text. */
function splitAtOrder(query: string): [string, string] {
  // Texts are blanked to the same length, so positions found in the masked query also fit the real
  // one.
  const masked = query.replace(new RegExp(TEXT, 'g'), (text) => ' '.repeat(text.length));
  const found = [...masked.matchAll(/\bORDER\s+BY\b/gi)].at(-1);
  return found ? [query.slice(0, found.index), query.slice(found.index + found[0].length)] : [query, ''];
}

/** The comparisons with plain values of a list's query; joins of two columns are not among them. */
export function getParsedWhereClause(query: string | null | undefined): QueryCondition[] {
  const [before] = splitAtOrder(query ?? '');
  return [...before.matchAll(CONDITION)].map(([, table = '', column = '', operator = '', value = '']) => {
    // Makes "not   in" into "NOT IN", the form that the conditions are compared with.
    const name = operator.toUpperCase().replace(/\s+/g, ' ');
    return {
      table,
      column,
      condition: (OTHER_NAMES[name] ?? name) as QueryCondition['condition'],
      value: value.startsWith('(')
        ? (value.match(new RegExp(VALUE, 'gi')) ?? []).map(literal)
        : literal(value),
    };
  });
}

function literal(text: string): string | number | null {
  if (/^null$/i.test(text)) return null;
  // Starting after the first quote also drops the N prefix: N'it''s' becomes it's.
  const quote = text.indexOf("'");
  return quote < 0 ? Number(text) : text.slice(quote + 1, -1).replaceAll("''", "'");
}

export function getParsedOrderByClause(query: string | null | undefined): QueryOrder[] {
  const [, order] = splitAtOrder(query ?? '');
  return order.split(',').flatMap((part) => {
    // A part that doesn't start with Table.Column is left out, as is the empty part of a query
    // without ORDER BY.
    const [, table = '', column = '', direction = ''] =
      new RegExp(String.raw`^\s*${COLUMN}(?:\s+(ASC|DESC)\b)?`, 'i').exec(part) ?? [];
    return table ? [{ table, column, direction: direction.toUpperCase() }] : [];
  });
}

/** Whether a change that only this device knows belongs into the list that the query makes. */
export function validateIfCachedFilterIsAllowed(
  entities: EntityMap,
  conditions: readonly QueryCondition[],
): boolean {
  return conditions.every(({ table, column, condition, value }) => {
    const own = entities[table]?.[column];
    // Decided before comparing, since compareValues would treat a missing own value as the text
    // "null".
    if (own === undefined || own === null) return condition === '!=' || condition === 'NOT IN';
    // For NOT IN the right side is false, so the record passes when no entry matches.
    if (Array.isArray(value))
      return value.some((one) => compareValues(own, one) === 0) === (condition === 'IN');
    // A NULL in the query gives NaN here, with which only != holds.
    const order = compareValues(own, value);
    switch (condition) {
      case '==':
        return order === 0;
      case '!=':
        return order !== 0;
      case '<':
        return order < 0;
      case '>':
        return order > 0;
      case '<=':
        return order <= 0;
      case '>=':
        return order >= 0;
      default:
        return false;
    }
  });
}
