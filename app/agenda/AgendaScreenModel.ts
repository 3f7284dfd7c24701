import { DateUtils } from 'tavrin-common/common/dates/DateUtils';
import { LoggerUtils } from 'tavrin-common/common/device/LoggerUtils';
import { DownloadedSALocalStorage } from 'tavrin-common/common/storage/DownloadedSALocalStorage';
import { oneAtATime } from 'tavrin-common/common/utils/oneAtATime';
import { zelk } from 'tavrin-common/core/zelk';
import { AssignmentSelectionStore } from 'tavrin-common/stores/AssignmentSelectionStore';
import { listen, ScreenModel } from 'tavrin-common/ui/kit/follow';
import { ToastActionCreator } from 'tavrin-common/ui/kit/notices/ToastActionCreator';
import { text } from 'tavrin-common/ui/kit/text';
import { say, sayOffline } from '../base/dialogs/say';
import { Dispatcher } from '../base/dispatch/Dispatcher';
import { afterFirstCards } from '../base/state/afterFirstCards';
import { CalendarFilterStore } from '../base/state/CalendarFilterStore';
import { JobPlaceStore } from '../base/state/JobPlaceStore';
import type { BatchKind } from '../selection/Batch';
import { MultipleSelectionActionCreator } from '../selection/MultipleSelectionActionCreator';
import { ServiceAssignmentStatusStore } from '../status/ServiceAssignmentStatusStore';
import { ListActionCreator } from './ListActionCreator';
import { sayError } from './notices';
import { type Job, openAssignment, settleChanges } from './openAssignment';
import { followCancellations } from './takenback/followCancellations';

type Settling = (screen: AbortSignal) => Promise<void>;
/** The first cards are drawn without these. */
const later =
  (name: 'settleDeallocatedWork' | 'settleFoundWork'): Settling =>
  async (screen) =>
    (await import('./takenback/deallocatedWork'))[name](screen);
const settleDeallocatedWork = later('settleDeallocatedWork');
const settleFoundWork = later('settleFoundWork');

const sayKept = (since: number): void =>
  ToastActionCreator.displayToast(
    text(
      'MessageBox_AgendaIsKept',
      'The office cannot be reached. This is your agenda of {0}.',
      DateUtils.utcDateTimeToLocalDateTime(since, 1),
    ),
  );

/** What the agenda's cards, batches and menu set off. The list itself is `AgendaModel`. */
export class AgendaScreenModel extends ScreenModel {
  readonly #filterGroupId: string;
  /** Ends when the agenda is left: its questions close, and nothing opens any more. */
  #screen = new AbortController();
  /** Ends at the next tap on a card, which takes the place of one that still waits for the server. */
  #tap = new AbortController();
  readonly #oneBatch = oneAtATime<void>(undefined);
  /** The questions that nobody has tapped for come one after another: a load can find more while one is open. */
  #settling: Promise<void> = Promise.resolve();

  constructor(filterGroupId: string) {
    super();
    this.#filterGroupId = filterGroupId;
  }

  override start(): () => void {
    this.#screen = new AbortController();
    const firstCards = afterFirstCards();
    this.#settling = firstCards;
    let settleNext = settleFoundWork;
    const ends = [
      AssignmentSelectionStore.subscribe(() => this.changed()),
      listen(AssignmentSelectionStore, { DOWNLOAD_SELECTED_ASSIGNMENTS_DONE: () => this.#sayDownloaded() }),
      listen(JobPlaceStore, { SHOW_IN_JOB: () => this.#openWantedJob() }),
      listen(CalendarFilterStore, {
        FETCH_LIST_DONE: () => {
          this.#openWantedJob();
          this.#settle(settleNext);
          settleNext = settleFoundWork;
        },
      }),
      followCancellations(() => void ListActionCreator.fetchCalendarFilterList(this.#filterGroupId)),
    ];
    this.#openWantedJob();
    this.#sayDownloaded(); // it may have ended while another screen was open
    const { signal } = this.#screen;
    void firstCards.then(() => {
      if (signal.aborted) return;
      this.#settle(async (screen) =>
        (await import('../status/update/signOffQuestion')).settleOpenSignOffs(screen),
      );
      // Whose a job is can't be told before the first list has come, which takes a while after a sign-in.
      if (CalendarFilterStore.getLayout()) this.#settle(settleDeallocatedWork);
      else settleNext = settleDeallocatedWork;
    });
    return () => {
      for (const end of ends) end();
      this.#screen.abort();
      this.#tap.abort();
      MultipleSelectionActionCreator.clearSelection();
    };
  }

  get isDownloading(): boolean {
    return AssignmentSelectionStore.isDownloading();
  }

  open(job: Job): void {
    void openAssignment(job, this.#newTap());
  }
  /** Settles what the office has done to a job before its status changes. False: there is nothing to change. */
  settleChanges(job: Job): Promise<boolean> {
    return settleChanges(job, this.#newTap());
  }
  runBatch(kind: BatchKind): Promise<void> {
    const { signal } = this.#screen;
    return this.#oneBatch(async () => (await import('./batchActions')).runBatch(kind, signal));
  }

  /** Loads all anew from the server. Search, order and grouping stay. */
  refresh(): void {
    if (!zelk.isOnline()) {
      void sayOffline();
      return;
    }
    CalendarFilterStore.startRefresh();
    if (!this.isDownloading) DownloadedSALocalStorage.clear();
    MultipleSelectionActionCreator.clearSelection();
    const { signal } = this.#screen;
    void ListActionCreator.fetchCalendarFilterList(this.#filterGroupId, false, true).then((outcome) => {
      if (outcome.ok && outcome.result?.areRowsKept && !signal.aborted) sayKept(outcome.result.rowsAskedAt);
    });
    this.#settle(settleDeallocatedWork);
  }

  /** Opens the job to which a refusal leads. It finds its place by itself. */
  #openWantedJob(): void {
    const layout = CalendarFilterStore.getLayout();
    if (!layout) return; // the list is still to come
    const { assignmentId = '', parentQueueId } = JobPlaceStore.takeJob() ?? {};
    const row = CalendarFilterStore.getSelectedFilterRow(assignmentId);
    if (row) this.open({ layout, row, parentQueueId });
  }
  #newTap(): AbortSignal {
    this.#tap.abort();
    this.#tap = new AbortController();
    return this.#tap.signal;
  }
  #settle(ask: Settling): void {
    const { signal } = this.#screen;
    this.#settling = this.#settling
      .then(() => ask(signal))
      .catch((error: unknown) => LoggerUtils.error(`[AgendaScreenModel - settle] ${error}`));
  }
  #sayDownloaded(): void {
    const end = AssignmentSelectionStore.takeEndOfDownload();
    if (!end) return;
    if (ServiceAssignmentStatusStore.getRefusal()) Dispatcher.dispatch('CLEAR_ERROR_MESSAGE');
    if (end === 'COMPLETE') void say(text('Label_ViewOffline'), text('MessageBox_RequestSuccess'));
    else
      void sayError(
        text('MessageBox_FailedDownload', 'Downloading {0} failed', text('Label_Assignments', 'assignments')),
      );
  }
}
