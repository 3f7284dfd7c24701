import type { FieldError } from '../common/records/dialogs';
import { type ActionHandlers, Store } from './Store';

declare module '../common/dispatch/ActionData' {
  interface ActionData {
    CLEAR_FIELDS_WITH_ERRORS: undefined;
  }
}

interface Events {
  ADD_FIELD_WITH_ERROR: readonly FieldError[];
  REMOVE_FIELD_WITH_ERROR: readonly FieldError[];
  CLEAR_FIELDS_WITH_ERRORS: readonly FieldError[];
}

type Unheard = 'ADD_FIELD_WITH_ERROR' | 'CLEAR_FIELDS_WITH_ERRORS' | 'REMOVE_FIELD_WITH_ERROR';

/** The fields of a form whose input is wrong, for a summary. */
class FieldValidation extends Store<Events, Unheard> {
  readonly #state = this.hold(() => ({
    /** One for each column, in the order in which they were found. */
    errors: [] as readonly FieldError[],
  }));

  isExisting(columnName: string): boolean {
    return this.#state.errors.some((error) => error.columnName === columnName);
  }
  setFieldWithErrors(error: FieldError): void {
    this.#state.set({ errors: [...this.#state.errors, error] });
  }
  /** The new error takes the place of its column's; without one nothing happens. */
  replaceExistingError(error: FieldError): void {
    const at = this.#state.errors.findIndex(({ columnName }) => columnName === error.columnName);
    if (at >= 0) this.#state.set({ errors: this.#state.errors.with(at, error) });
  }
  removeFieldWithErrors(columnName: string): void {
    this.#state.set({ errors: this.#state.errors.filter((error) => error.columnName !== columnName) });
  }

  protected override readonly handlers: ActionHandlers = {
    ADD_FIELD_WITH_ERROR: (error) => {
      if (!error.columnName) return;
      if (this.isExisting(error.columnName)) this.replaceExistingError(error);
      else this.setFieldWithErrors(error);
      this.emit('ADD_FIELD_WITH_ERROR', this.#state.errors);
    },
    REMOVE_FIELD_WITH_ERROR: ({ columnName }) => {
      if (!columnName) return;
      this.removeFieldWithErrors(columnName);
      this.emit('REMOVE_FIELD_WITH_ERROR', this.#state.errors);
    },
    CLEAR_FIELDS_WITH_ERRORS: () => {
      this.#state.reset();
      this.emit('CLEAR_FIELDS_WITH_ERRORS', this.#state.errors);
    },
  };

  // This app uses nothing of what follows.

  /** Gives the fields with errors in the order of the form; those without a place come last. */
  getFieldWithErrors(): FieldError[] {
    const place = ({ index }: FieldError): number => index ?? Number.MAX_SAFE_INTEGER;
    return this.#state.errors.toSorted((a, b) => place(a) - place(b));
  }
}
export const FieldValidationStore = new FieldValidation();
