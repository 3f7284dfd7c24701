import { Store } from '../Store';
import type { DetailEvents, UnheardDetailEvents } from './DetailEvents';

/** What the screens around the form leave there for each other. It outlives the form: the next screen reads it. */
export abstract class FormNotes extends Store<DetailEvents, UnheardDetailEvents> {
  readonly #state = this.hold(() => ({
    showEditButton: false,
    responseMessage: '',
    isOrderHeadUpdated: false,
    // After one of these three, the list behind the form has to be read again.
    wasSaved: false,
    wasDeleted: false,
    wasCancelled: false,
  }));

  /** Why the server refused the transaction that is open for correction. */
  getResponseMessage(): string {
    return this.#state.responseMessage;
  }
  setResponseMessage(text: string | null | undefined): void {
    this.#state.set({ responseMessage: text ?? '' });
  }

  getOrderHeadUpdated(): boolean {
    return this.#state.isOrderHeadUpdated;
  }
  setOrderHeadUpdated(flag: boolean): void {
    this.#state.set({ isOrderHeadUpdated: flag });
  }

  // This app uses nothing of what follows.
  setUnsavedChangesValue(flag: boolean): void {
    this.emit('SET_UNSAVED_CHANGES', flag);
  }

  getShowEditButton(): boolean {
    return this.#state.showEditButton;
  }
  setShowEditButton(flag: boolean): void {
    this.#state.set({ showEditButton: flag });
    this.emit('SET_SHOW_EDIT_BUTTON');
  }

  getOnSavedChanges(): boolean {
    return this.#state.wasSaved;
  }
  setOnSavedChanges(flag: boolean): void {
    this.#state.set({ wasSaved: flag });
  }
  getOnDeleteChanges(): boolean {
    return this.#state.wasDeleted;
  }
  setOnDeleteChanges(flag: boolean): void {
    this.#state.set({ wasDeleted: flag });
  }
  getOnCancelChanges(): boolean {
    return this.#state.wasCancelled;
  }
  setOnCancelChanges(flag: boolean): void {
    this.#state.set({ wasCancelled: flag });
  }
}
