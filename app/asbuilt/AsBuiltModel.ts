/*
 * Runs the dialog that shows the parts of a job's main equipment as a tree and leads from a picked
 * position to the form for its removal or installation. The model holds one state object that is
 * replaced at each change, and keeps the unfiltered rows beside it, so that a filter needs no new
 * fetch. Whatever it waits for after a pick is checked against the latest pick before it may act,
 * as the tree can be closed or the record left meanwhile. Ended sync requests load the tree again,
 * and work that has begun since the last look is announced once.
 */
import { announce } from 'tavrin-common/actions/announce';
import { DetailActionCreator } from 'tavrin-common/actions/DetailActionCreator';
import { LatestReads } from 'tavrin-common/actions/LatestReads';
import { AsBuiltRemoveInstallAPI } from 'tavrin-common/api/AsBuiltRemoveInstallAPI';
import { LocalCache } from 'tavrin-common/common/cache/LocalCache';
import { TableIDs } from 'tavrin-common/common/constants';
import { dispatch } from 'tavrin-common/common/dispatch/CommonDispatcher';
import type { EntityRecord } from 'tavrin-common/common/records/uploads';
import { storedJson } from 'tavrin-common/common/storage/LocalStore';
import { eventEmitter } from 'tavrin-common/core/eventEmitter';
import { askedAtOf } from 'tavrin-common/core/read/answerOrigin';
import type { QmSyncEventPayload } from 'tavrin-common/core/types';
import { AsBuiltService } from 'tavrin-common/services/AsBuiltService';
import type { AsBuiltSelection } from 'tavrin-common/stores/AsBuiltRemoveInstallStore';
import { DetailStore } from 'tavrin-common/stores/DetailStore';
import { listen, ScreenModel } from 'tavrin-common/ui/kit/follow';
import { ToastActionCreator } from 'tavrin-common/ui/kit/notices/ToastActionCreator';
import { text } from 'tavrin-common/ui/kit/text';
import { ask } from '../base/dialogs/ask';
import { askToDiscard } from '../base/dialogs/discard';
import { yesOrNo } from '../base/dialogs/yesOrNo';
import { goToDetail } from '../base/navigation/goToDetail';
import { readAssignmentSummary } from '../base/state/assignmentSummary';
import { AsBuiltStructureMetersAPI } from './meters/AsBuiltStructureMetersAPI';
import { MeterReadings } from './meters/MeterReadings';
import { withOwnWork } from './tree/ownWork';
import {
  type JobEquipment,
  type PositionAction,
  type StructureFilter,
  type StructurePart,
  structureTree,
  workUnderWay,
} from './tree/structureTree';

const TOAST_MS = 3000;
/** The main equipment whose parts were looked at last, and the work that was under way then: only what is new is told. */
let seen: { readonly of: string; readonly notices: readonly string[] } = { of: '', notices: [] };
/**
 * Goes on without a question if everything was read. Several failures share one dialog, a line for
 * each, and only an answer of exactly true counts as consent.
 */
const confirmWithout = async (...unread: readonly string[]): Promise<boolean> =>
  !unread.length ||
  (await ask({
    title: text('Label_Warning', 'Warning'),
    message: unread.join('\n'),
    ...yesOrNo(),
  })) === true;
const metersNotRead = (): string =>
  text(
    'MessageBox_MetersNotRead',
    'The meters could not be read. Do you want to go on without their readings?',
  );
const warehouseNotRead = (): string =>
  text(
    'MessageBox_WarehouseNotRead',
    'The warehouse and the registration number could not be read. Do you want to go on without them?',
  );

/** The filter outlives the visit to the form, and ends when the tree is closed. */
const storedFilter = storedJson<StructureFilter>('KEY_ASBUILT_TREE_CONFIG_STORAGE', {});

export interface AsBuiltState {
  readonly isOpen: boolean;
  readonly isLoading: boolean;
  /**
   * Concerns the last fetch only; an older tree may be on show at the same time.
   */
  readonly hasFailed: boolean;
  /** A picked position is being prepared, or its readings are being saved. */
  readonly isBusy: boolean;
  readonly filter: StructureFilter;
  /**
   * Missing until the first fetch has succeeded, and also if the rows give no tree.
   */
  readonly tree?: StructurePart;
  /**
   * Present only during the step between the tree and the form. While it is set, ended requests do
   * not reload the tree.
   */
  readonly readings?: MeterReadings;
  /** Why the readings were not saved. */
  readonly refusals: readonly string[];
}
/**
 * Assigned whole to drop the tree, the readings and the refusals together. It can be shared
 * between models because changes are made on copies.
 */
const CLOSED: AsBuiltState = {
  isOpen: false,
  isLoading: false,
  hasFailed: false,
  isBusy: false,
  filter: {},
  refusals: [],
};

/**
 *   closed ─► tree ─ a position is picked ─► meter readings, if any ─ saved or skipped ─► the form
 *              ▲ ▲                              │ cancelled                                 │ saved or cancelled
 *              │ └──────────────────────────────┘                                           │
 *              └────────────────────────────────────────────────────────────────────────────┘
 */
export class AsBuiltModel extends ScreenModel {
  state = CLOSED;
  /**
   * The rows as last loaded, with the device's own work merged in and no filter applied.
   */
  #rows: readonly EntityRecord[] = [];
  #isFetching = false;
  /** A pick counts until the next one, or until the tree is closed. */
  readonly #picks = new LatestReads('record');

  constructor(readonly job: JobEquipment) {
    super();
  }

  override start(): () => void {
    // On the way back from a form the dialog is still marked as open in the store, so the tree
    // returns with the filter it had.
    if (DetailStore.getIsAsBuiltStructureModalDialogOpen()) void this.open(storedFilter.get());
    const follow = (result: QmSyncEventPayload): void => this.#followRequest(result);
    // A failed request counts as well as a successful one, for both change the state of the work
    // on a position.
    return listen(eventEmitter, { QM_SYNC_WITH_SUCCESS: follow, QM_SYNC_STOPPED_SINCE_ERROR: follow });
  }

  async open(filter: StructureFilter = {}): Promise<void> {
    // Empties the rows together with the tree, so that a filter applied during loading cannot
    // bring the former rows back.
    this.#rows = [];
    this.#set({ isOpen: true, filter, tree: undefined });
    await this.refresh();
  }
  close(): void {
    // Without this, a pick whose reads are still running would open the form after the tree has
    // been closed.
    this.#picks.dropAll();
    DetailActionCreator.onAsBuiltRemoveInstallCancel(false);
    storedFilter.clear();
    this.state = CLOSED;
    this.changed();
  }

  /** Fetches the structure. After a failure the tree that was shown stays. */
  async refresh(): Promise<void> {
    this.#set({ isLoading: true, hasFailed: false });
    // A second call only sets the flags again and leaves the rest to the fetch under way, even if
    // the tree was closed and reopened in between. Its promise therefore resolves before the rows
    // are there.
    if (this.#isFetching) return;
    this.#isFetching = true;
    const outcome = await announce('AsBuiltModel - Error fetching AsBuildData:', async () => {
      // Read before the device's own work, because the lookup in the cache needs to know when
      // these rows were asked for.
      const rows = await AsBuiltService.getAsBuiltData(this.job.mainEquipmentID);
      return withOwnWork(
        rows,
        await LocalCache.getAllCachedEntitiesWithSubfilter('AsBuiltRemoveInstall', [], askedAtOf(rows)),
      );
    });
    this.#isFetching = false;
    // If the tree was closed meanwhile, the answer is dropped and not counted as a failure. After
    // a real failure the rows and the tree remain untouched.
    if (!outcome.ok || !this.state.isOpen) return this.#set({ isLoading: false, hasFailed: !outcome.ok });
    this.#rows = outcome.result;
    // Built without the filter, so that new work is announced even on positions that the filter
    // hides.
    const whole = structureTree(this.#rows, this.job, {});
    this.#tellWorkUnderWay(whole ? workUnderWay(whole) : []);
    this.#set({ isLoading: false, tree: structureTree(this.#rows, this.job, this.state.filter) });
  }
  /** Tells what has begun since the last look. What was under way before the first one stands in its row. */
  #tellWorkUnderWay(notices: readonly string[]): void {
    const { mainEquipmentID } = this.job;
    // For other equipment than last time the notices are compared with themselves, so nothing is
    // told. If x was seen on the same equipment and x and y come now, only y is told.
    const before = seen.of === mainEquipmentID ? seen.notices : notices;
    for (const notice of notices)
      if (!before.includes(notice)) ToastActionCreator.displayToast(notice, TOAST_MS);
    // Replaced and not added to, so work that ended and later begins again is told again.
    seen = { of: mainEquipmentID, notices };
  }
  applyFilter(filter: StructureFilter): void {
    // Stored for the return from the form; the tree itself is rebuilt from the rows at hand.
    storedFilter.set(filter);
    this.#set({ filter, tree: structureTree(this.#rows, this.job, filter) });
  }

  /** Begins a removal or installation. */
  async pick({ code, row }: PositionAction): Promise<void> {
    if (this.state.isBusy) return;
    this.#set({ isBusy: true });
    // Drops the claim of any earlier pick; isWanted answers false once a newer one begins or the
    // tree is closed.
    const isWanted = this.#picks.begin();
    const job = readAssignmentSummary();
    const selection: AsBuiltSelection = {
      transactionCode: code,
      asBuiltStructure: row,
      serviceAssignment: {
        OrderNumber: job?.workOrderNo,
        ServiceOrderHeadID: job?.orderHeadId,
        ServiceAssignmentNumber: job?.serviceAssignmentNumber,
        ServiceAssignmentID: job?.serviceAssignmentID,
      },
    };
    // Both reads run side by side, and announce turns a failure into an outcome, so one failing
    // read does not lose the result of the other.
    const [meters, defaults] = await Promise.all([
      announce('AsBuiltModel - meters', () =>
        AsBuiltStructureMetersAPI.fetchAsBuiltStructureMeters(this.job.mainEquipmentID),
      ),
      announce('AsBuiltModel - defaults', () =>
        AsBuiltRemoveInstallAPI.fetchDefaultValues(String(row.MainEquipmentID ?? '')),
      ),
    ]);
    // A failed read is kept apart from an empty answer: no meters means straight on to the form,
    // unread meters mean a question first.
    const unread = [...(meters.ok ? [] : [metersNotRead()]), ...(defaults.ok ? [] : [warehouseNotRead()])];
    // Checked before asking, so that no question appears over a screen the pick no longer belongs
    // to.
    const isReady = isWanted() && (await confirmWithout(...unread));
    // Checked once more, because the tree may have been closed while the question was open.
    if (!isWanted()) return;
    // The defaults win over fields of the same name. After a failed read, false is spread, which
    // adds nothing.
    const picked = { ...selection, ...(defaults.ok && defaults.result) };
    // A No leads back to the tree, meters lead to their readings, and the rest, unread meters
    // included, goes straight to the form.
    if (!isReady) this.#set({ isBusy: false });
    else if (meters.ok && meters.result.length)
      this.#set({ isBusy: false, readings: new MeterReadings(meters.result, picked) });
    else this.#goToForm(picked);
  }

  enterReading(meter: EntityRecord, reading: string): void {
    // The readings are changed in place and the state object stays the same, so the change has to
    // be announced by hand.
    this.state.readings?.enter(meter, reading);
    this.changed();
  }
  async saveReadings(): Promise<void> {
    const { readings, isBusy } = this.state;
    if (!readings || isBusy) return;
    this.#set({ isBusy: true });
    // Saving takes a claim of its own, so closing the tree meanwhile also keeps the form from
    // opening.
    const isWanted = this.#picks.begin();
    const refusals = await readings.save();
    if (!isWanted()) return;
    // Only an empty list leads on to the form. A list with reasons is shown, and no list at all
    // leaves the technician at the readings without a message.
    if (refusals?.length === 0) this.#goToForm(readings.picked);
    else this.#set({ isBusy: false, refusals: refusals ?? [] });
  }
  /** Goes back to the tree. */
  async cancelReadings(): Promise<void> {
    if (await this.#discardedReadings()) this.#set({ readings: undefined });
  }
  /** Goes on to the form without readings. */
  async skipReadings(): Promise<void> {
    const discarded = await this.#discardedReadings();
    if (discarded) this.#goToForm(discarded.picked);
  }
  async #discardedReadings(): Promise<MeterReadings | undefined> {
    const { readings, isBusy } = this.state;
    // Gives the readings if they may be dropped: at once when nothing was entered, otherwise after
    // consent. While busy, after a refusal or without readings it gives undefined, and the callers
    // then change nothing.
    return !isBusy && (!readings?.hasEntries || (await askToDiscard())) ? readings : undefined;
  }
  dismissRefusals(): void {
    this.#set({ refusals: [] });
  }

  /** The end of a form's request changes what the tree shows of its position. */
  #followRequest({ queueEvent: { url, postData } }: QmSyncEventPayload): void {
    const { isOpen, isBusy, readings } = this.state;
    // Skipped while closed, and also during a pick or the readings, when the tree is not what the
    // technician is working on.
    if (!isOpen || isBusy || readings || !url.includes('/AsBuiltRemoveInstall/')) return;
    // The empty string stands in for a missing body, as stringify would give undefined for it and
    // the search below needs a string.
    const body = JSON.stringify(postData ?? '');
    // The key is looked for anywhere in the body's text, so it does not matter which field carries
    // it. One match is enough for a reload of the whole tree.
    if (this.#rows.some((row) => body.includes(String(row.AsBuiltStructureID)))) void this.refresh();
  }
  /** The form reads the selection as it opens. */
  #goToForm(picked: AsBuiltSelection): void {
    // Has to come before the navigation, or the form would open without this selection.
    dispatch('SET_AS_BUILT_REMOVE_INSTALL', picked);
    // Closes without clearing the stored filter, unlike close, so that the tree can come back with
    // it after the form.
    this.state = CLOSED;
    this.changed();
    goToDetail({ mainTableId: TableIDs.AsBuiltRemoveInstall }, 'record');
  }
  #set(changes: Partial<AsBuiltState>): void {
    // A shallow merge into a new object: fields not named stay, and one given as undefined is
    // cleared, as open does with the tree.
    this.state = { ...this.state, ...changes };
    this.changed();
  }
}
