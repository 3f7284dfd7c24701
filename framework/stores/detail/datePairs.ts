/*
 * Adjusts pending changes after one date was written. The edited date wins and its partner gives
 * way; the result is a new map, or `after` itself for other columns and emptied dates.
 */
import { splitColumnName } from '../../common/entities/entityMaps';
import { appDoes } from '../../common/facts/application';
import type { EntityRecord } from '../../common/records/uploads';
import type { Changes } from './deltaMap';

export interface ColumnInfo {
  readonly dbType?: string;
  readonly columnName: string;
}

const HALF_HOUR_MS = 30 * 60_000;

const hasPair = ({ dbType, columnName }: ColumnInfo): boolean =>
  dbType === 'datetime' && (appDoes('pairsAllDates') || columnName.startsWith('Opportunity'));

/**
 * Something that has just been given a new start still ends after it, and the other way round. Its reminder
 * keeps its distance to the start.
 */
export function keepDatesInOrder(
  before: Changes,
  after: Changes,
  info: ColumnInfo,
  loaded: EntityRecord | undefined,
): Changes {
  const [table, column] = splitColumnName(info.columnName);
  const isStart = column === 'StartDATE';
  if (!hasPair(info) || !(isStart || column === 'EndDATE')) return after;

  const timeIn = (changes: Changes, key: string): number => {
    // A change counts even when it is null, so an emptied date is missing and does not fall back
    // to the loaded one.
    const value = Object.hasOwn(changes, key) ? changes[key] : loaded?.[splitColumnName(key)[1]];
    return value ? Number(value) : Number.NaN;
  };
  const [startKey, endKey] = [`${table}.StartDATE`, `${table}.EndDATE`];
  const reminderKey = `${table}.OutlookReminderDATE`;
  const [start, end] = [timeIn(after, startKey), timeIn(after, endKey)];
  if (Number.isNaN(isStart ? start : end)) return after;

  const paired: Record<string, unknown> = { ...after };
  // A missing partner is NaN and fails this test, so none is invented. A start moved to 12:00
  // before an end of 11:00 makes that 12:30.
  if (start >= end) {
    if (isStart) paired[endKey] = start + HALF_HOUR_MS;
    else paired[startKey] = end - HALF_HOUR_MS;
  }
  // Read from `paired`, as a new end may have moved the start too.
  const moved = timeIn(paired, startKey) - timeIn(before, startKey);
  const reminder = timeIn(before, reminderKey);
  if (moved && reminder) paired[reminderKey] = reminder + moved;
  return paired;
}
