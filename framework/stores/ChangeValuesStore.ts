import type { EntityRecord } from '../common/records/uploads';
import { type ActionHandlers, type Relayed, Store } from './Store';

declare module '../common/dispatch/ActionData' {
  interface ActionData {
    CHANGE_VALUES_STARTED: undefined;
    /** The new values by column, without its table. */
    CHANGE_VALUES_FINISHED: EntityRecord;
    CHANGE_VALUES_FINISHED_WITH_ERRORS: unknown;
  }
}

type Events = Relayed<
  'CHANGE_VALUES_STARTED' | 'CHANGE_VALUES_FINISHED' | 'CHANGE_VALUES_FINISHED_WITH_ERRORS'
>;

/** Values that follow from a code that was chosen in the form. */
class ChangeValues extends Store<Events> {
  protected override readonly handlers: ActionHandlers = this.relay(
    'CHANGE_VALUES_STARTED',
    'CHANGE_VALUES_FINISHED',
    'CHANGE_VALUES_FINISHED_WITH_ERRORS',
  );
}
export const ChangeValuesStore = new ChangeValues();
