/*
 * Looks up warehouses in the base data: the vans of colleagues, the warehouse of a facility, and a
 * list of them all. The first two read through one helper that turns a failed query into a missing
 * row, so their callers get a shorter list or '' instead of a rejection. The full list queries
 * directly, and a failure there reaches its caller.
 */
import { LoggerUtils } from '../../common/device/LoggerUtils';
import type { EntityRecord } from '../../common/records/uploads';
import { UserLocalStorage } from '../../common/storage/UserLocalStorage';
import { StringUtils } from '../../common/utils/StringUtils';
import { messageOf } from '../../core/messageOf';
import { BaseDataDbService } from '../../services/basedata/BaseDataDbService';
import { MaterialStore, type OtherTechWarehouse } from '../../stores/MaterialStore';

/**
 * The inner join gives no row for a technician without a warehouse. Without ifnull, one missing
 * name would make the whole description null.
 */
const VAN_OF_TECHNICIAN = `SELECT CRMUser.PrimaryKey AS id, CRMUser.WarehouseID AS value,
    ifnull(CRMUser.FirstName, '') || ' ' || ifnull(CRMUser.Surname, '') || ' - '
      || ifnull(Warehouse.WarehouseIdentifier, '') AS description
  FROM CRMUser JOIN Warehouse ON Warehouse.PrimaryKey = CRMUser.WarehouseID
  WHERE CRMUser.PrimaryKey = ? COLLATE NOCASE AND CRMUser.FacilityID = ? COLLATE NOCASE`;

/** Reads the first row of a query. A failure is logged, and counts as no row. */
async function firstRow<Row>(failureText: string, sql: string, values: unknown[]): Promise<Row | undefined> {
  try {
    // The await must stay inside the try, or a rejected query would escape the catch.
    return (await BaseDataDbService.query<Row>(sql, values))[0];
  } catch (error) {
    LoggerUtils.error(`${failureText} ${messageOf(error)}`);
    return undefined;
  }
}

/** Lists the vans of the colleagues in the user's facility, in the order of `technicians`. */
export async function getOtherTechWarehouseList(
  technicians: readonly { readonly CRMUserID: string }[] | null,
): Promise<readonly OtherTechWarehouse[]> {
  // A filled list in the store wins, whichever technicians are passed; an empty one is read anew.
  if (MaterialStore.otherTechWhsList.length) return MaterialStore.otherTechWhsList;
  const user = UserLocalStorage.crmUser.get();
  const vans = (technicians ?? [])
    .filter(({ CRMUserID }) => !StringUtils.equalsIgnoreCase(CRMUserID, user?.PrimaryKey))
    .map(({ CRMUserID }) =>
      firstRow<OtherTechWarehouse>(
        '[MaterialAPI - getOtherTechWarehouseList] Error on fetching list of other technicians warehouse:',
        VAN_OF_TECHNICIAN,
        [CRMUserID, user?.FacilityID ?? ''],
      ),
    );
  // A technician whose query failed or found nothing drops out here, and the others stay.
  return (await Promise.all(vans)).filter((van) => van !== undefined);
}

/** Gives the id of a facility's warehouse, or '' when it has none. */
export async function getMainWarehouse(facilityId: string): Promise<string> {
  const facility = await firstRow<{ WarehouseID: string | null }>(
    '[MaterialAPI - getMainWarehouse] Error on fetching Main Warehouse ID:',
    'SELECT WarehouseID FROM Facility WHERE PrimaryKey = ? COLLATE NOCASE',
    [facilityId],
  );
  // An unknown facility, a null column and a failed read all end as ''.
  return facility?.WarehouseID ?? '';
}

export const getWarehouseIdentifierList = (): Promise<EntityRecord[]> =>
  BaseDataDbService.query('SELECT PrimaryKey, WarehouseIdentifier, Name FROM Warehouse');
