import { logger } from '../log/logger';
import { settings } from '../settings';
import { isSame, quoted } from './names';

const KEY = 'newBasedataColumns';

/** Columns that tables get from their next load on, filled or not, so that statements may name them. */
export function setNewTableColumns(columns: Readonly<Record<string, readonly string[]>>): void {
  Object.entries(columns)
    .flat(2)
    .forEach((name) => void quoted(name));
  const text = JSON.stringify(columns);
  settings.remember(KEY, text);
  settings.set(KEY, text).catch((error: unknown) => logger.error(`ZELK | New columns not kept: ${error}`));
}

export function newColumnsOf(tableName: string): readonly string[] {
  const columns = JSON.parse(settings.peek(KEY) ?? '{}') as Record<string, readonly string[]>;
  return Object.entries(columns).find(([name]) => isSame(name, tableName))?.[1] ?? [];
}
