/*
 * Loads the definition of a server list and makes the page sources for searches in it. `load` has
 * to finish before `pagesFor` is of use, since a source keeps the layout and metadata it found
 * when it was made. Each search needs a source of its own; the reads of a source do not touch the
 * state of the model.
 */
import { LoggerUtils } from '../../../common/device/LoggerUtils';
import { FilterUtils } from '../../../common/lists/FilterUtils';
import type { FilterGroupMetadata, FilterLayoutResponse, FilterRow } from '../../../common/records/lists';
import { ParamLocalStorage } from '../../../common/storage/ParamLocalStorage';
import { BaseDataDbService } from '../../../services/basedata/BaseDataDbService';
import { FilterListService } from '../../../services/FilterListService';
import { rowsBy } from '../../../services/filterlists/rowsWithLayout';
import { ScreenModel } from '../../kit/follow';
import type { PageSource } from '../../kit/paging/PagedWindow';
import type { CodeGroups } from '../rowTypes';
import { onlinePages, PAGE_SIZE } from './onlinePages';
import { recordParameters } from './recordParameters';

export interface ListDefinition {
  readonly layout: FilterLayoutResponse;
  readonly metadata: FilterGroupMetadata;
  /**
   * Null when the layout has no codes, and also when their texts could not be read.
   */
  readonly codeGroups: CodeGroups | null;
}

/** Cards can do without the texts of their codes. */
async function codeGroupsOf(layout: FilterLayoutResponse): Promise<CodeGroups | null> {
  const ids = FilterUtils.getCodeGroupIDs(layout);
  return ids.length ? BaseDataDbService.fetchCodeGroupsFromDb(ids).catch(() => null) : null;
}

/** A list of the server from which one row is picked: first its definition, then the pages of each search. */
export class BrowsedList extends ScreenModel {
  readonly #filterGroupId: string;
  readonly #onLayoutRetrieved: (layout: FilterLayoutResponse) => void;
  #definition: ListDefinition | undefined;
  #hasError = false;

  constructor(filterGroupId: string, onLayoutRetrieved: (layout: FilterLayoutResponse) => void) {
    super();
    this.#filterGroupId = filterGroupId;
    this.#onLayoutRetrieved = onLayoutRetrieved;
  }

  get definition(): ListDefinition | undefined {
    return this.#definition;
  }
  get hasError(): boolean {
    return this.#hasError;
  }

  override start(): () => void {
    void this.load();
    // The model listens to nothing, so there is nothing to undo.
    return () => undefined;
  }

  async load(): Promise<void> {
    // Cleared and announced before the read, so a retry takes the old error off the screen. An
    // earlier definition stays until a new one replaces it.
    this.#hasError = false;
    this.changed();
    try {
      const [layout, metadata] = await FilterListService.getFilterLayoutAndMetaData(this.#filterGroupId);
      // The owner gets the layout before the code texts are awaited, thus earlier than
      // `definition` has it. If the callback throws, that counts as a failed load.
      this.#onLayoutRetrieved(layout);
      // Set in one step once the code texts are settled, so no reader sees a definition that still
      // waits for them.
      this.#definition = { layout, metadata, codeGroups: await codeGroupsOf(layout) };
    } catch (error) {
      LoggerUtils.error(`[OnlineFilterBrowseDisplay - onFetchLayoutFailed] ${error}`);
      this.#hasError = true;
    }
    this.changed();
  }

  /** `parameterColumns` names the columns of the open record that narrow the list. */
  pagesFor(searchString: string, parameterColumns: unknown): PageSource<FilterRow, unknown> {
    // Before the definition is loaded both are undefined, and `read` then gives no rows whatever
    // the server answers.
    const { layout, metadata } = this.#definition ?? {};
    // Only the first sub-filter of the list is used; without one the id is undefined.
    const list = { filterGroupId: this.#filterGroupId, filterId: metadata?.SubFilterList?.[0]?.FilterID };
    async function read(paging?: { isPaging: true; pageNumber: number; pageSize: number }) {
      // The search text may stand anywhere: "pump" is sent as `%pump%`, and an empty search as
      // `%%`. `SearchKey` comes last, so a record parameter of that name cannot replace it.
      const extra = { ...recordParameters(parameterColumns), SearchKey: `%${searchString}%` };
      // Read anew for each request, so a later page uses the parameters as they are by then.
      const params = ParamLocalStorage.getAllParams();
      const content = await FilterListService.getFilterContentAsPromise(
        { ...list, ...paging },
        params,
        true,
        extra,
      );
      return layout ? rowsBy(layout, content) : [];
    }
    if (metadata?.UsePaging === 1)
      return onlinePages((pageNumber) => read({ isPaging: true, pageNumber, pageSize: PAGE_SIZE }));

    // A list without pages comes whole: it is read once, and shown page by page all the same.
    let all: readonly FilterRow[] | undefined;
    // Pages count from 1, so page 2 starts at index `PAGE_SIZE`, and a page past the end is empty.
    // If the read fails, `all` stays undefined and the next request tries again.
    return onlinePages(async (page) => {
      all ??= await read();
      return all.slice((page - 1) * PAGE_SIZE, page * PAGE_SIZE);
    });
  }
}
