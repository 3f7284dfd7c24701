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

/** The fields of a form whose input is wrong, for a summary. */
class FieldValidation extends Store<Events> {
  readonly #state = this.hold(() => ({
    /** One for each column, in the order in which they were found. */
    errors: [] as readonly FieldError[],
  }));

  /** Gives the fields with errors in the order of the form; those without a place come last. */
  getFieldWithErrors(): FieldError[] {
    const place = ({ index }: FieldError): number => index ?? Number.MAX_SAFE_INTEGER;
    return this.#state.errors.toSorted((a, b) => place(a) - place(b));
  }

  protected override readonly handlers: ActionHandlers = {
    ADD_FIELD_WITH_ERROR: (error) => {
      if (!error.columnName) return;
      const at = this.#state.errors.findIndex(({ columnName }) => columnName === error.columnName);
      this.#set(
        'ADD_FIELD_WITH_ERROR',
        at < 0 ? [...this.#state.errors, error] : this.#state.errors.with(at, error),
      );
    },
    REMOVE_FIELD_WITH_ERROR: ({ columnName }) => {
      if (!columnName) return;
      const others = this.#state.errors.filter((error) => error.columnName !== columnName);
      this.#set('REMOVE_FIELD_WITH_ERROR', others);
    },
    CLEAR_FIELDS_WITH_ERRORS: () => this.#set('CLEAR_FIELDS_WITH_ERRORS', []),
  };

  #set(event: keyof Events, errors: readonly FieldError[]): void {
    this.#state.set({ errors });
    this.emit(event, errors);
  }
}
export const FieldValidationStore = new FieldValidation();
