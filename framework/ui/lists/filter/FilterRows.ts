import { FilterListActionCreator } from '../../../actions/FilterListActionCreator';
import type { FlatRow } from '../../../common/cache/filterRows';
import { ZelkUtils } from '../../../common/device/ZelkUtils';
import { getCodeGroupIDs } from '../../../common/lists/rowValues';
import type {
  FilterLayoutResponse,
  FilterRequest,
  FilterRow,
  ListContent,
} from '../../../common/records/lists';
import { ParamLocalStorage } from '../../../common/storage/ParamLocalStorage';
import { StringUtils } from '../../../common/utils/StringUtils';
import { unchangedRows } from '../../../common/utils/unchanged';
import { FilterListStore } from '../../../stores/FilterListStore';
import { listen, ScreenModel } from '../../kit/follow';
import { LateAnswers } from '../../kit/LateAnswers';
import type { CodeGroups } from '../rowTypes';
import { listCard } from './listCard';
import { currentSubFilterId } from './subFilters';

/**
 * The rows of a list that stands by itself. It reads them once; after that the screen asks for searches and reloads, and
 * their answers come as events of `FilterListStore`.
 *
 *   load ─► layout ─► codes ─► all rows, or page after page ─► shown ◄── a search, a reload, another sub-filter
 *
 * One on a screen of its own goes that way twice when it is opened: first with what lies on the device.
 */
export class FilterRows extends ScreenModel {
  layout: FilterLayoutResponse | undefined;
  codeGroups: CodeGroups | null = null;
  /** The rows that the search in force has found. */
  rows: readonly FlatRow[] = [];
  /** All rows as the server sent them, by primary key. */
  rawRows: ReadonlyMap<string, FilterRow> = new Map();
  /** True until the first rows, or the failure, have come. */
  isLoading = true;
  /** True while more pages are on their way. */
  isPaging = false;
  /** True from `searchFor` until its rows have come. */
  isSearching = false;
  hasError = false;
  /** What was searched for last. Rows that come later are searched as well. */
  searched = '';
  /** The last read failed while the server was out of reach. */
  isNotDownloaded = false;
  /** What the screen's cards are drawn with, beside the codes. */
  texts: Parameters<typeof listCard>[2] = {};
  /** Counts how often fresh rows have come: with a first page, with a last one, or all at once. */
  arrivals = 0;

  readonly #filterGroupId: string;
  readonly #standsAlone: boolean;
  /** The sub-filter that the rows belong to. */
  #subFilterId: string | undefined;
  #loads = 0;
  /** The read under way is one that nobody has asked for: the rows stay in their places. */
  #isQuiet = false;
  readonly #lateAnswers = new LateAnswers(
    () => void this.readQuietly('ONLY_FROM_CACHE'),
    () => void this.readAgain(),
  );

  constructor(filterGroupId: string, { standsAlone = false } = {}) {
    super();
    this.#standsAlone = standsAlone;
    this.#filterGroupId = filterGroupId;
  }

  start(): () => void {
    const stop = listen(FilterListStore, {
      CONTENT_FETCHED: (read) =>
        this.#isOwn(read) &&
        this.#hasColumnsOf(read.rawContent) &&
        this.#take(read.content, read.rawContent.FilterRow),
      CONTENT_FILTERED: (found) => this.#isOwn(found) && this.#takeHits(found.content, found.searchString),
      CONTENT_FETCH_FAILED: (read) => this.#isOwn(read) && this.#fail(),
      CONTENT_PAGE_FETCH_FAILED: (read) => this.#isOwn(read) && this.#fail(),
      // The screen reads only the rows again, and they are of no use without their layout.
      REFRESH_FILTER: () => !this.layout && void this.load(),
    });
    const stopLate = this.#lateAnswers.follow(this.#filterGroupId);
    void this.load();
    return () => {
      this.#loads++;
      stop();
      stopLate();
    };
  }

  async load(): Promise<void> {
    const load = ++this.#loads;
    const isCurrent = (): boolean => load === this.#loads;
    this.#isQuiet = false;
    this.#set({ isLoading: true });
    if (this.#standsAlone && !this.layout && ZelkUtils.isServerUsable()) await this.#showKept(isCurrent);
    if (!isCurrent() || !(await this.#readColumns(isCurrent))) return;
    await this.#readRows(isCurrent);
    if (isCurrent()) this.#isQuiet = false;
  }

  /** Shows what lies on the device. The rows then stay in their places until the server has answered. */
  async #showKept(isCurrent: () => boolean): Promise<void> {
    if (!(await FilterListActionCreator.hasKeptColumns(this.#filterGroupId))) return;
    if (!(await this.#readColumns(isCurrent, 'ONLY_FROM_CACHE'))) return;
    await FilterListActionCreator.fetchKeptContent(this.#request, ParamLocalStorage.getAllParams());
    if (isCurrent()) this.#isQuiet = !this.isLoading;
  }

  /** Reads the columns and their codes. False: there are none, or another read has taken over. */
  async #readColumns(isCurrent: () => boolean, mode?: 'ONLY_FROM_CACHE'): Promise<boolean> {
    const filterGroupId = this.#filterGroupId;
    const columns = await FilterListActionCreator.fetchFilterLayoutAndMetadata(filterGroupId, mode);
    if (!isCurrent()) return false;
    if (!columns.ok) {
      if (!mode) this.#fail();
      return false;
    }
    const { layout, metadata } = columns.result;
    const ids = getCodeGroupIDs(layout);
    const codes = ids.length
      ? await FilterListActionCreator.fetchFilterCodeGroup(ids, metadata.UsePaging, metadata.SubFilterList)
      : undefined;
    if (!isCurrent()) return false;
    this.#set({ layout, codeGroups: codes?.ok ? codes.result : null });
    FilterListStore.setCardTexts(filterGroupId, (row) => {
      const { title, lines } = listCard(layout, row, { ...this.texts, codeGroups: this.codeGroups });
      return [title, ...lines];
    });
    return true;
  }

  /** Reads the rows after one of them was changed. They stay in their places, and take over what each page brings. */
  readAgain(): Promise<void> {
    return !this.layout || this.isLoading || this.isPaging ? this.load() : this.readQuietly();
  }

  /** Shows the rows that have the text in them; the empty text shows all. */
  async searchFor(text: string): Promise<void> {
    if (!this.layout) return;
    this.#set({ isSearching: true });
    const outcome = await FilterListActionCreator.filterFilterListContent(this.layout, text);
    if (!outcome.ok) this.#set({ isSearching: false });
  }

  /** Reads the rows without a sign of it. They stay in their places meanwhile. */
  async readQuietly(mode?: 'ONLY_FROM_CACHE'): Promise<void> {
    if (!this.layout || this.isLoading || this.isPaging) return;
    const load = ++this.#loads;
    const isCurrent = (): boolean => load === this.#loads;
    this.#isQuiet = true;
    await this.#readRows(isCurrent, mode);
    if (isCurrent()) this.#isQuiet = false;
  }
  async #readRows(isCurrent: () => boolean, mode?: 'ONLY_FROM_CACHE'): Promise<void> {
    const request = { ...this.#request, mode };
    const isPaged = FilterListStore.getMetaData(this.#filterGroupId)?.UsePaging === 1;
    await this.#lateAnswers.during<unknown>(() =>
      isPaged
        ? this.#readPages(request, isCurrent)
        : FilterListActionCreator.fetchFilterContent(request, ParamLocalStorage.getAllParams()),
    );
  }
  get #request(): FilterRequest {
    return {
      filterGroupId: this.#filterGroupId,
      filterId: currentSubFilterId(this.#filterGroupId),
      standsAlone: this.#standsAlone,
      isBrowsed: !this.#standsAlone,
    };
  }
  /** Reads on until a page is not full, or until another read of the list has taken over. */
  async #readPages(request: FilterRequest, isCurrent: () => boolean): Promise<void> {
    const params = ParamLocalStorage.getAllParams();
    let rawRows: readonly FilterRow[] = [];
    for (let pageNumber = 1, known = 0; ; pageNumber++) {
      const page = await FilterListActionCreator.fetchFilterContentByPage({ ...request, pageNumber }, params);
      if (!isCurrent() || !page.ok || !page.result) return;
      const { content, rawContent, isFull } = page.result;
      if (!this.#hasColumnsOf(rawContent)) return;
      // A server that knows no pages answers each of them with the same rows.
      const hasMore = isFull && content.length > known;
      known = content.length;
      rawRows = [...rawRows, ...rawContent.FilterRow];
      if (hasMore && this.#isQuiet) this.#takeInPlace(content, rawRows);
      else this.#take(content, rawRows, { hasMore, isAnnounced: pageNumber === 1 || !hasMore });
      if (!hasMore) return;
    }
  }

  /** Begins the list anew when the office has changed its columns. */
  #hasColumnsOf({ Layout }: ListContent): boolean {
    const isSame = JSON.stringify(Layout) === JSON.stringify(this.layout);
    if (!isSame) void this.load();
    return isSame;
  }
  /** Takes the first pages of a list that is read again. The rows of the others stay until these have come. */
  #takeInPlace(rows: readonly FlatRow[], raw: readonly FilterRow[]): void {
    const read = new Set(raw.map(({ PrimaryKey }) => PrimaryKey));
    const isLeft = ({ PrimaryKey }: Pick<FilterRow, 'PrimaryKey'>): boolean => !read.has(PrimaryKey);
    const leftRaw = [...this.rawRows.values()].filter(isLeft);
    this.#take([...rows, ...this.rows.filter(isLeft)], [...raw, ...leftRaw], { isAnnounced: false });
  }
  #take(
    rows: readonly FlatRow[],
    raw: readonly FilterRow[],
    { hasMore = false, isAnnounced = true } = {},
  ): void {
    this.#subFilterId = currentSubFilterId(this.#filterGroupId);
    const found = FilterListStore.findRows(this.#filterGroupId, rows, this.searched);
    this.#set({
      rows: unchangedRows(this.rows, found),
      rawRows: new Map(unchangedRows(this.rawRows.values(), raw).map((row) => [row.PrimaryKey, row])),
      isLoading: false,
      isPaging: hasMore,
      hasError: false,
      isNotDownloaded: false,
      arrivals: this.arrivals + Number(isAnnounced),
    });
  }
  #takeHits(hits: readonly FlatRow[], searched: string): void {
    this.searched = searched.trim();
    // The cache has the rows of the last sub-filter until others come.
    this.#set({ rows: this.#areRowsOfOther ? [] : unchangedRows(this.rows, hits), isSearching: false });
  }
  /** Rows that could not be read again stay, but not under the name of another sub-filter. */
  #fail(): void {
    this.#set({
      isLoading: false,
      isPaging: false,
      hasError: true,
      isNotDownloaded: !ZelkUtils.isServerUsable(),
      ...(this.#areRowsOfOther && { rows: [] }),
    });
  }
  get #areRowsOfOther(): boolean {
    return this.#subFilterId !== currentSubFilterId(this.#filterGroupId);
  }

  #isOwn({ filterGroupId }: { readonly filterGroupId: string }): boolean {
    return StringUtils.equalsIgnoreCase(filterGroupId, this.#filterGroupId);
  }
  #set(state: Partial<FilterRows>): void {
    Object.assign(this, state);
    this.changed();
  }
}
