import { DetailActionCreator } from 'tavrin-common/actions/DetailActionCreator';
import { queryOfJob } from 'tavrin-common/api/transactions/serverRows';
import { ScreenUtils } from 'tavrin-common/common/device/ScreenUtils';
import { IsFeatureEnabled } from 'tavrin-common/common/facts/features';
import type { FilterLayoutResponse, FilterRow } from 'tavrin-common/common/records/lists';
import { DialogLocalStorage } from 'tavrin-common/common/storage/DialogLocalStorage';
import { oneAtATime } from 'tavrin-common/common/utils/oneAtATime';
import { StringUtils } from 'tavrin-common/common/utils/StringUtils';
import { DetailActionStore } from 'tavrin-common/stores/DetailActionStore';
import { DetailStore } from 'tavrin-common/stores/DetailStore';
import { EquipmentServiceHistoryStore } from 'tavrin-common/stores/EquipmentServiceHistoryStore';
import { NotebookStore } from 'tavrin-common/stores/NotebookStore';
import { ViewTransactionStore } from 'tavrin-common/stores/ViewTransactionStore';
import { flushChanges } from 'tavrin-common/ui/kit/fields/useDelayedChange';
import { listen, ScreenModel } from 'tavrin-common/ui/kit/follow';
import { text } from 'tavrin-common/ui/kit/text';
import { tell } from '../base/dialogs/ask';
import type { DetailRoute } from '../base/navigation/detailRoute';
import { openTransactionViewer } from '../base/navigation/openTransactions';
import { type JobPlace, JobPlaceStore, type PlaceInJob, TO_ADD } from '../base/state/JobPlaceStore';
import { ServiceAssignmentStatusStore as StatusStore } from '../status/ServiceAssignmentStatusStore';
import { StatusChangeModel } from '../status/StatusChangeModel';
import { statusesAfter, statusNameOf } from '../status/statusNames';
import { ChildDetailStore } from './assignment/ChildDetailStore';
import { LeftPanelActionCreator } from './assignment/LeftPanelActionCreator';
import { LeftPanelSelectMode, LeftPanelStore } from './assignment/LeftPanelStore';
import { statusFacts } from './assignment/statusFacts';
import { showBatchTab } from './batchTab';
import { isAssignment, isCreationScreen, shownRecordOf, titleOf } from './composition';
import type { DetailState } from './DetailState';
import { editModeOf } from './editMode';
import { BLANK_FORM, followLists } from './formView';
import { backAction, mayDropEntries } from './goBack';
import { showsEdit } from './header/editButton';
import { SurroundingsLoader } from './loadRecord';
import { confirmNotice, findNotice, type Notice } from './notices/assignmentNotices';
import { type FormView, type OpenRecord, readOpenRecord, showsEditableList } from './OpenRecord';
import { resendTransaction } from './pending/failedTransaction';
import { addItem } from './records/addItem';
import { afterSave } from './records/afterSave';
import { isShown, leaveDetail } from './records/leaveDetail';
import { openChildRecord } from './records/openChildRecord';
import { followPickedOrder } from './records/pickedOrder';
import { beginEdit, discardEdits, proposeWorkDone, resumeEdit } from './save/edits';
import type { SaveEnd, StartWork } from './save/Save';
import { saveToCache } from './save/saveToCache';
import { uploadRecord } from './save/uploadRecord';
import { followSyncResults } from './syncResults';

const CARDS: readonly LeftPanelSelectMode[] = Object.values(LeftPanelSelectMode);

/** One record on the screen. Header, left panel and form call it; the rules are in the files beside it. */
export class DetailModel extends ScreenModel {
  readonly route: DetailRoute;
  readonly statusButton: StatusChangeModel;
  readonly #surroundings: SurroundingsLoader;
  /** A second tap must neither ask twice nor leave the record behind this one too. */
  readonly #alone = oneAtATime<void>(undefined);
  #form = BLANK_FORM;
  #notice: Notice | undefined;
  #isSaving = false;
  /** Where a refusal leads: first the place that shows, then those that follow its save. */
  #places: readonly PlaceInJob[] = [];
  #isEditWanted = false;

  constructor(route: DetailRoute) {
    super();
    this.route = route;
    this.#surroundings = new SurroundingsLoader(route, () => this.changed());
    this.statusButton = new StatusChangeModel(() => statusFacts(route, this.#surroundings.known));
  }

  get state(): DetailState {
    const {
      tableNames,
      list,
      codes,
      summary,
      earliestStart,
      lastChangeStatusDate,
      hasUnreportedSafetyCheck,
      refused,
    } = this.#surroundings.known;
    const shown = shownRecordOf(this.route);
    const card = CARDS.find((one) => one === LeftPanelStore.getSelectMode()) ?? 0;
    return {
      title: titleOf(this.route, shown, tableNames),
      isEditMode: DetailStore.isEditMode(),
      isSaving: this.#isSaving,
      isLoading: StatusStore.isLoading(),
      form: this.#form,
      wantedFields: this.#places[0],
      shown,
      panel: { isVisible: isAssignment(this.route) && !this.#isPanelHidden, card, list, codes },
      assignment: summary && {
        summary,
        lastChangeStatusDate,
        hasUnreportedSafetyCheck,
        refused,
        customerSignature: ChildDetailStore.getCustomerSigInfo(),
        technicianSignature: ChildDetailStore.getTechnicianSigInfo(),
      },
      notice: this.#notice,
      earliestStart,
    };
  }

  /** The record that is open; undefined until the form has its records. */
  get record(): OpenRecord | undefined {
    return this.#form.isLoaded
      ? readOpenRecord(this.route, this.#form, this.#surroundings.known.list)
      : undefined;
  }

  /** Whether the header shows no more than its title and the way back. */
  get hidesActions(): boolean {
    const isTransaction =
      this.route.isFromTransaction && IsFeatureEnabled('OptimizedViewingOfTransactionManagerInMobile');
    return this.#isSaving || (!ScreenUtils.isWide() && this.state.panel.isVisible && !isTransaction);
  }

  start(): () => void {
    const redraw = (): void => this.changed();
    const [save, upload] = [() => void this.save(), () => void this.upload()];
    if (!StatusStore.isLoading()) StatusStore.initialize();
    if (EquipmentServiceHistoryStore.isFromEquipmentServiceHistory && isAssignment(this.route))
      this.#hidePanel(true);
    EquipmentServiceHistoryStore.setIsFromEquipmentServiceHistory(false);
    const stops = [
      ...[LeftPanelStore, ChildDetailStore, StatusStore].map((store) => store.subscribe(redraw)),
      listen(DetailStore, {
        IS_EDIT_MODE_CHANGED: redraw,
        ALL_ENTITIES_FETCHED: () => this.#takeRecord(),
        PARSE_DIALOG_FAILED: ({ groupName, fieldName }) =>
          void tell(text('MessageBox_ErrorConfigRetrieval'), `${groupName}: ${fieldName}`).then(() =>
            this.leave(),
          ),
      }),
      followLists(
        () => this.#form,
        (view) => this.tabChanged(view),
      ),
      listen(NotebookStore, { UPDATE_SERVICE_ERROR_REPORT_STATUS_DONE: redraw }),
      listen(DetailActionStore, {
        SAVE_AS_CACHE: save,
        SAVE_AND_SUBMIT: upload,
        GO_BACK_TO_LIST: () => this.leave(),
      }),
      listen(ViewTransactionStore, {
        PROCESS_EDIT_TRANSACTION: upload,
        PROCESS_RECREATE_ASSIGNMENT_EDIT_TRANSACTION: upload,
        CONFIRM_RESEND_TRANSACTION: () => void this.carryOut(resendTransaction),
      }),
      listen(StatusStore, {
        CHANGE_ASSIGNMENT_STATUS_DONE: ({ assignmentID }) => this.#followStatus(assignmentID),
      }),
      listen(JobPlaceStore, { SHOW_IN_JOB: (place) => this.#goToPlace() || this.#leaveFor(place) }),
      ...(isCreationScreen(this.route) ? [followPickedOrder()] : []),
      followSyncResults(this.route, () => void this.#surroundings.readRow('server')),
      this.#surroundings.start(),
    ];
    this.#goToPlace();
    return () => {
      for (const stop of stops) stop();
    };
  }

  formChanged(view: Partial<FormView>): void {
    this.#form = { ...this.#form, ...view };
    this.changed();
  }

  /** The form shows another tab, or other rows in it. */
  tabChanged(view: Partial<FormView>): void {
    this.formChanged(view);
    const hasCome = Object.values(view).some((one) => one !== undefined); // a list that goes says nothing of the next tab
    if (hasCome) this.#resumeEdit();
  }

  edit(): void {
    const { record } = this;
    if (record && !record.isEditMode) beginEdit(record);
  }

  /** Answers the form's Cancel. Like all that would drop entries, it asks first. */
  cancelEdit(): Promise<void> {
    const { record } = this;
    if (!record || backAction(record) === 'leave') return this.goBack();
    return this.#withoutEntries(() => undefined);
  }

  /** Leaves the record. A phone first goes from an assignment's form back to its panel. */
  goBack(): Promise<void> {
    const returnsToPanel = !ScreenUtils.isWide() && isAssignment(this.route) && this.#isPanelHidden;
    return this.#withoutEntries(() => (returnsToPanel ? this.togglePanel() : this.leave()));
  }

  /** Leaves the record without a question. */
  leave(): void {
    if (isShown(this.route)) leaveDetail();
  }

  /** Saves on the device. This and the next two are true when the write has happened. */
  save(): Promise<boolean> {
    return this.carryOut(saveToCache);
  }
  /** Saves and queues at once. */
  upload(): Promise<boolean> {
    return this.carryOut(uploadRecord);
  }
  /** Runs work on the open record that ends as a save does, and then what follows a save. */
  async carryOut(work: (record: OpenRecord, startWork: StartWork) => Promise<SaveEnd>): Promise<boolean> {
    flushChanges();
    const { record } = this;
    if (!record || this.#isSaving) return false;
    const startWork: StartWork = (...start) => this.statusButton.startForTimeReport(...start);
    this.#setSaving(true);
    const end = await work(record, startWork).finally(() => this.#setSaving(false));
    await afterSave(record, end);
    if (end !== 'stopped' && record.view.isWanted) this.#showPlaces(this.#places.slice(1));
    return end !== 'stopped';
  }

  openChild(
    layout: FilterLayoutResponse | null,
    row: FilterRow | null,
    source?: string,
    key?: string,
  ): Promise<void> {
    return openChildRecord(this.route, layout, row, source, key);
  }
  async addItem(layout: FilterLayoutResponse): Promise<void> {
    await addItem(this.route, layout);
  }

  /** Whether the cards beside the form lead to their records. Beside that of a new line they only say whose it is. */
  get selectsCards(): boolean {
    return isAssignment(this.route) && Boolean(this.route.primaryKey);
  }
  /** Puts the record of one of an assignment's cards into the form. A phone goes there only if `navigates`. */
  async selectCard(card: LeftPanelSelectMode, navigates = true): Promise<void> {
    if (!this.selectsCards || !CARDS.includes(card)) return;
    if (card !== this.state.panel.card) await this.#withoutEntries(() => this.#putIntoForm(card));
    if (navigates && !ScreenUtils.isWide()) this.#hidePanel(true);
  }

  /** Makes way for what the office has refused of the job. */
  showRefused(): void {
    const { workOrderNo, workOrderOperationNo, internalOrderNumber } = this.state.assignment?.summary ?? {};
    const job = queryOfJob({
      orderNumber: workOrderNo,
      operationNumber: workOrderOperationNo,
      internalOrderNumber,
    });
    openTransactionViewer(job, (goOn) => {
      void this.#withoutEntries(() => {
        goOn();
        this.leave();
      });
    });
  }

  togglePanel(): void {
    const dialogId = DialogLocalStorage.countDialogsInStack() === 1 && DialogLocalStorage.popDialogIdStack();
    if (dialogId) DialogLocalStorage.clearStorage(dialogId);
    if (!isAssignment(this.route)) return;
    if (!ScreenUtils.isWide()) {
      this.#form = BLANK_FORM;
      // The panel over the whole width is the job's, whichever record was looked at last.
      LeftPanelActionCreator.setSelectedMode(LeftPanelSelectMode.serviceAssignment);
    }
    this.#hidePanel(!this.#isPanelHidden);
  }

  /** Confirms the notice: the unsent changes that it speaks of are given up, and the record is left. */
  async answerNotice(): Promise<void> {
    const notice = this.#notice;
    if (!notice) return;
    this.#notice = undefined;
    this.changed();
    await confirmNotice(notice);
    this.leave();
  }

  /** Goes where a refusal leads. False: that is not in this job. */
  #goToPlace(): boolean {
    const places = JobPlaceStore.takePlaces(this.route.primaryKey);
    if (!places) return false;
    void this.#withoutEntries(() => {
      this.#putIntoForm(LeftPanelSelectMode.serviceAssignment);
      this.#showPlaces(places);
    });
    return true;
  }
  /** Shows the first place, ready to be typed into or added to. */
  #showPlaces(places: readonly PlaceInJob[]): void {
    this.#places = places;
    const [first] = places;
    this.#isEditWanted = Boolean(first?.length && !first.includes(TO_ADD));
    if (first && !ScreenUtils.isWide()) this.#hidePanel(first.length > 0);
    this.changed();
  }
  /** Makes way for the job to which a refusal leads. */
  #leaveFor(place: JobPlace): void {
    JobPlaceStore.leaveToAgenda();
    void this.#withoutEntries(() => {
      JobPlaceStore.leaveToAgenda(place);
      this.leave();
    });
  }
  #putIntoForm(card: LeftPanelSelectMode): void {
    if (card === this.state.panel.card) return;
    this.#form = BLANK_FORM;
    LeftPanelActionCreator.setSelectedMode(card);
  }

  get #isPanelHidden(): boolean {
    return ChildDetailStore.isPanelHidden(this.route.primaryKey);
  }
  #hidePanel(isHidden: boolean): void {
    ChildDetailStore.hidePanelOf(isHidden ? this.route.primaryKey : undefined);
  }
  #setSaving(isSaving: boolean): void {
    this.#isSaving = isSaving;
    this.changed();
  }

  /** Ends the edit and takes the step, unless a save runs or the technician wants to keep the entries. */
  #withoutEntries(step: () => void): Promise<void> {
    return this.#alone(async () => {
      if (this.#isSaving || !(await mayDropEntries(this.record)) || !isShown(this.route)) return;
      if (DetailStore.isEditMode()) discardEdits();
      DetailStore.clearFieldErrors();
      this.#places = [];
      step();
    });
  }

  #takeRecord(): void {
    if (!isShown(this.route) || showBatchTab(this.route)) return;
    // Until the server has answered the record is there to be read: edits, deletions and notices go by its word.
    if (DetailStore.getReading().isPreliminary) return;
    if (isCreationScreen(this.route)) DetailStore.extractDetailsScreenHeaderText();
    if (isAssignment(this.route)) void this.#readNotice();
    this.formChanged({ isLoaded: true });
    const { record } = this;
    const isEdited = record && editModeOf(record);
    if (isEdited !== undefined && isEdited !== DetailStore.isEditMode()) DetailStore.setIsEditMode(isEdited);
  }
  async #readNotice(): Promise<void> {
    const notice = await findNotice(DetailStore.getEntities());
    if (notice === this.#notice || !isShown(this.route)) return;
    this.#notice = notice;
    this.changed();
  }
  /**
   * Shows a record with entries, or with something that is missing, in edit mode. Whether it may be edited is known once the tab
   * with the entries shows.
   */
  #resumeEdit(): void {
    const { record } = this;
    if (!record || DetailStore.getReading().isPreliminary) return;
    if (DetailStore.isEditMode()) {
      proposeWorkDone(record); // the record's answer has taken the proposal along
      return;
    }
    const showsRows = showsEditableList(record) || record.view.list === 'inspection';
    const isWanted = this.#isEditWanted && record.view.isWanted;
    if (isWanted && (showsRows || !record.view.areFieldsReadOnly) && showsEdit(record)) {
      this.#isEditWanted = false;
      this.edit();
      return;
    }
    if (DetailStore.getListsWithEntries().length && !showsRows) return;
    resumeEdit(showsEdit(record) ? () => beginEdit(record) : undefined);
  }

  /** An assignment is left when no status can follow the one that it was given, unless entries are to be kept. */
  #followStatus(assignmentId: string): void {
    const status = Number(StatusStore.getLastStatusRequest());
    const isOwn = StringUtils.equalsIgnoreCase(assignmentId, this.route.primaryKey);
    if (isOwn && status > 0 && !statusesAfter(statusNameOf(status)).length)
      void this.#withoutEntries(() => this.leave());
    void this.#surroundings.readRow('device').then(() => isOwn && DetailActionCreator.onDetailRefresh());
  }
}
