/*
 * Turns a list row into what the left panel and the signature store show. A row comes in ready
 * made or is read by `readRow`, and both ways end in `show`, which lets `readAssignment` add the
 * device's status and signatures, stores the summary and then dispatches. Because these reads take
 * time, a shared counter and an `isStillThere` check decide afterwards whether the result may
 * still be used. `announce` receives `failed` for the error path.
 */
import { announce, type Outcome } from 'tavrin-common/actions/announce';
import { LocalCache } from 'tavrin-common/common/cache/LocalCache';
import { TableIDs } from 'tavrin-common/common/constants';
import { logged } from 'tavrin-common/common/device/logged';
import { askedIn } from 'tavrin-common/common/dispatch/visits';
import { mergeEntityToFilterLayoutAndContent } from 'tavrin-common/common/entities/mergeRows';
import { getCodeGroupIDs } from 'tavrin-common/common/lists/rowValues';
import type { LayoutAndContent } from 'tavrin-common/common/records/lists';
import type { ParamMap } from 'tavrin-common/common/records/uploads';
import { LeftPanelLocalStorage } from 'tavrin-common/common/storage/LeftPanelLocalStorage';
import { UserLocalStorage } from 'tavrin-common/common/storage/UserLocalStorage';
import { StringUtils } from 'tavrin-common/common/utils/StringUtils';
import { askedAtOf } from 'tavrin-common/core/read/answerOrigin';
import { BaseDataDbService } from 'tavrin-common/services/basedata/BaseDataDbService';
import { FilterListService } from 'tavrin-common/services/FilterListService';
import { startOfToday } from 'tavrin-common/services/filterlists/contentRequest';
import { AssignmentSelectionStore } from 'tavrin-common/stores/AssignmentSelectionStore';
import { Dispatcher } from '../../base/dispatch/Dispatcher';
import type { AssignmentSummary } from '../../base/state/assignmentSummary';
import { signaturesOf } from '../../documents/jobSignatures';
import type { FoundSignatures } from './ChildDetailStore';
import type { LeftPanelSelectMode, PanelCodes } from './LeftPanelStore';
import { summaryOf, withLatestStatus } from './summaryOf';

const NAME = 'LeftPanelActionCreator';

/** Reads what this device knows beyond an assignment's row. The row alone serves when the device cannot say. */
async function readAssignment({
  Layout,
  Content,
}: LayoutAndContent): Promise<{ summary: AssignmentSummary; signatures: FoundSignatures } | undefined> {
  // Only the first row counts. Without a row, or with a list of another main table, there is no
  // summary, yet `show` still hands the list to the panel.
  const row = Content?.FilterRow[0];
  if (!row || Layout.MainTableID.toUpperCase() !== TableIDs.ServiceAssignment) return undefined;
  const summary = summaryOf(Layout, row);
  const assignmentId = summary.serviceAssignmentID ?? '';
  const pair = { assignmentId, elementId: summary.serviceAssignmentElementId ?? '' };
  const listed = { customer: summary.customerGuvIdentifier, technician: summary.techGuvIdentifiter };
  // The reads run side by side and each catches its own failure, so one cannot spoil the other. A
  // failed status read leaves `latest` undefined and the row's status stands; a failed signature
  // read gives an empty list.
  const [[latest], signatures] = await Promise.all([
    logged(`${NAME} - LocalCache.getMaxChangeStatusDatePerId`, () =>
      LocalCache.getMaxChangeStatusDatePerId([pair], UserLocalStorage.getCrmUserId() ?? ''),
    ).catch(() => []),
    logged(`${NAME} - signaturesOf`, () => signaturesOf(assignmentId, listed)).catch(() => []),
  ]);
  return { summary: withLatestStatus(summary, latest?.Status), signatures: { assignmentId, signatures } };
}

/**
 * Shared by all calls of `show`, whatever list or record they are for.
 */
let rowsHanded = 0;

/** Stores the summary, then tells the stores. A row that a newer one has overtaken, or whose record was left, is dropped. */
async function show(
  filterGroupId: string,
  list: LayoutAndContent,
  codeGroups: PanelCodes | null,
  isStillThere: () => boolean,
): Promise<AssignmentSummary | undefined> {
  // Must be taken before the first await. If a call holds turn 1 and another makes the counter 2
  // while it waits, 1 no longer equals 2 and the first call ends without storing or dispatching.
  const turn = ++rowsHanded;
  const assignment = await readAssignment(list);
  if (turn !== rowsHanded || !isStillThere()) return undefined;
  if (assignment) {
    // Stored before either dispatch, so a listener that reads the summary during one finds the new
    // one.
    LeftPanelLocalStorage.serviceAssignmentData.set(assignment.summary);
    Dispatcher.dispatch('ASSIGNMENT_SIGNATURES_FOUND', assignment.signatures);
  }
  const filter = { filterGroupId, layout: list.Layout, content: list.Content, codeGroups };
  // `isStillThere` travels along because `LeftPanelStore` asks it once more before it takes the
  // filter.
  Dispatcher.dispatch('FETCH_CHILD_FILTER_LAYOUT_AND_CONTENT_WITH_ENTITYID_DONE', {
    ...filter,
    isStillThere,
  });
  return assignment?.summary;
}

/** Reads one row of a list, with the record's pending change in it. */
async function readRow(filterGroupId: string, params: ParamMap, entityId: string): Promise<LayoutAndContent> {
  // For the agenda's own list the caller's `params` are ignored and `P8` alone is sent.
  const isAgenda = StringUtils.equalsIgnoreCase(
    filterGroupId,
    AssignmentSelectionStore.getAssignmentFilterGroupId(),
  );
  // Neither read is caught here, so a failure of either rejects the whole and no row is shown.
  const [{ Layout, Content }, changes] = await Promise.all([
    FilterListService.getFilterLayoutAndContent(filterGroupId, isAgenda ? { P8: startOfToday() } : params),
    LocalCache.getChangesOf(entityId),
  ]);
  // The answer may hold many rows, while later steps look at the first only. Cutting it down to
  // the record's own row makes that first row the right one; if it is absent, `FilterRow` becomes
  // empty, and a null `Content` stays null.
  const own = Content?.FilterRow?.find(({ PrimaryKey }) =>
    StringUtils.equalsIgnoreCase(PrimaryKey, entityId),
  );
  const list = { Layout, Content: Content && { ...Content, FilterRow: own ? [own] : [] } };
  // `askedAtOf` gets the `Content` that the service returned, not the cut-down copy made above.
  return mergeEntityToFilterLayoutAndContent(list, changes, askedAtOf(Content));
}

async function readCodes({ Layout }: LayoutAndContent): Promise<PanelCodes | null> {
  const groupIds = getCodeGroupIDs(Layout);
  // A layout without code groups needs no database read. A failed read also gives null, so the row
  // is still shown, only without its codes.
  return groupIds.length ? BaseDataDbService.fetchCodeGroupsFromDb(groupIds).catch(() => null) : null;
}

const failed = (error: unknown): void =>
  Dispatcher.dispatch('FETCH_CHILD_FILTER_LAYOUT_AND_CONTENT_WITH_ENTITYID_FAILED', { error });

/** Feeds the left panel. The result of a row is the summary that was stored; none for a row that is no assignment. */
export const LeftPanelActionCreator = {
  setSelectedMode(selectedMode: LeftPanelSelectMode): void {
    // Storage comes first: `LeftPanelStore` ignores the payload and only emits, and its
    // `getSelectMode` then reads the card from storage.
    LeftPanelLocalStorage.selectMode.set(selectedMode);
    Dispatcher.dispatch('SET_LEFT_PANEL_SELECT_MODE', { selectedMode });
  },

  /** Shows a row that the caller holds already. */
  fetchChildFilterLayoutAndContentWithEntityIdDone: (
    filterGroupId: string,
    list: LayoutAndContent,
    codeGroups: PanelCodes | null,
  ): Promise<Outcome<AssignmentSummary | undefined>> =>
    announce(
      `${NAME} - fetchChildFilterLayoutAndContentWithEntityIdDone`,
      () => show(filterGroupId, list, codeGroups, askedIn('record')),
      undefined,
      failed,
    ),

  // This app uses nothing of what follows.

  /** Reads a record's row from its list, and shows it. */
  fetchChildFilterLayoutAndContentWithEntityId(filterGroupId: string, params: ParamMap, entityId: string) {
    // Asked before any await, so that it concerns the record open at the time of the call and not
    // one opened while the row was being read.
    const isStillThere = askedIn('record');
    const work = async () => {
      const list = await readRow(filterGroupId, params, entityId);
      // The codes are awaited before `show` begins, so its turn is counted from when row and codes
      // are ready, not from when they were requested.
      return show(filterGroupId, list, await readCodes(list), isStillThere);
    };
    return announce(`${NAME} - fetchChildFilterLayoutAndContentWithEntityId`, work, undefined, failed);
  },
  fetchChildFilterLayoutAndContentWithEntityIdFailed: failed,
};
