// What a record's screen is made of: its title, its record, and the kind of its body.
import { isCreationMode } from 'tavrin-common/actions/ServiceAssignmentEntityActionCreator';
import { RowLinks, ServiceLineMiscCostStatuses, TableIDs } from 'tavrin-common/common/constants';
import { ScreenUtils } from 'tavrin-common/common/device/ScreenUtils';
import { IsFeatureEnabled } from 'tavrin-common/common/facts/features';
import { StringUtils } from 'tavrin-common/common/utils/StringUtils';
import { DetailStore } from 'tavrin-common/stores/DetailStore';
import { text } from 'tavrin-common/ui/kit/text';
import type { DetailRoute } from '../base/navigation/detailRoute';
import { LeftPanelStore } from './assignment/LeftPanelStore';
import { isBatch } from './batchTab';
import type { OpenRecord } from './OpenRecord';

export const isAssignment = ({ mainTableId }: DetailRoute): boolean =>
  mainTableId === TableIDs.ServiceAssignment;
/** Whether the screen creates an assignment or reports on several. It has no panel then. */
export const isCreationScreen = (route: DetailRoute): boolean =>
  isAssignment(route) && (isCreationMode(route.rowLink) || isBatch(route));

/** The record in the form: the route's, or for an assignment the one of the chosen card. */
export interface ShownRecord {
  readonly mainTableId: string;
  readonly primaryKey: string | null;
  readonly elementId: string | null;
}

export function shownRecordOf(route: DetailRoute): ShownRecord {
  const own = { mainTableId: route.mainTableId, primaryKey: route.primaryKey ?? null, elementId: null };
  if (!isAssignment(route) || !route.primaryKey) return own;
  const card = LeftPanelStore.getLeftPanelSelectedIdAndTableId();
  return { ...own, ...card, elementId: LeftPanelStore.getServiceAssignmentElementId() };
}

/** The text of the menu entry that opens a creation form, by its row link. */
const CREATION_TITLES: Readonly<Partial<Record<string, string>>> = {
  [RowLinks.createWorkOrder]: 'Button_AddNewWorkOrder',
  [RowLinks.createWorkRequest]: 'Button_AddNewWorkRequest',
  [RowLinks.createAssignment]: 'Button_CreateNewAssignment',
  [RowLinks.createAssignmentFromDetail]: 'Button_CreateNewAssignment',
};

export function titleOf(
  route: DetailRoute,
  shown: ShownRecord,
  names: Readonly<Record<string, string>>,
): string {
  const name = names[shown.mainTableId] ?? '';
  if (isCreationScreen(route)) {
    const key = CREATION_TITLES[route.rowLink ?? ''];
    // A form has a title of its own only where its triggers leave a single tab.
    return DetailStore.getDetailScreenHeaderText() || (key ? text(key, name) : name);
  }
  const isAdded =
    route.mainTableId === TableIDs.Opportunity && DetailStore.isEditMode() && !DetailStore.getCacheStatus();
  return isAdded ? text('Label_AddEntity', undefined, name) : name;
}

/** 'none': an assignment whose row has not come yet, or a card without a record. */
export type Body = 'assignment' | 'removeInstall' | 'material' | 'record' | 'transaction' | 'none';

export function bodyOf(route: DetailRoute, { mainTableId, primaryKey, elementId }: ShownRecord): Body {
  if (route.primaryKey) {
    if (!primaryKey) return 'none';
    if (mainTableId !== TableIDs.ServiceAssignment) return 'record';
    if (elementId) return 'assignment';
    return route.isFromTransaction ? 'transaction' : 'none';
  }
  if (mainTableId === TableIDs.AsBuiltRemoveInstall) return 'removeInstall';
  const isMaterial =
    mainTableId === TableIDs.ServiceLine && StringUtils.equalsIgnoreCase(route.rowLink, RowLinks.material);
  return isMaterial && ScreenUtils.isTablet() && IsFeatureEnabled('EnhancedItemSearch')
    ? 'material'
    : 'record';
}

/** Whether the form reads its record from the base data and not from the server. */
export function isFromBaseData(route: DetailRoute, { mainTableId }: ShownRecord, isUsable: boolean): boolean {
  if (mainTableId === TableIDs.Account) return !isUsable;
  return mainTableId === TableIDs.Equipment || (route.filterGroupId?.length ?? 0) <= 5;
}

/** Whether the form's bar has the check box "Save as draft". */
export function offersDraft({ route, loaded, waitingStatusChange }: OpenRecord): boolean {
  if (waitingStatusChange) return false;
  if (route.mainTableId === TableIDs.ServiceAssignmentReportedTime) {
    const isUnsent = IsFeatureEnabled('AllowTechEditCacheInTransactionManager') && !route.orrexRequestTableId;
    return !loaded.ServiceAssignmentReportedTime?.TimeReportMode && (!route.isFromTransaction || isUnsent);
  }
  const cost = route.mainTableId === TableIDs.ServiceMiscCostLine && loaded.ServiceMiscCostLine;
  if (cost && IsFeatureEnabled('UseTkw402MiForMiscCost'))
    return !cost.ProductID || String(cost.MiscCostStatus) === String(ServiceLineMiscCostStatuses.Draft);
  return route.mainTableId === TableIDs.Opportunity;
}
