import type { EntityRecord } from '../common/records/uploads';
import { type ActionHandlers, announce } from './handlers';
import { Store } from './Store';

declare module '../common/dispatch/ActionData' {
  interface ActionData {
    CHANGE_VALUES_STARTED: undefined;
    /** By column, without its table. */
    CHANGE_VALUES_FINISHED: EntityRecord;
    CHANGE_VALUES_FINISHED_WITH_ERRORS: unknown;
  }
}

/** Values that follow from a code that was chosen in the form. */
class ChangeValues extends Store {
  protected override readonly handlers: ActionHandlers = announce(
    this,
    'CHANGE_VALUES_STARTED',
    'CHANGE_VALUES_FINISHED',
    'CHANGE_VALUES_FINISHED_WITH_ERRORS',
  );
}
export const ChangeValuesStore = new ChangeValues();
