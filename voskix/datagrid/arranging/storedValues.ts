// Reading what local storage holds. Anything may stand there, so each kind is checked, and none is ever markup.
import { isPlainObject } from '../../core/objects';
import type { Column } from '../columns/column';
import type { FilterExpression, SortState } from '../settings';

function parsed(text: string): unknown {
  try {
    return JSON.parse(text);
  } catch {
    return undefined;
  }
}
function recordsIn(text: string): Record<string, unknown>[] {
  const list = parsed(text);
  return Array.isArray(list) ? list.filter(isPlainObject) : [];
}

export const columnsText = (columns: readonly Column[]): string =>
  JSON.stringify(columns.map(({ id, hidden, width }) => ({ id, hidden: Boolean(hidden), width })));

const isWidth = (value: unknown): value is number | string =>
  typeof value === 'number' ? value > 0 : typeof value === 'string' && /^\d+(\.\d+)?(px|%)?$/.test(value);

/** The configured columns in the stored order, with the stored `hidden` and `width`. One that is new keeps its place. */
export function withStoredLayout(columns: readonly Column[], text: string): Column[] {
  const unplaced = new Set(columns);
  const stored = recordsIn(text).flatMap(({ id, hidden, width }) => {
    const column = [...unplaced].find((each) => each.id !== undefined && each.id === id);
    if (!column) return [];
    unplaced.delete(column);
    return { ...column, ...(typeof hidden === 'boolean' && { hidden }), ...(isWidth(width) && { width }) };
  });
  return columns.map((column) => (unplaced.has(column) ? column : (stored.shift() ?? column)));
}

export function countIn(text: string): number | undefined {
  const count = Number.parseInt(text, 10);
  return count > 0 ? count : undefined;
}

/** A stored order names a column that the grid still has. The field is that column's own. */
export function sortOrderIn(text: string, columns: readonly Column[]): SortState | undefined {
  const stored = parsed(text);
  if (!isPlainObject(stored) || typeof stored.sortId !== 'string') return undefined;
  const { sortId, sortAsc } = stored;
  const column = columns.find(({ id }) => id === sortId) ?? columns.find(({ field }) => field === sortId);
  return column && { sortId, sortAsc: sortAsc !== false, sortField: column.field || sortId };
}

const isSimple = (value: unknown): boolean => typeof value !== 'object' || value === null;
/** A condition's value is a simple one, a list of them, or a record of them such as a range. */
const isValue = (value: unknown): boolean =>
  isSimple(value) || Object.values(value as object).every(isSimple);

export function conditionsIn(text: string, columns: readonly Column[]): FilterExpression[] {
  return recordsIn(text).flatMap((condition) => {
    const { columnId, operator } = condition;
    const column = columns.find(({ id }) => id !== undefined && id === columnId);
    const isSound = typeof operator === 'string' && /^[\w-]+$/.test(operator);
    return column && isSound && Object.values(condition).every(isValue) ? { ...condition, operator } : [];
  });
}
