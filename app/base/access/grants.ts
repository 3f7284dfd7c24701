import { StringUtils } from 'tavrin-common/common/utils/StringUtils';
import { type EntityPermission, type Level, PrefetchStore } from './PrefetchStore';
import type { Privilege } from './privilege';

/** A record's own rights, as the server sends them: a bit set, "5" or 5; anything else grants nothing. */
export type SecurityCode = number | string | null | undefined;

const LEVELS: readonly Level[] = [
  'OrganizationRights',
  'OrganizationUnitChildRights',
  'OroganizationUserRights',
  'UserRights',
];

export const userHasRight = (code: SecurityCode, right: Privilege): boolean =>
  (Number(code) & right) === right;

/** The user's rights for a table; when the server sent several, the last counts. */
export const getEntityPermission = (tableId: string | null | undefined): EntityPermission | null =>
  PrefetchStore.entityPermissions?.findLast(
    ({ TableID }) => TableID && StringUtils.equalsIgnoreCase(TableID, tableId),
  ) ?? null;

/** Granted by any one of the levels. */
export function userHasOrganisationRight(tableId: string | null | undefined, right: Privilege): boolean {
  const permission = getEntityPermission(tableId);
  return permission !== null && LEVELS.some((level) => userHasRight(permission[level], right));
}

/** Whether the code grants all of these rights; two rights may come from two levels. */
export const mayWith = (code: SecurityCode, ...rights: readonly Privilege[]): boolean =>
  rights.every((right) => userHasRight(code, right));
export const mayInTable = (tableId: string | null | undefined, ...rights: readonly Privilege[]): boolean =>
  rights.every((right) => userHasOrganisationRight(tableId, right));
