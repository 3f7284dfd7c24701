// The cost lines that a new order has from the start, because its service foresees them.

import { ServiceLineMiscCostStatuses, ServiceLineStatus, ServiceLineTypes } from '../../common/constants';
import { LoggerUtils } from '../../common/device/LoggerUtils';
import { IsFeatureEnabled } from '../../common/facts/features';
import { getString } from '../../common/facts/texts';
import type { EntityRecord, EntityUpload } from '../../common/records/uploads';
import { ServiceAssignmentLocalStorage } from '../../common/storage/ServiceAssignmentLocalStorage';
import { ServiceLineInternalNumberLocalStorage } from '../../common/storage/ServiceLineInternalNumberLocalStorage';
import { UserLocalStorage } from '../../common/storage/UserLocalStorage';
import { ParseUtils } from '../../common/utils/ParseUtils';
import { UuidGenerator } from '../../common/utils/UuidGenerator';
import { EntityService } from '../../services/EntityService';
import { fetchAgreementCurrencyCODEAndDivisionCurrencyCODE } from '../lines/newLine';
import { type MaterialRow, structureCosts } from './productStructure';
import { shownRecord } from './recordsToCache';
import type { Operation } from './recordsToSend';

/** What the predefined lines of one order have in common. */
interface Lines {
  readonly entityName: 'ServiceLine' | 'ServiceMiscCostLine';
  /**
   * Spread first into a line, so whatever predefinedLineRecord sets itself wins over it. The lines
   * share this one object, and the spread gives each line its own copy.
   */
  readonly template: EntityRecord;
  readonly address?: EntityRecord;
  /**
   * Read once for the whole order, using the service of its first assignment.
   */
  readonly currencies: readonly [agreement: string | null, local: string | null];
  readonly operations: readonly Operation[];
  /**
   * This and parentQueueId carry the names that shownRecord expects in its place argument, so
   * predefinedLineRecord can spread the whole object there.
   */
  readonly filterGroupId: string;
  readonly parentQueueId: string;
}

/**
 * Gives null for the named columns. Spread after the template, this overwrites a value that the
 * template may have brought along.
 */
const empty = (...columns: readonly string[]): EntityRecord =>
  Object.fromEntries(columns.map((column) => [column, null]));

/**
 * Spread last into a line, and only when the entity is ServiceLine. A ServiceMiscCostLine gets
 * ReferenceOrderLineNumber instead.
 */
const AS_SERVICE_LINE = {
  ...empty('Qty', 'QtyInBasicUnit', 'SalesPriceQty', 'NetSalesPrice', 'CostPriceQty'),
  ...empty('Discount1', 'Discount2', 'Discount3', 'Discount4', 'Discount5', 'Discount6'),
  LineType: ServiceLineTypes.MiscCost,
  LineStatus: ServiceLineStatus.Definite,
};

/** Makes the record of one line; none when the order has no assignment for the line's operation. */
function predefinedLineRecord(row: MaterialRow, lines: Lines): EntityUpload | undefined {
  const { entityName, template, address, currencies, operations } = lines;
  const number = row.ProductStructureOperation_OperationNumber;
  // A single assignment takes the rows of every operation, whatever their number. With several,
  // the numbers are compared as text, since a cell may hold 20 or '20'. On an order with
  // assignments 10 and 20, a row for 20 goes to the second and a row for 40 finds none.
  const operation =
    operations.length === 1
      ? operations[0]
      : operations.find(({ assignment }) => String(assignment.ServiceAssignmentNumber) === String(number));
  if (!operation) return undefined;
  // The order of the spreads matters: template first, then the blanked prices, then the line's own
  // values. The prices thus stay null until someone enters them, while quantity and product come
  // from the structure.
  const line = {
    ...template,
    ...empty('SalesPrice', 'CostPrice', 'PricePerUnit', 'ForeignCurrencyAmount'),
    PrimaryKey: UuidGenerator.generateUUID(),
    AgreementCurrencyCODE: currencies[0],
    LocalCurrencyCODE: currencies[1],
    ServiceAssignmentID: operation.assignment.PrimaryKey,
    ServiceLineNumber: row.ProductStructureMaterial_SequenceNumber,
    UsedQty: ParseUtils.parseWithDefault(row.ProductStructureMaterial_Quantity, 0),
    QtyBasicUnitCODE: row.ServiceMaterial_BasicUnitCode,
    ProductID: row.ServiceMaterial_PrimaryKey,
    ProductNo: row.ServiceMaterial_ProductNo,
    ProductName: row.ProductDescription_ProductName,
    Remark: getString('Label_ToBeUpdated', '(to be updated)'),
    UpdateGeneralLedger: 0,
    SubmitForApproval: 0,
    InternalLineNumber:
      ServiceLineInternalNumberLocalStorage.generateNewInternalNumberForServiceLineStorage(),
    TechnicianCRMUserID: operation.element.CRMUserID || UserLocalStorage.getCrmUserId(),
    MiscCostStatus: ServiceLineMiscCostStatuses.Preliminary,
    ...(entityName === 'ServiceLine' ? AS_SERVICE_LINE : { ReferenceOrderLineNumber: number }),
  };
  const entityMap = { [entityName]: line, ...(address && { ServiceLineAddress: address }) };
  // P0 files the line under its assignment, while parentQueueId still names the order. Two lines
  // of one order can therefore differ in P0 and share the parent.
  const place = { ...lines, P0: line.ServiceAssignmentID };
  // The order's creation does not carry it: it goes as a new line once something is entered in it.
  return { ...shownRecord(line.PrimaryKey, entityName, entityMap, place), serverHasIt: 'NO' };
}

/** Makes the records of a new order's lines. They only spare the technician some typing, so a failure gives none. */
export async function predefinedLineRecords(
  operations: readonly Operation[],
  head: EntityRecord,
): Promise<EntityUpload[]> {
  // One operation is enough to read the structure, because structureOperations copies the form's
  // ServiceID to the others. It is undefined for an empty list, which the check below turns into
  // no lines.
  const [first] = operations;
  const filterGroupId = ServiceAssignmentLocalStorage.miscCostFilterGroupId.get();
  // This flag decides two things: which feature must be on, and which entity the lines become.
  // When it is on, PredefinedMiscCostForTkw402 is asked and MiscCostReporting plays no part.
  const areApart = IsFeatureEnabled('UseTkw402MiForMiscCost');
  const areWanted = IsFeatureEnabled(areApart ? 'PredefinedMiscCostForTkw402' : 'MiscCostReporting');
  // Comes before the first database read, so an order that gets no lines costs no query. Without
  // the filter group no list could show them.
  if (!first || !filterGroupId || !areWanted) return [];
  try {
    const rows = await structureCosts(first, head);
    // Leaves before the template and the currencies are fetched, which nothing would use.
    if (!rows.length) return [];
    const entityName = areApart ? 'ServiceMiscCostLine' : 'ServiceLine';
    // Neither needs the other, so they are fetched together. If one fails, the catch below leaves
    // the order without lines rather than with lines half filled.
    const [template, currencies] = await Promise.all([
      EntityService.newRecord(entityName),
      fetchAgreementCurrencyCODEAndDivisionCurrencyCODE(head.AgreementHeaderID, first.assignment.ServiceID),
    ]);
    const parentQueueId = String(head.PrimaryKey);
    const lines: Lines = { entityName, template, currencies, operations, filterGroupId, parentQueueId };
    // A row without a matching assignment gives undefined, which becomes an empty array and
    // disappears in the flattening. Three rows of which one has no match give two records.
    return rows.flatMap((row) => predefinedLineRecord(row, lines) ?? []);
  } catch (error) {
    LoggerUtils.logZelkError('[predefinedLines] The order gets no predefined costs:', error);
    return [];
  }
}
