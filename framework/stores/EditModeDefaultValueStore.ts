import { Store } from './Store';

/** Columns whose default value was worked out: it is not set again when the field is drawn again. */
class EditModeDefaultValues extends Store {
  readonly #state = this.hold(() => ({ evaluated: new Set<string>() }));

  /** Redraws nothing: fields call it while they are drawn. */
  addEvaluatedColumn(columnName: string): void {
    this.#state.evaluated.add(columnName);
  }
  isEvaluatedColumn(columnName: string): boolean {
    return this.#state.evaluated.has(columnName);
  }
  clear(): void {
    this.#state.reset();
  }
}
export const EditModeDefaultValueStore = new EditModeDefaultValues();
