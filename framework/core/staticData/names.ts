import { ZelkError } from '../errors';

export const IN_USE = 'NewBasedata_';
export const WAITING = 'TempBasedata_';
export type Prefix = typeof IN_USE | typeof WAITING;

export const isName = (name: unknown): name is string =>
  typeof name === 'string' && /^[a-z_]\w*$/i.test(name);

/** A table's or column's name as SQL takes it. Names come from the server and from forms that it defines. */
export function quoted(name: string, prefix: Prefix | '' = ''): string {
  if (!isName(name)) throw new ZelkError(`"${name}" is not the name of a base-data table or column`);
  return `"${prefix}${name}"`;
}

/** SQL takes names and ids in any letter case. */
export const isSame = (one: string, other: string): boolean => one.toLowerCase() === other.toLowerCase();
