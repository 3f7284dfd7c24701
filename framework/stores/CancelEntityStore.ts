import { type ActionHandlers, type Relayed, Store } from './Store';

declare module '../common/dispatch/ActionData' {
  interface ActionData {
    /** Says whether a cancelled element had inspection values; an assignment comes without data. */
    CANCEL_ENTITY_SUCCESS: { IsInspection: boolean } | undefined;
    CANCEL_ENTITY_FAILED: undefined;
    REVERT_ENTITY_SUCCESS: undefined;
  }
}

type Events = Relayed<'CANCEL_ENTITY_SUCCESS' | 'CANCEL_ENTITY_FAILED' | 'REVERT_ENTITY_SUCCESS'>;

/** Announces what became of assignments that the server cancelled or replaced. */
class CancelEntity extends Store<Events> {
  readonly #state = this.hold(() => ({ isAssignmentPromptShown: false, isElementPromptShown: false }));

  protected override readonly handlers: ActionHandlers = this.relay(
    'CANCEL_ENTITY_SUCCESS',
    'CANCEL_ENTITY_FAILED',
    'REVERT_ENTITY_SUCCESS',
  );

  // This app uses nothing of what follows.

  /** Whether the technician has been told of the new version. */
  getNewVersionPromptShownServiceAssignment(): boolean {
    return this.#state.isAssignmentPromptShown;
  }
  setNewVersionPromptWasShownServiceAssignment(isShown: boolean): void {
    this.#state.set({ isAssignmentPromptShown: isShown });
  }
  getNewVersionPromptShownServiceAssignmentElement(): boolean {
    return this.#state.isElementPromptShown;
  }
  setNewVersionPromptWasShownServiceAssignmentElement(isShown: boolean): void {
    this.#state.set({ isElementPromptShown: isShown });
  }
}
export const CancelEntityStore = new CancelEntity();
