import { keySet } from '../common/constants';
import { type ActionHandlers, relay } from './handlers';
import { Store } from './Store';

declare module '../common/dispatch/ActionData' {
  interface ActionData {
    SAVE_AS_CACHE: undefined;
    SAVE_AND_SUBMIT: undefined;
    CONTINUE_REPORT_TIME: undefined;
    GO_BACK_TO_LIST: undefined;
    SHOW_SIGNATURE_DIALOG: unknown;
    SHOW_VIEW_DOCUMENT_DIALOG: undefined;
  }
}

/** Tells the detail screen's header which of its buttons was pressed elsewhere. */
class DetailActions extends Store {
  readonly events = keySet(
    'SAVE_AS_CACHE',
    'SAVE_AND_SUBMIT',
    'CONTINUE_REPORT_TIME',
    'GO_BACK_TO_LIST',
    'SHOW_SIGNATURE_DIALOG',
    'SHOW_VIEW_DOCUMENT_DIALOG',
  );
  protected override readonly handlers: ActionHandlers = relay(this, ...Object.values(this.events));
}
export const DetailActionStore = new DetailActions();
