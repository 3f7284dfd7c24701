// The product structure of a service: the operations that its orders consist of, and the costs that they foresee.
import type { EntityRecord } from '../../common/records/uploads';
import { UuidGenerator } from '../../common/utils/UuidGenerator';
import { BaseDataDbService } from '../../services/basedata/BaseDataDbService';
import { PRODUCT_DESCRIPTION, userLanguage } from '../../stores/basedata/listQueries';
import type { Operation } from './recordsToSend';

/**
 * Numbers may arrive as text, which is why the statements add 0 before they compare or sort, and
 * why predefinedLineRecord compares operation numbers as strings.
 */
type Cell = string | number | null;

interface OperationRow {
  readonly OperationNumber: Cell;
  readonly Description: Cell;
}
/**
 * The field names are the column aliases of COSTS. Rename them in both places, since the type is
 * not checked against the statement.
 */
export interface MaterialRow {
  readonly ProductStructureOperation_OperationNumber: Cell;
  readonly ProductStructureMaterial_SequenceNumber: Cell;
  readonly ProductStructureMaterial_Quantity: Cell;
  readonly ServiceMaterial_PrimaryKey: Cell;
  readonly ServiceMaterial_ProductNo: Cell;
  readonly ServiceMaterial_BasicUnitCode: Cell;
  readonly ProductDescription_ProductName: Cell;
}

/**
 * Shared by both statements. These are inner joins, so a facility's entry whose operation is
 * missing yields no row.
 */
const OF_SERVICE = `
  FROM ServiceFacility
  JOIN ServiceMaterialOperation ON ServiceMaterialOperation.ServiceFacilityID = ServiceFacility.PrimaryKey
  JOIN ProductStructureOperation
    ON ProductStructureOperation.PrimaryKey = ServiceMaterialOperation.ProductStructureOperationID`;
/**
 * The parameters are numbered because ?2 is used twice but bound once. With an empty facility the
 * first half of the OR is true, and the service's structures at any facility count.
 */
const AT_FACILITY = `
  ServiceFacility.ServiceID = ?1 COLLATE NOCASE AND (?2 = '' OR ServiceFacility.FacilityID = ?2 COLLATE NOCASE)`;

/**
 * Takes the entries that name no material, with null and an empty string treated alike. Adding 0
 * makes SeqNo a number, so '9' sorts before '10'; a SeqNo of zero or null drops the row. The
 * grouping gives an operation found at several facilities once.
 */
const OPERATIONS = `
  SELECT ProductStructureOperation.OperationNumber AS OperationNumber, ProductStructureOperation.Description AS Description
    ${OF_SERVICE}
    WHERE ${AT_FACILITY} AND coalesce(ServiceMaterialOperation.ProductStructureMaterialID, '') = ''
      AND ProductStructureOperation.SeqNo + 0 <> 0
    GROUP BY ProductStructureOperation.OperationNumber ORDER BY ProductStructureOperation.SeqNo + 0`;

/**
 * The description's placeholder becomes ?3 because its join stands before the WHERE clause: SQLite
 * would number a bare ? there as 1 and bind the service's key to it. Grouping by the material's
 * key keeps a cost from appearing twice when several facilities list it.
 */
const COSTS = `
  SELECT ProductStructureOperation.OperationNumber AS ProductStructureOperation_OperationNumber,
      ProductStructureMaterial.SequenceNumber AS ProductStructureMaterial_SequenceNumber,
      ProductStructureMaterial.Quantity AS ProductStructureMaterial_Quantity,
      Product.PrimaryKey AS ServiceMaterial_PrimaryKey, Product.ProductNo AS ServiceMaterial_ProductNo,
      Product.BasicUnitCODE AS ServiceMaterial_BasicUnitCode,
      ProductDescription.ProductName AS ProductDescription_ProductName
    ${OF_SERVICE}
    JOIN ProductStructureMaterial
      ON ProductStructureMaterial.PrimaryKey = ServiceMaterialOperation.ProductStructureMaterialID
    JOIN Product ON Product.PrimaryKey = ProductStructureMaterial.ProductID
    ${PRODUCT_DESCRIPTION.replace('?', '?3')}
    WHERE ${AT_FACILITY} AND (Product.NonMaterialType + 0 <> 0 OR Product.InventoryAccounting + 0 = 0)
    GROUP BY ProductStructureMaterial.PrimaryKey ORDER BY ProductStructureMaterial.SequenceNumber + 0`;

/** A server that has no product structures delivers no tables for them. */
async function read<Row>(
  statement: string,
  serviceId: unknown,
  facilityId: unknown,
  ...others: readonly unknown[]
): Promise<readonly Row[]> {
  if (!serviceId || !(await BaseDataDbService.isTableExist('ServiceMaterialOperation'))) return [];
  // The array's order fixes the numbers: service ?1, facility ?2, then the language as ?3 for
  // COSTS. A missing facility must become an empty string, since null would satisfy neither half
  // of the facility condition.
  return BaseDataDbService.query<Row>(statement, [serviceId, facilityId ?? '', ...others]);
}

/** Gives one assignment for each operation of the service's structure, the form's own first; none without a structure. */
export async function structureOperations(
  { assignment, element }: Operation,
  head: EntityRecord,
): Promise<Operation[]> {
  const rows = await read<OperationRow>(OPERATIONS, assignment.ServiceID, head.FacilityID);
  return rows.map(({ OperationNumber: ServiceAssignmentNumber, Description }, index) => {
    // The form's assignment keeps its key and its element, so what already refers to it stays
    // valid. It takes the first operation's number, but a description typed in the form wins over
    // the structure's.
    if (index === 0) {
      const own = { ServiceAssignmentNumber, Description: assignment.Description || Description };
      return { assignment: { ...assignment, ...own }, element };
    }
    // The key is made once and used twice, as the assignment's key and in its element, which ties
    // the two together. Operations 10, 20 and 30 give the form's assignment as 10 and two copies
    // with new keys, each described by its own operation.
    const PrimaryKey = UuidGenerator.generateUUID();
    return {
      assignment: { ...assignment, PrimaryKey, ServiceAssignmentNumber, Description },
      element: { ...element, PrimaryKey: UuidGenerator.generateUUID(), ServiceAssignmentID: PrimaryKey },
    };
  });
}

/** Reads the items of the service's structure that are costs: they come out of no warehouse. */
export const structureCosts = (
  { assignment }: Operation,
  head: EntityRecord,
): Promise<readonly MaterialRow[]> => read(COSTS, assignment.ServiceID, head.FacilityID, userLanguage());
