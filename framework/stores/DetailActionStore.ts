/*
 * Passes dispatched actions on to listeners as events of the same name, and keeps no state of its
 * own. A listener therefore has nothing to read back here later.
 */
import { type ActionHandlers, type Relayed, Store } from './Store';

declare module '../common/dispatch/ActionData' {
  interface ActionData {
    SAVE_AS_CACHE: undefined;
    SAVE_AND_SUBMIT: undefined;
    CONTINUE_REPORT_TIME: undefined;
    GO_BACK_TO_LIST: undefined;
    /**
     * The one action here with data. It is typed unknown, so a listener has to narrow it before
     * use.
     */
    SHOW_SIGNATURE_DIALOG: unknown;
    SHOW_VIEW_DOCUMENT_DIALOG: undefined;
    ON_DETAIL_REFRESH: undefined;
    ON_EMPTY_MESSAGE_REFRESH: undefined;
  }
}

type Events = Relayed<
  | 'SAVE_AS_CACHE'
  | 'SAVE_AND_SUBMIT'
  | 'CONTINUE_REPORT_TIME'
  | 'GO_BACK_TO_LIST'
  | 'SHOW_SIGNATURE_DIALOG'
  | 'SHOW_VIEW_DOCUMENT_DIALOG'
  | 'ON_DETAIL_REFRESH'
  | 'ON_EMPTY_MESSAGE_REFRESH'
>;

type Unheard = 'CONTINUE_REPORT_TIME';

/** Tells the detail screen's header which of its buttons was pressed elsewhere. */
class DetailActions extends Store<Events, Unheard> {
  /**
   * The types alone relay nothing: a new action needs its name here as well as in Events and
   * ActionData.
   */
  protected override readonly handlers: ActionHandlers = this.relay(
    'SAVE_AS_CACHE',
    'SAVE_AND_SUBMIT',
    'CONTINUE_REPORT_TIME',
    'GO_BACK_TO_LIST',
    'SHOW_SIGNATURE_DIALOG',
    'SHOW_VIEW_DOCUMENT_DIALOG',
    'ON_DETAIL_REFRESH',
    'ON_EMPTY_MESSAGE_REFRESH',
  );
}
export const DetailActionStore = new DetailActions();
