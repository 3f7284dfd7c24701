import { StringUtils } from 'tavrin-common/common/utils/StringUtils';
import { extractEntity, futureDate, type Rule, refuseOrder, timeOf } from './RecordCheck';

const ASSIGNMENT = 'ServiceAssignment';
/** The equipment's dates in a service report, in the order in which they happen. */
const EQUIPMENT_DATES = ['EquipmentBreakdownDATE', 'EquipmentReadyDATE', 'EquipmentOperationalDATE'] as const;

const validateRepairNote: Rule = ({ current }) =>
  StringUtils.isEmpty(extractEntity(current, ASSIGNMENT).EquipmentReadyDATE)
    ? {
        kind: 'error',
        text: 'Service report is required to be submitted wherein the repair notes will be saved.',
        columns: [`${ASSIGNMENT}.EquipmentReadyDATE`],
      }
    : undefined;

const equipmentDatesOutOfOrder: Rule = ({ current }) => {
  const assignment = extractEntity(current, ASSIGNMENT);
  const ready = timeOf(assignment.EquipmentReadyDATE) || 0;
  if (ready > timeOf(assignment.EquipmentOperationalDATE))
    return refuseOrder(
      'MessageBox_EquipmentOperationalDateInvalid',
      `${ASSIGNMENT}.EquipmentReadyDATE`,
      `${ASSIGNMENT}.EquipmentOperationalDATE`,
    );
  return timeOf(assignment.EquipmentBreakdownDATE) > ready
    ? refuseOrder(
        'MessageBox_EquipmentReadyDateInvalid',
        `${ASSIGNMENT}.EquipmentBreakdownDATE`,
        `${ASSIGNMENT}.EquipmentReadyDATE`,
      )
    : undefined;
};

/** Checks a service report with its repair notes. */
export const validateServiceReport: Rule = (check) =>
  validateRepairNote(check) ??
  futureDate(check, ASSIGNMENT, ...EQUIPMENT_DATES) ??
  equipmentDatesOutOfOrder(check);

/** Checks the date of an inspection value. */
export const validateReportingDate: Rule = (check) =>
  futureDate(check, 'ServiceAssignmentElementValue', 'ReportingDATE');

/** Checks the date on which a part was removed or installed. */
export const validateTransactionReportDate: Rule = (check) =>
  futureDate(check, 'AsBuiltRemoveInstall', 'TransactionDATE');
