import { isNumeric } from '../../../common/utils/ParseUtils';
import { spellingsOf } from '../recordValues';

/** A piece of SQL and the values of its placeholders. No value of a record is ever written into its text. */
export interface Condition {
  readonly filters: string;
  readonly values: readonly unknown[];
}

export const plain = (filters: string): Condition => ({ filters, values: [] });

/** Says that a column holds one of the values, however the table spells them. */
export function oneOf(column: string, wanted: readonly unknown[], operator = 'IN'): Condition {
  const values = wanted.flatMap(spellingsOf);
  return { filters: `${column} ${operator} (${values.map(() => '?').join()})`, values };
}

/** Completes a column and its comparison, such as "Product.Status>=", with a value. */
export function compared(start: string, value: unknown): Condition {
  const [, column, sign] = /^(.*[^<>!=\s])\s*(==?|<>|!=)\s*$/.exec(start) ?? [];
  if (column) return oneOf(column, [value], sign?.startsWith('=') ? 'IN' : 'NOT IN');
  // Every number sorts before every text, so a bound has to be a number too.
  return { filters: `${start} ?`, values: [isNumeric(value) ? spellingsOf(value).at(-1) : value] };
}

export const joinedBy = (operator: string, conditions: readonly Condition[]): Condition => ({
  filters: conditions.map(({ filters }) => filters).join(` ${operator} `),
  values: conditions.flatMap(({ values }) => values),
});

export const inParentheses = ({ filters, values }: Condition): Condition => ({
  filters: `(${filters})`,
  values,
});
