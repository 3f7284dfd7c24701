import { BaseDataActionCreator } from '../../../actions/BaseDataActionCreator';
import type { GenericBaseDataType } from '../../../common/constants';
import { ZelkUtils } from '../../../common/device/ZelkUtils';
import type { EntityRecord } from '../../../common/records/uploads';
import { CurrentScreenLocalStorage } from '../../../common/storage/CurrentScreenLocalStorage';
import { FilterSearchLocalStorage } from '../../../common/storage/FilterSearchLocalStorage';
import { StringUtils } from '../../../common/utils/StringUtils';
import { BaseDataStore } from '../../../stores/BaseDataStore';
import { UXSettingsStore } from '../../../stores/UXSettingsStore';
import { listen, ScreenModel } from '../../kit/follow';

export interface BaseDataRowsOptions {
  /** The record stands beside the list, which then marks its row. */
  readonly isTabletView?: boolean;
  /** Is told each row that the technician picks. */
  onSelectedItemChanged?(row: EntityRecord): void;
  /** Is told each new result, of the start, a search or a reload, once `rows` and `selectedRow` show it. */
  onResult?(): void;
  onScreenLoadingStatusUpdate?(isLoading: boolean): void;
}

/**
 * The rows of customers, equipment or the van's inventory, read page by page as they are scrolled to. The header of the
 * screen searches through the action creator, so every answer is taken from the store, whoever has asked.
 */
export class BaseDataRows extends ScreenModel {
  #type: GenericBaseDataType;
  readonly #options: BaseDataRowsOptions;
  #rows: readonly EntityRecord[] = [];
  #pagesRead = 0;
  #resultCount = 0;
  #hasNextPage = false;
  /** What the rows were searched for. */
  #searchOfRows = '';
  /** The number of the page that is being read. */
  #reading: number | undefined = 1;
  #hasError = false;
  #isNotDownloaded = false;
  #isSearching = false;
  #isDownloaded = false;
  #picked: EntityRecord | null = null;
  /** The search in which the selected row was picked. */
  #pickedIn: string | undefined;

  constructor(baseDataType: GenericBaseDataType, options: BaseDataRowsOptions = {}) {
    super();
    this.#type = baseDataType;
    this.#options = options;
  }

  get baseDataType(): GenericBaseDataType {
    return this.#type;
  }
  get rows(): readonly EntityRecord[] {
    return this.#rows;
  }
  /** Counts the results, each of which is a new list that begins at the selected row. */
  get resultCount(): number {
    return this.#resultCount;
  }
  /** There is nothing to show yet. During a search the rows of the last one stay. */
  get isLoading(): boolean {
    return this.#reading === 1 && !this.#rows.length;
  }
  get hasNextPage(): boolean {
    return this.#hasNextPage;
  }
  get isNextPageLoading(): boolean {
    return this.#reading !== undefined;
  }
  get hasError(): boolean {
    return this.#hasError;
  }
  /** The read failed while the server was out of reach: the network went before the tables had come. */
  get isNotDownloaded(): boolean {
    return this.#hasError && this.#isNotDownloaded;
  }
  get isSearching(): boolean {
    return this.#isSearching;
  }
  /** How the download of the list's tables stands. */
  get download(): 'started' | 'finished' | undefined {
    if (BaseDataStore.getReloadStatus(this.#type) === 'IN_PROGRESS' || this.#awaitsTables) return 'started';
    return this.#isDownloaded ? 'finished' : undefined;
  }
  /** The row that was picked last, else the first. */
  get selectedRow(): EntityRecord | undefined {
    return this.#rows.length ? (this.#selection ?? this.#rows[0]) : undefined;
  }
  /** The place of the selected row; 0 when the result does not have it. */
  get selectedIndex(): number {
    const index = this.#rows.findIndex((row) => isSame(row, this.selectedRow));
    return Math.max(index, 0);
  }
  isMarked(row: EntityRecord): boolean {
    return Boolean(this.#options.isTabletView) && isSame(row, this.selectedRow);
  }

  override start(): () => void {
    const screenId = CurrentScreenLocalStorage.getCurrentScreenId();
    this.#isSearching =
      FilterSearchLocalStorage.get(screenId).searchBarVisible || BaseDataStore.getSearchBarVisible();
    this.#isDownloaded = BaseDataStore.getReloadStatus(this.#type) === 'DONE';
    const stop = listen(BaseDataStore, {
      FETCHING_SELECTQUERY: ({ pageNumber }) => this.#setReading(pageNumber),
      SELECTQUERY_FETCHED: ({ pageNumber, queryData }) => this.#take(pageNumber, queryData),
      SELECTQUERY_FAILED: () => this.#fail(),
      DEFERRED_BASEDATA_FETCHED: () => this.#readIfEmpty(),
      DEFERRED_BASEDATA_FAILED: () => this.#readIfEmpty(),
      RELOAD_BASEDATA: () => this.changed(),
      RELOAD_BASEDATA_FAILED: () => this.changed(),
      RELOAD_BASEDATA_DONE: (type) => {
        if (type !== this.#type) return;
        this.#isDownloaded = true;
        void this.#read(1);
      },
      SEARCH_VISIBILITY_UPDATED: (isVisible) => {
        this.#isSearching = isVisible;
        this.changed();
      },
    });
    void this.#read(1);
    return () => {
      stop();
      if (this.#reading === 1) this.#options.onScreenLoadingStatusUpdate?.(false);
    };
  }

  /** Shows another list in place of this one, without its search and from its first row. */
  async showType(baseDataType: GenericBaseDataType): Promise<void> {
    if (baseDataType === this.#type) return;
    BaseDataStore.reinitializeData();
    BaseDataStore.setSelectedData(baseDataType, null);
    this.#type = baseDataType;
    this.#rows = [];
    this.#pagesRead = 0;
    this.#picked = null;
    this.#pickedIn = undefined;
    this.#isSearching = false;
    this.#isDownloaded = false;
    await this.#read(1);
  }

  async loadNextPage(): Promise<void> {
    if (this.#hasNextPage && this.#reading === undefined) await this.#read(this.#pagesRead + 1);
  }
  /** Goes on where the rows end that could be read. */
  readOn(): Promise<void> {
    return this.#read(this.#pagesRead + 1);
  }

  /** Answers a tap on the row. */
  select(row: EntityRecord): void {
    if (this.#options.isTabletView && this.#isOpen(row)) return;
    if (UXSettingsStore.useModernUi) BaseDataActionCreator.blurBaseDataSearchBar();
    this.#pick(row);
  }
  /** Picks the selected row unasked. The search bar keeps the focus: its user may still be typing. */
  openSelected(): void {
    const row = this.selectedRow;
    if (row && !this.#isOpen(row)) this.#pick(row);
  }
  #isOpen({ PrimaryKey }: EntityRecord): boolean {
    return BaseDataStore.getSelectedData(this.#type)?.PrimaryKey === PrimaryKey;
  }
  #pick(row: EntityRecord): void {
    const { onSelectedItemChanged } = this.#options;
    this.#pickedIn = BaseDataStore.getSearchString();
    if (onSelectedItemChanged) {
      onSelectedItemChanged(row);
      BaseDataStore.setSelectedData(this.#type, row);
    } else this.#picked = row;
    this.changed();
  }

  dismissDownloadTag(): void {
    this.#isDownloaded = false;
    this.changed();
  }

  get #awaitsTables(): boolean {
    return BaseDataStore.isFetchingDeferredBaseData(this.#type);
  }
  get #selection(): EntityRecord | null {
    return this.#picked ?? BaseDataStore.getSelectedData(this.#type);
  }

  /** A list that had its tables all along stays where it is scrolled to. */
  #readIfEmpty(): void {
    if (this.#rows.length) this.changed();
    else void this.#read(1);
  }

  async #read(pageNumber: number): Promise<void> {
    const baseDataType = this.#type;
    const isWaiting = this.#awaitsTables && !this.#rows.length;
    if (isWaiting || baseDataType !== BaseDataStore.getCurrentBaseDataType())
      return this.#setReading(undefined);
    const searchString = BaseDataStore.getSearchString();
    const query = BaseDataStore.getBaseDataListSelectQuery({ baseDataType, searchString, pageNumber });
    await BaseDataActionCreator.fetchSelectQuery(query, pageNumber);
  }

  #setReading(pageNumber: number | undefined): void {
    if (pageNumber === 1 || this.#reading === 1)
      this.#options.onScreenLoadingStatusUpdate?.(pageNumber === 1);
    this.#reading = pageNumber;
    this.changed();
  }

  #take(pageNumber: number, page: readonly EntityRecord[]): void {
    const isNewResult = pageNumber === 1;
    // A search has begun since this page of the last result was asked for.
    if (!isNewResult && pageNumber !== this.#reading) return;
    // The row that leads the list may come once more, in its own place.
    this.#rows = isNewResult ? page : [...this.#rows, ...page.filter((row) => !isSame(row, this.#rows[0]))];
    this.#pagesRead = pageNumber;
    this.#searchOfRows = BaseDataStore.getSearchString();
    this.#hasNextPage = page.length >= BaseDataStore.getPageSize();
    this.#hasError = false;
    if (isNewResult) {
      this.#leadWithFirstHit(page);
      this.#leadWithOpenRow(page);
      this.#resultCount++;
    }
    this.#setReading(undefined);
    if (isNewResult) this.#options.onResult?.();
  }

  /** Beside the hits of a new search stands the first, in which the list puts what was typed word for word. */
  #leadWithFirstHit([first]: readonly EntityRecord[]): void {
    // At the start the row was picked in this very search, and may be on a later page.
    this.#pickedIn ??= this.#searchOfRows;
    if (!first || !this.#searchOfRows || this.#pickedIn === this.#searchOfRows) return;
    this.#pickedIn = this.#searchOfRows;
    if (isSame(first, this.#selection ?? undefined)) return;
    this.#picked = null;
    BaseDataStore.setSelectedData(this.#type, null);
  }

  /** The row whose record stands beside the list leads it when it is on a later page. */
  #leadWithOpenRow(page: readonly EntityRecord[]): void {
    const open = this.#options.isTabletView && this.#hasNextPage ? this.#selection : null;
    if (open && !page.some((row) => isSame(row, open))) this.#rows = [open, ...page];
  }

  /** Rows that belong to the search in force stay. */
  #fail(): void {
    if (this.#searchOfRows !== BaseDataStore.getSearchString()) {
      this.#rows = [];
      this.#pagesRead = 0;
    }
    this.#hasNextPage = false;
    this.#hasError = true;
    this.#isNotDownloaded = !ZelkUtils.isServerUsable();
    this.#setReading(undefined);
    this.#options.onResult?.();
  }
}

const isSame = (row: EntityRecord, other: EntityRecord | undefined): boolean =>
  other !== undefined && StringUtils.equalsIgnoreCase(String(row.PrimaryKey), String(other.PrimaryKey));
