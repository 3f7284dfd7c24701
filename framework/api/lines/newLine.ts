/*
 * Builds the records of a new service line in memory, without saving them. createEntity takes a
 * template, applies the general defaults, clears the amounts, ties the line to the open assignment
 * and then lets the kind found by row link fill in the rest. Kinds run last, so their values win
 * over the common ones. The user and the assignment are read from local storage at each call, and
 * line numbers are drawn from there for materials and expenses.
 */
import { RowLinks, ServiceLineMiscCostStatuses, ServiceLineTypes, TableIDs } from '../../common/constants';
import { EntityDefaultValues } from '../../common/entities/EntityDefaultValues';
import { IsFeatureEnabled } from '../../common/facts/features';
import type { EntityListItem } from '../../common/records/uploads';
import { type AssignmentSummary, LeftPanelLocalStorage } from '../../common/storage/LeftPanelLocalStorage';
import { ServiceLineInternalNumberLocalStorage } from '../../common/storage/ServiceLineInternalNumberLocalStorage';
import { UserLocalStorage } from '../../common/storage/UserLocalStorage';
import { MultipleEntityService } from '../../services/MultipleEntityService';
import { withValues } from '../entityLists';
import { type Reporter, ServiceLineDefaultValues } from '../ServiceLineDefaultValues';
import { ServiceLineUtils } from '../ServiceLineUtils';

type List = readonly EntityListItem[];
interface Kind {
  readonly LineType: ServiceLineTypes;
  /**
   * Gets the list after the common values are set and returns a new one. It may be asynchronous,
   * as for expenses, which wait for their currencies.
   */
  readonly fill: (
    list: List,
    assignment: AssignmentSummary,
    productId: string | null,
  ) => List | Promise<List>;
}

/** The template's zeros in these columns would pass for something that the technician has entered. */
const NOT_ENTERED = Object.fromEntries(
  [
    ...['Qty', 'QtyInBasicUnit', 'UsedQty'],
    ...['SalesPrice', 'SalesPriceQty', 'NetSalesPrice', 'CostPrice', 'CostPriceQty', 'ComponentPrice'],
    ...['Discount1', 'Discount2', 'Discount3', 'Discount4', 'Discount5', 'Discount6'],
  ].map((column) => [column, null]),
);

/**
 * The function is taken off its object and called bare, so it must not depend on `this`.
 */
const { generateNewInternalNumberForServiceLineStorage: nextLineNumber } =
  ServiceLineInternalNumberLocalStorage;

async function currency(
  id: unknown,
  read: typeof ServiceLineUtils.getAgreementCurrencyCODE,
): Promise<string | null> {
  // Without an id nothing is read. A failed read counts as no rows, so one missing currency does
  // not reject the pair read together.
  const [row] = id ? await read(String(id)).catch(() => []) : [];
  return row?.CurrencyCODE ?? null;
}

/**
 * Gives the agreement's currency and that of the service's division; null for one that cannot be found, or not be read: costs
 * are reported before all base data is there, too.
 */
export const fetchAgreementCurrencyCODEAndDivisionCurrencyCODE = (
  agreementHeaderId: unknown,
  serviceId: unknown,
): Promise<[ofAgreement: string | null, ofDivision: string | null]> =>
  Promise.all([
    currency(agreementHeaderId, ServiceLineUtils.getAgreementCurrencyCODE),
    currency(serviceId, ServiceLineUtils.getDivisionCurrencyCODE),
  ]);

const fillMaterial: Kind['fill'] = (list) => {
  // Without a stored user each warehouse value becomes null, not undefined, so the columns still
  // exist in the records.
  const user = UserLocalStorage.crmUser.get();
  const WarehouseID = user?.RefWarehouseID ?? null;
  return [
    ...withValues(list, 'ServiceLine', () => ({
      InternalLineNumber: nextLineNumber(),
      WarehouseID: user?.WarehouseID ?? null,
      WarehouseLocationID: user?.WarehouseLocationID ?? null,
    })),
    { TableID: TableIDs.Product, Value: { InventoryAccounting: 1 } },
    // A form writes only into columns that its record has, and the picked item brings its stock.
    { TableID: TableIDs.ProductWarehouse, Value: { WarehouseID, StockQuantity: null } },
    { TableID: TableIDs.Warehouse, Value: { WarehouseID } },
  ];
};

const fillExpense: Kind['fill'] = async (list, assignment, productId) => {
  // The number is drawn before the feature is checked, so an expense line has one either way.
  const numbered = withValues(list, 'ServiceLine', () => ({ InternalLineNumber: nextLineNumber() }));
  if (!IsFeatureEnabled('MiscCostReporting')) return numbered;
  const [CurrencyCODE, LocalCurrencyCODE] = await fetchAgreementCurrencyCODEAndDivisionCurrencyCODE(
    assignment.ServiceOrderHead_AgreementHeaderID,
    assignment.Service_ServiceID,
  );
  // Values already on the line are kept unless they are falsy: a MiscCostStatus of 0 becomes
  // Preliminary. The two currencies are always written, even as null over a value from the
  // template.
  return withValues(numbered, 'ServiceLine', (line) => ({
    ProductID: line.ProductID || productId,
    TechnicianCRMUserID: line.TechnicianCRMUserID || UserLocalStorage.getCrmUserId(),
    MiscCostStatus: line.MiscCostStatus || ServiceLineMiscCostStatuses.Preliminary,
    CurrencyCODE,
    LocalCurrencyCODE,
  }));
};

/**
 * Called from within fill and not when KINDS is set up, so it names the user of the moment. With
 * no open assignment both of its ids are undefined.
 */
const reporterOf = (assignment: AssignmentSummary): Reporter => ({
  assignmentId: assignment.serviceAssignmentID,
  elementId: assignment.serviceAssignmentElementId,
  crmUserId: UserLocalStorage.getCrmUserId(),
});

/** The kinds of line, by the row link of their list. */
const KINDS: Readonly<Partial<Record<string, Kind>>> = {
  [RowLinks.material]: { LineType: ServiceLineTypes.Material_LineType_0, fill: fillMaterial },
  [RowLinks.expense]: { LineType: ServiceLineTypes.MiscCost, fill: fillExpense },
  [RowLinks.labor]: {
    LineType: ServiceLineTypes.Labor,
    fill: (list, assignment) => ServiceLineDefaultValues.setupDefaultLaborValue(list, reporterOf(assignment)),
  },
  [RowLinks.travel]: {
    LineType: ServiceLineTypes.Travel,
    fill: (list, assignment) =>
      ServiceLineDefaultValues.setupDefaultTravelValue(list, reporterOf(assignment)),
  },
};

/** Gives the records of a new, unsaved line of the open assignment. Rejects without a template. */
export async function createEntity(
  rowLink: string,
  entityName = 'ServiceLine',
  productId: string | null = null,
): Promise<List> {
  // A row link that is not in KINDS gives undefined; the template is then requested without a line
  // type, and the line gets the common values only.
  const kind = KINDS[rowLink];
  const template = await MultipleEntityService.create(entityName, kind && { LineType: kind.LineType });
  const own = EntityDefaultValues.updateServiceLineValues(
    EntityDefaultValues.updateMultipleEntityDefaultValues(template),
  );
  // With no assignment stored, the empty object lets the template's own ServiceAssignmentID stand.
  const assignment = LeftPanelLocalStorage.serviceAssignmentData.get() ?? {};
  // These values replace the template's, so a Qty of 0 becomes null. This has to precede fill, or
  // it would wipe amounts that a kind has set.
  const list = withValues(own, 'ServiceLine', (line) => ({
    ...NOT_ENTERED,
    LineStatus: 0,
    ServiceAssignmentID: assignment.serviceAssignmentID || line.ServiceAssignmentID,
  }));
  // Only the expense kind uses productId, and only where the line has no product yet.
  return kind ? kind.fill(list, assignment, productId) : list;
}
