import { isCreationMode } from 'tavrin-common/actions/ServiceAssignmentEntityActionCreator';
import { RowLinks } from 'tavrin-common/common/constants';
import { validateMiscCost, validateServiceMiscCostLine } from './costs';
import { validateFromWarehouseInput } from './fromWarehouse';
import { type MaterialWarning, warningCheckServiceLine } from './materialWarnings';
import { validateMeter } from './meterValue';
import { validateCreateWorkOrder } from './newWorkOrder';
import type { Finding, RecordCheck, Rule } from './RecordCheck';
import { validateReceipt } from './receipt';
import { validateReportingDate, validateServiceReport, validateTransactionReportDate } from './reportDates';
import { validateTimeReport } from './time/lineTime';
import { validateServiceAssignmentReportedTime } from './time/reportedTime';

type AnyRule = (check: RecordCheck) => Finding | undefined | Promise<Finding | undefined>;

const validateMaterial: Rule = ({ current }) => {
  const text = validateFromWarehouseInput(current);
  return text ? { kind: 'error', text } : undefined;
};

/** The rule of each kind of service line, by its row link. */
const LINE_RULES: Readonly<Record<string, Rule>> = {
  [RowLinks.material]: validateMaterial,
  [RowLinks.expense]: validateMiscCost,
  [RowLinks.labor]: validateTimeReport,
  [RowLinks.travel]: validateTimeReport,
};

/** The rule of each main table. A record of any other table may always be saved. */
const RULES: Readonly<Record<string, AnyRule>> = {
  EquipmentMeter: validateMeter,
  AsBuiltStructureMeters: validateMeter,
  ServiceLine: (check) => LINE_RULES[check.rowLink ?? '']?.(check),
  ServiceAssignment(check) {
    if (isCreationMode(check.rowLink)) return validateCreateWorkOrder(check);
    return check.hasNotebookField ? validateServiceReport(check) : undefined;
  },
  ServiceAssignmentElementValue: validateReportingDate,
  ServiceAssignmentReportedTime: validateServiceAssignmentReportedTime,
  AsBuiltRemoveInstall: validateTransactionReportDate,
  PurchaseOrderLine: validateReceipt,
  DistributionOrderLine: validateReceipt,
  ServiceMiscCostLine: (check) =>
    check.settings.keepsCostsApart ? validateServiceMiscCostLine(check) : undefined,
};

/** The two questions before every save of a form, in the order in which they are asked. */
export const ValidationUtils = {
  /** Gives what the technician should know first. Only material lines have warnings. */
  warningCheckVoklEntities: (check: RecordCheck): MaterialWarning | undefined =>
    check.table === 'ServiceLine' && check.rowLink === RowLinks.material
      ? warningCheckServiceLine(check)
      : undefined,

  /** Gives the first thing that stands against the save. Never rejects. */
  validateVoklEntities: async (check: RecordCheck): Promise<Finding | undefined> =>
    RULES[check.table]?.(check),
};
