import { EquipmentServiceHistoryActionCreator } from '../../../actions/EquipmentServiceHistoryActionCreator';
import { ZelkUtils } from '../../../common/device/ZelkUtils';
import {
  EquipmentServiceHistoryStore,
  type HistoryEntry,
} from '../../../stores/EquipmentServiceHistoryStore';
import { listen, ScreenModel } from '../../kit/follow';

const { listByEquipmentID, searchList, showKeptList, sortList } = EquipmentServiceHistoryActionCreator;

/** The earlier work on one machine. The store sorts and searches; order and search outlast a reload. */
export class HistoryRows extends ScreenModel {
  readonly #equipmentId: string | null | undefined;
  #list: readonly HistoryEntry[] = [];
  #state: 'loading' | 'read' | 'failed' | 'not downloaded';
  /** The store has entries of this machine. They stay when they cannot be read again. */
  #hasRead = false;
  #sortDown = true;
  #searchString = '';
  #isErrorDismissed = false;

  constructor(equipmentId: string | null | undefined) {
    super();
    this.#equipmentId = equipmentId;
    this.#state = equipmentId ? 'loading' : 'read';
  }

  get list(): readonly HistoryEntry[] {
    return this.#list;
  }
  get isLoading(): boolean {
    return this.#state === 'loading' && !this.#hasRead;
  }
  get hasError(): boolean {
    return this.#state === 'failed' || this.isNotDownloaded;
  }
  /** The read failed while the server was out of reach. */
  get isNotDownloaded(): boolean {
    return this.#state === 'not downloaded';
  }
  /** What was never downloaded is told in the list's place, as in every other list. */
  get showErrorDialog(): boolean {
    return this.#state === 'failed' && !this.#isErrorDismissed;
  }
  /** The latest work stands first. */
  get sortDown(): boolean {
    return this.#sortDown;
  }

  override start(): () => void {
    if (!this.#equipmentId) return () => undefined;
    const stop = listen(EquipmentServiceHistoryStore, {
      LIST_BY_EQUIPMENTID_SUCCESS: () => {
        this.#state = 'read';
        this.#hasRead = true;
        sortList(this.#sortDown);
      },
      SORT_LIST: () => this.searchFor(this.#searchString),
      SEARCH_LIST: (list) => {
        this.#list = list;
        this.changed();
      },
      LIST_BY_EQUIPMENTID_FAILED: () => {
        this.#state = ZelkUtils.isServerUsable() ? 'failed' : 'not downloaded';
        this.#isErrorDismissed = false;
        this.changed();
      },
    });
    void this.refresh();
    return stop;
  }

  async refresh(): Promise<void> {
    if (!this.#equipmentId) return;
    this.#state = 'loading';
    this.changed();
    if (!this.#hasRead) await showKeptList(this.#equipmentId);
    await listByEquipmentID(this.#equipmentId);
  }

  /** Searches the list once it is read. Until then the store may hold the entries of another machine. */
  searchFor(searchString: string): void {
    this.#searchString = searchString;
    if (this.#hasRead) searchList(searchString);
  }
  reverseOrder(): void {
    this.#sortDown = !this.#sortDown;
    if (this.#hasRead) sortList(this.#sortDown);
    this.changed();
  }
  dismissErrorDialog(): void {
    this.#isErrorDismissed = true;
    this.changed();
  }
}
