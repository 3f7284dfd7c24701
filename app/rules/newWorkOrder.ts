/*
 * Decides whether a new order may be saved, and gives the first finding or undefined. The dates
 * are compared first, since they need only the record in hand; the base data is queried only when
 * they raise nothing. That last step reads the equipment's site and the service's operations side
 * by side and compares them.
 */
import { LoggerUtils } from 'tavrin-common/common/device/LoggerUtils';
import { ParseUtils } from 'tavrin-common/common/utils/ParseUtils';
import { BaseDataDbService } from 'tavrin-common/services/basedata/BaseDataDbService';
import {
  extractEntity,
  type Finding,
  futureDate,
  type RecordCheck,
  type Rule,
  refuse,
  refuseOrder,
  timeOf,
  withFigures,
} from './RecordCheck';

const ASSIGNMENT = 'ServiceAssignment';
const SERVICE = `${ASSIGNMENT}.ServiceID`;

const SITE_OF_PRODUCT = `
  SELECT ModelSite.MultiOps AS MultiOps
    FROM Product JOIN ModelSite ON ModelSite.ModelSite = Product.ModelSite
    WHERE Product.PrimaryKey = ? COLLATE NOCASE`;
/**
 * Gives a row for each operation of the service that names no material, whether that column is
 * null or empty. The inner joins leave a service without such operations with no row, so its
 * ProductID stays unknown too.
 */
const OPERATIONS_OF_SERVICE = `
  SELECT ProductStructureOperation.SeqNo AS SeqNo, Service.ProductID AS ProductID
    FROM Service
    JOIN ServiceFacility ON ServiceFacility.ServiceID = Service.PrimaryKey
    JOIN ServiceMaterialOperation ON ServiceMaterialOperation.ServiceFacilityID = ServiceFacility.PrimaryKey
    JOIN ProductStructureOperation
      ON ProductStructureOperation.PrimaryKey = ServiceMaterialOperation.ProductStructureOperationID
    WHERE Service.PrimaryKey = ? COLLATE NOCASE
      AND coalesce(ServiceMaterialOperation.ProductStructureMaterialID, '') = ''`;

/** Base data that cannot be read keeps nobody from ordering work. */
async function rowsOf<Row>(statement: string, key: unknown): Promise<readonly Row[]> {
  try {
    // Both statements depend on this one table. Without it the list of operations is empty, and
    // then serviceMismatch refuses nothing.
    if (!(await BaseDataDbService.isTableExist('ModelSite'))) return [];
    // The await keeps a failing query inside the try; a bare return would let the rejection pass
    // the catch and reach the save.
    return await BaseDataDbService.query<Row>(statement, [String(key ?? '')]);
  } catch (error) {
    LoggerUtils.logZelkError('[ValidationUtils - validateCreateWorkOrder] Base data was not read:', error);
    return [];
  }
}

const datesOutOfOrder: Rule = ({ current, labelOf }) => {
  const assignment = extractEntity(current, ASSIGNMENT);
  // Equal times pass. The planned dates are looked at only when the requested ones raise nothing.
  if (timeOf(assignment.RequestedFinishDATE) < timeOf(assignment.RequestedStartDATE))
    return withFigures(
      refuseOrder(
        'MessageBox_Column1DateTimevsColumn2DateTime',
        `${ASSIGNMENT}.RequestedStartDATE`,
        `${ASSIGNMENT}.RequestedFinishDATE`,
      ),
      labelOf(ASSIGNMENT, 'RequestedStartDATE'),
      labelOf(ASSIGNMENT, 'RequestedFinishDATE'),
    );
  return timeOf(assignment.AssignmentPlannedFinishDATE) < timeOf(assignment.AssignmentPlannedStartDATE)
    ? refuseOrder(
        'MessageBox_FinishDateTimevsStartDateTime',
        `${ASSIGNMENT}.AssignmentPlannedStartDATE`,
        `${ASSIGNMENT}.AssignmentPlannedFinishDATE`,
      )
    : undefined;
};

/** Equipment that is serviced in several operations needs its own such service, and other equipment cannot have one. */
async function serviceMismatch({ current }: RecordCheck): Promise<Finding | undefined> {
  const { EquipmentProductID, ServiceID } = extractEntity(current, ASSIGNMENT);
  const [[site], operations] = await Promise.all([
    rowsOf<{ MultiOps: unknown }>(SITE_OF_PRODUCT, EquipmentProductID),
    rowsOf<{ SeqNo: unknown; ProductID: unknown }>(OPERATIONS_OF_SERVICE, ServiceID),
  ]);
  // One operation numbered other than 0 is enough: a single row with 10 counts as several, a
  // single row with 0 does not.
  const hasSeveral = operations.some(({ SeqNo }) => String(SeqNo) !== '0');
  if (ParseUtils.parseInt(site?.MultiOps) !== 1) {
    return hasSeveral
      ? refuse(
          'MessageBox_MultiOpsService',
          'Multiple operations service selected. Please select a different service',
          SERVICE,
        )
      : undefined;
  }
  const serviced = operations[0]?.ProductID;
  // A service without rows passes, as there is nothing to compare. For equipment P7, a service of
  // P7 with operations 0 and 10 passes; with operation 0 alone, or with another product, it is
  // refused.
  if (!serviced || (hasSeveral && String(serviced) === String(EquipmentProductID))) return undefined;
  return refuse(
    'MessageBox_MultiOpsProduct',
    'Multiple operations product selected. Please select correct service linked to the equipment',
    SERVICE,
  );
}

/** Checks a new work order, work request or assignment. */
export const validateCreateWorkOrder = async (check: RecordCheck): Promise<Finding | undefined> =>
  datesOutOfOrder(check) ??
  futureDate(check, 'ServiceOrderHead', 'ErrorReportDATE') ??
  serviceMismatch(check);
