// The operators that each type of filter offers.
import type { Column } from '../columns/column';

const EQUALITY = ['equals', 'does-not-equal', 'is-empty', 'is-not-empty'];
const ORDER = ['less-than', 'less-equals', 'greater-than', 'greater-equals'];
/**
 * The order counts: without conditions of its own, a text column starts with the first entry,
 * 'contains'.
 */
const TEXT = [
  'contains',
  'does-not-contain',
  ...EQUALITY,
  'end-with',
  'does-not-end-with',
  'start-with',
  'does-not-start-with',
];
const RANGED = [...EQUALITY, 'in-range', ...ORDER];
const MENUS = new Map([
  ['text', TEXT],
  ['lookup', [...TEXT, ...ORDER]],
  ['checkbox', ['selected-notselected', 'selected', 'not-selected']],
  ['date', RANGED],
  ['time', [...EQUALITY, ...ORDER]],
  ['integer', RANGED],
  ['decimal', RANGED],
  ['percent', RANGED],
]);
/** The keys of the texts that are not the operator's own words. */
const TEXT_KEYS = new Map([
  ['selected-notselected', 'All'],
  ['start-with', 'StartsWith'],
  ['end-with', 'EndsWith'],
  ['less-equals', 'LessOrEquals'],
  ['greater-equals', 'GreaterOrEquals'],
]);
/**
 * Looked up before TEXT_KEYS, so 'less-equals' on a date gives 'EarlyOrEquals' and not
 * 'LessOrEquals'.
 */
const TEXT_KEYS_IN_TIME = new Map([
  ['less-than', 'EarlyThan'],
  ['less-equals', 'EarlyOrEquals'],
  ['greater-than', 'LaterThan'],
  ['greater-equals', 'LaterOrEquals'],
]);

export const isChoice = (type?: string): boolean => /^(select|multiselect|contents)$/.test(type ?? '');
export const isNumeric = (type?: string): boolean => /^(integer|decimal|percent)$/.test(type ?? '');
export const isTemporal = (type?: string): boolean => type === 'date' || type === 'time';
export const needsValue = (operator: string): boolean =>
  !/^(is-empty|is-not-empty|selected|not-selected)$/.test(operator);

/** The operators of a column's menu, and the one that it starts with. */
export function operatorsOf({ filterType = '', filterConditions = [] }: Column): {
  offered: string[];
  first: string;
} {
  // A type without a menu, such as 'select' or none at all, gets the equality operators.
  const all = MENUS.get(filterType) ?? EQUALITY;
  const own = filterConditions.map((entry) =>
    typeof entry === 'string' ? { value: entry, selected: false } : entry,
  );
  const names = own.map(({ value }) => value);
  // A text column keeps its own names in their own order, unchecked against the menu. Other types
  // keep the menu's order and drop what it lacks: 'less-than', 'contains', 'equals' on a date
  // become 'equals', 'less-than'.
  const kept = filterType === 'text' ? names : all.filter((name) => names.includes(name));
  // If no name is left, the whole menu is offered.
  const offered = kept.length ? kept : all;
  const marked = filterType === 'text' ? own.find(({ selected }) => selected)?.value : undefined;
  // Without a marked one, the column's own order decides, not the menu's: the date above starts
  // with 'less-than', though 'equals' is offered first.
  return { offered, first: marked ?? names.find((name) => offered.includes(name)) ?? offered[0] ?? 'equals' };
}

export function textKeyOf(operator: string, filterType?: string): string {
  const inTime = isTemporal(filterType) ? TEXT_KEYS_IN_TIME.get(operator) : undefined;
  // Operators in neither map have their words joined in capitals: 'does-not-equal' becomes
  // 'DoesNotEqual'.
  return (
    inTime ??
    TEXT_KEYS.get(operator) ??
    operator.replace(/(?:^|-)(\w)/g, (_all, letter: string) => letter.toUpperCase())
  );
}
