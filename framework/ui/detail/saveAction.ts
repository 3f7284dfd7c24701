import {
  type EntitySyncStatus,
  isRunningReport,
  RowLinks,
  ServiceAssignmentReportedTimeStatus,
  ServiceLineMiscCostStatuses,
  TableIDs,
} from '../../common/constants';
import { isDraftStatus } from '../../common/constants/syncStatuses';
import { columnValue } from '../../common/entities/entityMaps';
import { IsFeatureEnabled } from '../../common/facts/features';
import type { EntityMap } from '../../common/records/uploads';
import { StringUtils } from '../../common/utils/StringUtils';
import type { DetailRecord, SaveOptions } from './detailProps';
import { keyOrNull } from './form/readRecord';

/** What the rules of Save are told of the screen. */
export interface SaveScreen extends DetailRecord, SaveOptions {
  /** The screen keeps changes on the device; true unless given. */
  readonly hasSaveAsCache?: boolean;
  /** The screen sends changes at once; true unless given. */
  readonly hasSumitButton?: boolean;
  readonly isDetailsTabSelected?: boolean;
}

/** The record and the device, as the check box "Save as draft" looks at them. */
export interface DraftFacts {
  readonly isOnline: boolean;
  readonly isAutoReporting: boolean;
  readonly loaded: EntityMap;
  /** The record with its pending changes. */
  readonly current: EntityMap;
  readonly loadedCacheStatus: EntitySyncStatus | null;
}

/** A column that says whether its record is a draft, and its two values. */
interface DraftColumn {
  readonly name: string;
  readonly Draft: number;
  readonly Preliminary: number;
}

const TIME_STATUS = { name: 'ServiceAssignmentReportedTime.Status', ...ServiceAssignmentReportedTimeStatus };
export const COST_STATUS = { name: 'ServiceMiscCostLine.MiscCostStatus', ...ServiceLineMiscCostStatuses };

/** Time reports and costs are always kept on the device first; being a draft is a status of theirs. */
export function draftColumnOf({ mainTableId }: SaveScreen): DraftColumn | undefined {
  const tableId = mainTableId?.toUpperCase();
  if (tableId === TableIDs.ServiceAssignmentReportedTime) return TIME_STATUS;
  const isCost = tableId === TableIDs.ServiceMiscCostLine && IsFeatureEnabled('UseTkw402MiForMiscCost');
  return isCost ? COST_STATUS : undefined;
}

const isDraftIn = (record: EntityMap, { name, Draft }: DraftColumn): boolean =>
  String(columnValue(record, name)) === String(Draft);

/** What keeps the technician from using the box. */
export type FixedBy = 'no network' | 'running time' | 'time log';

function timeReportFixedBy(screen: SaveScreen, facts: DraftFacts): FixedBy | undefined {
  const report = facts.loaded.ServiceAssignmentReportedTime;
  if (facts.isAutoReporting && report)
    return isRunningReport(report) && report.AutoReporting ? 'running time' : undefined;
  if (!screen.isTimeLogSummaryScreen || !IsFeatureEnabled('EditEditableTimeSummaryScreen'))
    return facts.isOnline ? undefined : 'no network';
  const isOwnDraft =
    isDraftIn(facts.loaded, TIME_STATUS) && (!facts.isOnline || isDraftStatus(facts.loadedCacheStatus));
  return isOwnDraft ? undefined : 'time log';
}

/** `isDraft`: the record is a draft, whatever a box shows that nobody can change. */
export interface DraftBox {
  readonly fixedBy: FixedBy | undefined;
  readonly isDraft: boolean;
  readonly isTicked: boolean;
}

/** How the check box "Save as draft" stands. `choice` is the technician's, which counts while nothing fixes the box. */
export function draftBox(screen: SaveScreen, facts: DraftFacts, choice?: boolean): DraftBox {
  const column = draftColumnOf(screen);
  const offline = facts.isOnline ? undefined : 'no network';
  const fixedBy = column === TIME_STATUS ? timeReportFixedBy(screen, facts) : offline;
  const isDraft = column ? isDraftIn(facts.current, column) : isDraftStatus(screen.cacheStatus);
  return { fixedBy, isDraft, isTicked: column ? isDraft : fixedBy !== undefined || (choice ?? isDraft) };
}

export type SaveAction = 'saveAsCache' | 'saveAndSubmit' | 'executeTransactionAction';

/** What Save does: keeps the change on the device, sends it, or runs its transaction again. */
export function saveAction(screen: SaveScreen, isDraft: boolean): SaveAction {
  const { hasSaveAsCache = true, hasSumitButton = true } = screen;
  if (screen.isDetailsTabSelected && IsFeatureEnabled('UpdateCustomerOrderNumberForDispatchedWO'))
    return 'saveAndSubmit';
  if (screen.isFromTransaction && keyOrNull(screen.orrexRequestTableId)) return 'executeTransactionAction';
  if (hasSumitButton && !hasSaveAsCache) {
    const isKept =
      screen.mainTableId === TableIDs.ServiceAssignment &&
      (StringUtils.isNullOrEmptyOrNULLString(screen.rowLink) ||
        screen.rowLink === RowLinks.multipleInspectionTaskReportUpdate);
    return isKept ? 'saveAsCache' : 'saveAndSubmit';
  }
  return screen.isSaveAsCacheShown && !isDraft && !draftColumnOf(screen) ? 'saveAndSubmit' : 'saveAsCache';
}

export type Confirmation = 'ACTION_CONFIRM_DIALOG' | 'ACTION_CONFIRM_UPLOAD_DIALOG';

/** What is asked before a change that never left the device is saved from the transaction manager. */
export function confirmationOf(
  screen: SaveScreen,
  isEntitiesChanged: () => boolean,
): Confirmation | undefined {
  const isUnsent = screen.isFromTransaction && !keyOrNull(screen.orrexRequestTableId);
  if (!isUnsent || !IsFeatureEnabled('AllowTechEditCacheInTransactionManager')) return undefined;
  if (screen.rowLink === RowLinks.multipleServiceErrorReportUpdate) return 'ACTION_CONFIRM_UPLOAD_DIALOG';
  return isEntitiesChanged() ? undefined : 'ACTION_CONFIRM_DIALOG';
}
