import type { FlatRows } from '../common/cache/filterRows';
import { keySet } from '../common/constants';
import type {
  FilterContentResponse,
  FilterGroupMetadata,
  FilterLayoutResponse,
  FilterRow,
} from '../common/records/lists';
import type { EntityRecord } from '../common/records/uploads';
import { FilterLayoutLocalStorage } from '../common/storage/FilterLayoutLocalStorage';
import type { ActionHandlers } from './handlers';
import { Store } from './Store';

/** `content` is what the local cache gives back once it has the rows. */
type Content = { filterGroupId: string; content: FlatRows; rawContent: FilterContentResponse };
type Columns = { filterGroupId: string; layout: FilterLayoutResponse; metadata: FilterGroupMetadata };

declare module '../common/dispatch/ActionData' {
  interface ActionData {
    FETCH_FILTER_LAYOUT_AND_META_DATA_DONE: Columns;
    FETCH_FILTER_LAYOUT_AND_METADATA_FAILED: { error: unknown };
    FETCH_FILTER_CONTENT_DONE: Content;
    FETCH_FILTER_CONTENT_FAILED: { error: unknown };
    /** `content` has the rows of all pages so far, `rawContent` those of this one. */
    FETCH_FILTER_CONTENT_BY_PAGE_DONE: Content & { pageNumber: number; pageSize: number };
    FETCH_FILTER_CONTENT_BY_PAGE_FAILED: { error: unknown };
    /** Null when the codes could not be read. */
    FETCH_FILTER_CODE_GROUP_DONE: {
      codeGroups: Readonly<Record<string, readonly EntityRecord[]>> | null;
      usePaging: FilterGroupMetadata['UsePaging'];
      subFilterList: FilterGroupMetadata['SubFilterList'];
    };
    FILTER_FILTER_CONTENT: { filterGroupId: string; content: FlatRows; searchString: string };
    SET_FILTERLIST_SELECTED_ITEM: EntityRecord | null;
    EMPTY_MESSAGE_REFRESH_FILTER: undefined;
    EMPTY_MESSAGE_RESET_SEARCH_FILTER: undefined;
  }
}

export interface CurrentSubfilter {
  readonly filterGroupId?: string;
  readonly subFilterId?: string;
  readonly headerValue?: string;
}

/** The server-defined list that is shown. Its columns lie in local storage, its rows in the local cache. */
class FilterLists extends Store {
  readonly events = keySet(
    'LAYOUT_AND_METADATA_FETCHED',
    'CONTENT_FETCHED',
    'CONTENT_FETCH_FAILED',
    'CONTENT_PAGE_FETCHED',
    'CONTENT_PAGE_FETCH_FAILED',
    'CONTENT_FILTERED',
    'CODE_GROUPS_FETCHED',
    'INITIAL_CONTENT_RETRIEVED',
    'SELECTED_ITEM_CHANGED',
    'SUBFILTER_CHANGED',
    'REFRESH_FILTER',
    'RESET_SEARCH_BAR',
  );
  #selectedItem: EntityRecord | null = null;
  #subfilter: CurrentSubfilter = {};
  #agenda: { rows: readonly FilterRow[] | null; layout: FilterLayoutResponse | null } = {
    rows: null,
    layout: null,
  };

  getLayout(filterGroupId: string): FilterLayoutResponse | undefined {
    return FilterLayoutLocalStorage(filterGroupId).get().layout;
  }
  getMetaData(filterGroupId: string): FilterGroupMetadata | undefined {
    return FilterLayoutLocalStorage(filterGroupId).get().metadata;
  }
  getSubFilterList(filterGroupId: string): FilterGroupMetadata['SubFilterList'] | null {
    return this.getMetaData(filterGroupId)?.SubFilterList ?? null;
  }

  /** One for all lists. */
  getSubFilterData(): CurrentSubfilter {
    return this.#subfilter;
  }
  setCurrentSubfilter({ filterGroupId, subFilterId, headerValue }: CurrentSubfilter): void {
    this.#subfilter = { filterGroupId, subFilterId, headerValue };
    this.emit(this.events.SUBFILTER_CHANGED);
  }
  getSelectedItem(): EntityRecord | null {
    return this.#selectedItem;
  }
  /** The list says so itself. */
  isInitialContentRetrieved(): boolean {
    this.emit(this.events.INITIAL_CONTENT_RETRIEVED);
    return true;
  }

  /** The agenda's rows, for lists that show something of their assignments. */
  saveCalendarFilter(rows: readonly FilterRow[] | null, layout: FilterLayoutResponse | null): void {
    this.#agenda = { rows, layout };
  }
  getCalendarFilterData(): readonly FilterRow[] | null {
    return this.#agenda.rows;
  }
  getCalendarFilterLayout(): FilterLayoutResponse | null {
    return this.#agenda.layout;
  }

  /** Another list is opened. The agenda stays known. */
  clearAll(): void {
    this.#subfilter = {};
  }

  protected override readonly handlers: ActionHandlers = {
    FETCH_FILTER_LAYOUT_AND_META_DATA_DONE: this.#say('LAYOUT_AND_METADATA_FETCHED'),
    FETCH_FILTER_LAYOUT_AND_METADATA_FAILED: () => {
      this.emit(this.events.LAYOUT_AND_METADATA_FETCHED, null);
    },
    FETCH_FILTER_CONTENT_DONE: this.#say('CONTENT_FETCHED'),
    FETCH_FILTER_CONTENT_FAILED: this.#say('CONTENT_FETCH_FAILED'),
    FETCH_FILTER_CONTENT_BY_PAGE_DONE: this.#say('CONTENT_PAGE_FETCHED'),
    FETCH_FILTER_CONTENT_BY_PAGE_FAILED: this.#say('CONTENT_PAGE_FETCH_FAILED'),
    FETCH_FILTER_CODE_GROUP_DONE: this.#say('CODE_GROUPS_FETCHED'),
    FILTER_FILTER_CONTENT: this.#say('CONTENT_FILTERED'),
    SET_FILTERLIST_SELECTED_ITEM: (item) => {
      this.#selectedItem = item;
      this.emit(this.events.SELECTED_ITEM_CHANGED, item);
    },
    EMPTY_MESSAGE_REFRESH_FILTER: this.#say('REFRESH_FILTER'),
    EMPTY_MESSAGE_RESET_SEARCH_FILTER: this.#say('RESET_SEARCH_BAR'),
  };

  #say(event: keyof FilterLists['events']) {
    return (data: unknown): void => {
      this.emit(event, data);
    };
  }
}
export const FilterListStore = new FilterLists();
