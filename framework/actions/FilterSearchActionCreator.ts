import { dispatch } from '../common/dispatch/CommonDispatcher';

declare module '../common/dispatch/ActionData' {
  interface ActionData {
    /** The text that is searched for. */
    TRIGGER_SEARCH: string;
  }
}

/** Serves search fields that do not know their list. */
export const FilterSearchActionCreator = {
  triggerSearch: (text: string): void => dispatch('TRIGGER_SEARCH', text),
};
