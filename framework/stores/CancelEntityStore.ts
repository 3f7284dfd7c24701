import { type ActionHandlers, announce } from './handlers';
import { Store } from './Store';

declare module '../common/dispatch/ActionData' {
  interface ActionData {
    /** Of an element: whether it had inspection values. Of an assignment: nothing. */
    CANCEL_ENTITY_SUCCESS: { IsInspection: boolean } | undefined;
    CANCEL_ENTITY_FAILED: undefined;
    REVERT_ENTITY_SUCCESS: undefined;
  }
}

/** Announces what became of assignments that the server cancelled or replaced. */
class CancelEntity extends Store {
  #isAssignmentPromptShown = false;
  #isElementPromptShown = false;

  /** Whether the technician has been told of the new version. */
  getNewVersionPromptShownServiceAssignment(): boolean {
    return this.#isAssignmentPromptShown;
  }
  setNewVersionPromptWasShownServiceAssignment(isShown: boolean): void {
    this.#isAssignmentPromptShown = isShown;
  }
  getNewVersionPromptShownServiceAssignmentElement(): boolean {
    return this.#isElementPromptShown;
  }
  setNewVersionPromptWasShownServiceAssignmentElement(isShown: boolean): void {
    this.#isElementPromptShown = isShown;
  }

  protected override readonly handlers: ActionHandlers = announce(
    this,
    'CANCEL_ENTITY_SUCCESS',
    'CANCEL_ENTITY_FAILED',
    'REVERT_ENTITY_SUCCESS',
  );
}
export const CancelEntityStore = new CancelEntity();
