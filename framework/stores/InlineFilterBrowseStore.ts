/*
 * Turns the two outcomes of fetching an inline list's layout and content into events that carry
 * nothing but the list's id. The store has no state of its own: layout and metadata are read from
 * local storage at each call. A listener that asks for them on the success event therefore finds
 * what has been stored by then.
 */
import type { FilterGroupMetadata, FilterLayoutResponse } from '../common/records/lists';
import { FilterLayoutLocalStorage } from '../common/storage/FilterLayoutLocalStorage';
import { type ActionHandlers, Store } from './Store';

declare module '../common/dispatch/ActionData' {
  interface ActionData {
    FETCH_IN_LINE_FILTER_BROWSE_LAYOUT_AND_CONTENT_DONE: { filterGroupId: string };
    FETCH_IN_LINE_FILTER_BROWSE_LAYOUT_AND_CONTENT_FAILED: { filterGroupId: string; error: unknown };
  }
}

interface Events {
  LAYOUT_AND_META_DATA_FETCHED: { filterGroupId: string };
  FAILED_FETCHING_LAYOUT_AND_META_DATA: { filterGroupId: string };
}

type Unheard = 'FAILED_FETCHING_LAYOUT_AND_META_DATA' | 'LAYOUT_AND_META_DATA_FETCHED';

/** The lists from which the form's fields take their values. Their columns lie in local storage. */
class InlineFilterBrowse extends Store<Events, Unheard> {
  protected override readonly handlers: ActionHandlers = {
    FETCH_IN_LINE_FILTER_BROWSE_LAYOUT_AND_CONTENT_DONE: ({ filterGroupId }) => {
      this.emit('LAYOUT_AND_META_DATA_FETCHED', { filterGroupId });
    },
    // The error is left out of the event; listeners learn only which list failed.
    FETCH_IN_LINE_FILTER_BROWSE_LAYOUT_AND_CONTENT_FAILED: ({ filterGroupId }) => {
      this.emit('FAILED_FETCHING_LAYOUT_AND_META_DATA', { filterGroupId });
    },
  };

  // This app uses nothing of what follows.
  getLayout(filterGroupId: string): FilterLayoutResponse | undefined {
    return FilterLayoutLocalStorage(filterGroupId).get().layout;
  }
  getMetadata(filterGroupId: string): FilterGroupMetadata | undefined {
    return FilterLayoutLocalStorage(filterGroupId).get().metadata;
  }
  getSubFilterList(filterGroupId: string): FilterGroupMetadata['SubFilterList'] | null {
    // Null covers both cases: no metadata is stored for the list, or it names no subfilters.
    return this.getMetadata(filterGroupId)?.SubFilterList ?? null;
  }
}
export const InlineFilterBrowseStore = new InlineFilterBrowse();
