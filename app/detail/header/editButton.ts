/*
 * Decides whether the header offers Edit for the open tab. The rules look only at the record and
 * the feature switches, and answer true, false, or undefined where they have nothing to say.
 * lastAnswer runs them in the order of STEPS, and that order is part of the outcome: editableList
 * can show the button again after deletedOrPrinted has hidden it, while an approval, which comes
 * later, hides it once more.
 */
import {
  EquipmentStatus,
  ReferenceOrderCategory,
  RowLinks,
  ServiceLineStatus,
  ServiceReportStatus,
} from 'tavrin-common/common/constants';
import { IsFeatureEnabled } from 'tavrin-common/common/facts/features';
import { ParseUtils } from 'tavrin-common/common/utils/ParseUtils';
import { StringUtils } from 'tavrin-common/common/utils/StringUtils';
import { type OpenRecord, showsEditableList } from '../OpenRecord';
import { hideIf, isApproved, isReset, lastAnswer, type RuleStep, takesEntries } from './buttonRule';

const EDITABLE_TABLES: readonly string[] = [
  'ServiceLine',
  'ServiceMiscCostLine',
  'ServiceAssignment',
  'EquipmentMeter',
  'ServiceAssignmentElementValue',
];
/** Records of these row links open in edit mode, and so need no button. */
const EDITED_AT_ONCE: readonly unknown[] = [
  RowLinks.material,
  RowLinks.expense,
  RowLinks.labor,
  RowLinks.travel,
  RowLinks.assignmentMeterReading,
  RowLinks.asBuiltMeterReading,
  'Inspection Tasks',
];
const FROZEN_BY_RESET: readonly unknown[] = [RowLinks.material, RowLinks.expense];

const whole = ParseUtils.parseInt;
const isEmpty = StringUtils.isNullOrEmptyOrNULLString;

/**
 * Has a yes or no for whatever record is open, and so gives the answer that later steps change.
 * The equipment meter list counts even where takesEntries says no.
 */
const editableForm: RuleStep = (record) =>
  !record.isEditMode &&
  (takesEntries(record) || record.view.list === 'equipmentMeter') &&
  EDITABLE_TABLES.includes(record.table);

const deletedOrPrinted: RuleStep = ({ view, loaded }) =>
  hideIf(
    view.list !== 'inspection' &&
      (whole(loaded.ServiceLine?.LineStatus) === ServiceLineStatus.Deleted ||
        whole(loaded.ServiceAssignment?.ServiceReportStatus) === ServiceReportStatus.Printed),
  );

/**
 * Hides Edit on the tab with the customer's order number. Without a contract that is fixed once the order is dispatched,
 * and where there is none.
 */
const fixedOrderNumber: RuleStep = ({ view, loaded: { ServiceOrderHead: order = {} } }) => {
  if (!view.hasOrderNumberField || !IsFeatureEnabled('UpdateCustomerOrderNumberForDispatchedWO'))
    return undefined;
  // An agreement alone is not enough: with another order category the order counts as having no
  // contract.
  const hasContractOrder =
    !isEmpty(order.AgreementHeaderID) &&
    whole(order.ReferenceOrderCategory) === ReferenceOrderCategory.ServiceOrder;
  const isDispatched = !isEmpty(order.ReferenceOrderNumber);
  // Without a contract, a filled ReferenceOrderNumber hides Edit, and so does an empty
  // CustomerOrderNumber. With CustomerOrderNumber 'A1' and no reference number, the earlier answer
  // stands. A missing order head reads as an empty order, and hides it.
  return hideIf(!hasContractOrder && (isDispatched || isEmpty(order.CustomerOrderNumber)));
};

const editableList: RuleStep = (record) => {
  if (!showsEditableList(record)) return undefined;
  // A reset freezes only the lists of material and expenses; other editable lists can still be
  // edited after it.
  return (
    !record.isEditMode && !(isReset(record) && FROZEN_BY_RESET.includes(record.view.editableListRowLink))
  );
};

const meterOfPreliminaryEquipment: RuleStep = ({ view, route, loaded }) =>
  hideIf(
    IsFeatureEnabled('UseFullEquipmentView') &&
      [view.editableListRowLink, route.rowLink].includes(RowLinks.equipmentMeterReading) &&
      whole(loaded.Equipment?.Status) === EquipmentStatus.Preliminary,
  );

/** A later step overrides an earlier one. */
const STEPS: readonly RuleStep[] = [
  editableForm,
  deletedOrPrinted,
  fixedOrderNumber,
  editableList,
  (record) => hideIf(isApproved(record) && record.view.list !== 'equipmentMeter'),
  meterOfPreliminaryEquipment,
  ({ route }) => hideIf(EDITED_AT_ONCE.includes(route.rowLink)),
];

/** Whether an edit of the open tab can begin. */
export const showsEdit = (record: OpenRecord): boolean => lastAnswer(STEPS, record);
