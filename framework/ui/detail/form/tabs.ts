/*
 * Decides which tabs of a layout a record gets, and sums up what the active tab contains. Visible
 * groups are numbered first, then narrowed by new or existing record, and last by rules for
 * assignments, as-built work and order number corrections. For some orders the rule on costs needs
 * the category of the order's type, which has to be fetched: `orderTypeToLookUp` names the code,
 * and the caller passes the answer back in as `orderTypeCategory`.
 */
import {
  AsBuiltTransactionCodes,
  DialogGroupIDs,
  ReferenceOrderCategory,
  TableIDs,
  TransactionType,
} from '../../../common/constants';
import { IsFeatureEnabled } from '../../../common/facts/features';
import { getValueFromFilterRow } from '../../../common/lists/rowValues';
import type { DialogGroup } from '../../../common/records/dialogs';
import type { EntityRecord } from '../../../common/records/uploads';
import { ParseUtils } from '../../../common/utils/ParseUtils';
import { StringUtils } from '../../../common/utils/StringUtils';
import type { ActiveTabInfo, DetailProps } from '../detailProps';
import type { FieldDescriptor } from '../formTypes';
import { fieldsOf } from './fieldDescriptor';

/** A tab of the form. Its index counts the visible groups, also those that have no tab for this record. */
export interface TabInfo {
  readonly group: DialogGroup;
  readonly index: number;
  readonly text: string;
}

export interface TabFacts extends DetailProps {
  readonly isNewEntity: boolean;
  readonly orderHead?: EntityRecord;
  /** The category of the order's type; needed only where `orderTypeToLookUp` names one. */
  readonly orderTypeCategory?: unknown;
}

/** Orders of a type of this category take no costs. */
const CATEGORY_WITHOUT_COSTS = 20;

export const groupIdOf = (group: DialogGroup): string => group['@attributes'].id.toUpperCase();
export const isQuickEntry = (group: DialogGroup): boolean => group['@attributes'].quickentry === 'true';
/**
 * A missing attribute counts as 'false'. A value other than 'true' or 'false' makes a group
 * neither quick-entry nor usual.
 */
export const isUsualGroup = (group: DialogGroup): boolean =>
  (group['@attributes'].quickentry ?? 'false') === 'false';

/**
 * The table alone is not enough: without both the layout and the content of the left panel, the
 * assignment rules do not apply and all its tabs pass.
 */
const isAssignment = ({ mainTableId, leftPanelLayout, leftPanelContent }: TabFacts): boolean =>
  Boolean(leftPanelLayout && leftPanelContent) && mainTableId?.toUpperCase() === TableIDs.ServiceAssignment;
/**
 * Without an order head the answer is false. A head without a category counts as another order,
 * since Number(undefined) is NaN and differs from everything.
 */
const isOtherOrder = ({ orderHead }: TabFacts): boolean =>
  orderHead !== undefined && Number(orderHead.ReferenceOrderCategory) !== ReferenceOrderCategory.ServiceOrder;

/** The code of the order's type, where its category decides whether the assignment has costs. */
export function orderTypeToLookUp(facts: TabFacts): string | undefined {
  const code = facts.orderHead?.ServiceOrderTypeCODE;
  // With the feature on, `leftOutOfAssignment` drops the costs of such orders whatever their
  // category, so there is nothing to look up.
  const decides = isAssignment(facts) && isOtherOrder(facts) && !IsFeatureEnabled('HandlingNormalOrders');
  return decides && code ? String(code) : undefined;
}

function leftOutOfAssignment(facts: TabFacts): string[] {
  const row = facts.leftPanelContent?.FilterRow[0];
  const mainEquipment = getValueFromFilterRow(
    facts.leftPanelLayout,
    row,
    'ServiceAssignment.MainEquipmentID',
  );
  const isAsBuilt =
    !StringUtils.isNullOrEmptyOrNULLString(mainEquipment) && IsFeatureEnabled('AsBuiltRemoveAndInstall');
  // Until the category is known the costs tab stays: only a parsed 20 removes it, so '20' drops
  // the tab and '10' keeps it.
  const hasNoCosts =
    isOtherOrder(facts) &&
    (IsFeatureEnabled('HandlingNormalOrders') ||
      ParseUtils.parseInt(facts.orderTypeCategory) === CATEGORY_WITHOUT_COSTS);
  // One of the two meter-reading tabs is left out in either case, so an assignment does not show
  // both.
  return [
    isAsBuilt ? DialogGroupIDs.METER_READINGS : DialogGroupIDs.AS_BUILT_METER_READINGS,
    ...(hasNoCosts ? [DialogGroupIDs.MISC_COSTS] : []),
  ];
}

function fitsRecord(groupId: string, facts: TabFacts): boolean {
  if (isAssignment(facts)) return !leftOutOfAssignment(facts).includes(groupId);
  // Any code but Remove, a missing one included, is treated as an installation.
  if (facts.mainTableId?.toUpperCase() === TableIDs.AsBuiltRemoveInstall)
    return facts.asBuiltTransactionCode === AsBuiltTransactionCodes.Remove
      ? groupId !== DialogGroupIDs.AS_BUILT_INSTALL_COMPONENT
      : groupId !== DialogGroupIDs.AS_BUILT_REMOVE_COMPONENT;
  const correctsOrderNumber =
    facts.isFromTransaction &&
    String(facts.transactionType) === TransactionType.UpdateMCO.Value &&
    IsFeatureEnabled('UpdateCustomerOrderNumberForDispatchedWO');
  // Such a correction keeps the details tab alone; other records that get this far keep every tab.
  return !correctsOrderNumber || groupId === DialogGroupIDs.DETAILS;
}

/** The tabs that a record has of the visible groups. A new record has only the quick-entry tab, where there is one. */
export function displayedTabs(visible: readonly DialogGroup[], facts: TabFacts): TabInfo[] {
  // Indexes are given before any filtering and keep their gaps: of a quick-entry group and two
  // usual ones, an existing record shows the tabs 1 and 2.
  const tabs = visible.map((group, index) => ({ group, index, text: group['@attributes'].translatedname }));
  const quickEntry = tabs.find(({ group }) => isQuickEntry(group));
  const ofNewRecord = quickEntry ? [quickEntry] : tabs;
  const offered = facts.isNewEntity ? ofNewRecord : tabs.filter(({ group }) => isUsualGroup(group));
  // The record's rules come last and hold for the quick-entry tab too, so a new record can end up
  // with no tab.
  return offered.filter(({ group }) => fitsRecord(groupIdOf(group), facts));
}

/** Tells the fields of these columns, and those that show one of these lists. */
export function isAmong(wanted: readonly string[] = []): (field: FieldDescriptor) => boolean {
  const names = wanted.map((name) => name.toUpperCase());
  return ({ columnName, filterGroupId = '' }) =>
    [columnName, filterGroupId].some((name) => names.includes(name.toUpperCase()));
}

export function activeTabInfo(
  group: DialogGroup | undefined,
  wanted?: DetailProps['wantedFields'],
): ActiveTabInfo {
  // A tab without sections is not reported as read-only, though it has no field to write.
  if (!group?.section.length) return { isActiveTabFieldsAllReadOnly: false, hasNotebookField: false };
  // Holds only the columns that can be written, so a read-only notebook or order number does not
  // set its flag below.
  const names = fieldsOf([group]).flatMap(({ isReadonly, columnName }) => (isReadonly ? [] : columnName));
  // Only names with a dot, those of a table's column, count as writable here. A tab whose editable
  // fields all lack a table is reported as read-only.
  return {
    isActiveTabFieldsAllReadOnly: !names.some((name) => name.includes('.')),
    hasNotebookField: names.includes('ServiceRepairNotebook.TextData'),
    hasOrderNumberField: names.includes('ServiceOrderHead.CustomerOrderNumber'),
    isWanted: fieldsOf([group]).some(isAmong(wanted)),
  };
}
