import { keySet } from '../common/constants';
import type { EntityRecord } from '../common/records/uploads';
import { type ActionHandlers, relay } from './handlers';
import { Store } from './Store';

/** What goes with an edited value when it is saved. */
interface TaskPlace {
  readonly primaryKey: string;
  readonly serviceAssignmentElementID: string;
  readonly resultIdentity: string;
  readonly sequenceNumber: number | string;
}
type ByTask<T> = Readonly<Record<string, T>>;

declare module '../common/dispatch/ActionData' {
  interface ActionData {
    FETCH_UNIT_OF_MEASURE_DATA_FROM_DB_DONE: readonly EntityRecord[];
    FETCH_CHECK_LIST_RESULT_VALUES_DONE: readonly EntityRecord[];
    ON_CHECK_LIST_VALUE_SELECTED: TaskPlace & { data: EntityRecord };
    /** Without a value the task is as it was before. */
    ON_INSPECTION_ITEM_CHANGED: TaskPlace & { reportValue?: unknown; error?: unknown };
    ON_UPDATE_CHECK_LIST_CANCELLED: undefined;
    UPDATING_INSPECTION_ITEMS_DONE: undefined;
    HAS_INVALID_VALUE: undefined;
  }
}

const without = <T>(map: ByTask<T>, key: string): ByTask<T> => {
  const { [key]: _, ...others } = map;
  return others;
};

/** Edits in the lists of inspection tasks, until they are saved. */
class InspectionTasks extends Store {
  readonly events = keySet(
    'FETCH_UNIT_OF_MEASURE_DATA_FROM_DB_DONE',
    'FETCH_CHECK_LIST_RESULT_VALUES_DONE',
    'ON_CHECK_LIST_VALUE_SELECTED',
    'ON_INSPECTION_ITEM_CHANGED',
    'UPDATING_INSPECTION_ITEMS_DONE',
    'ON_UPDATE_CHECK_LIST_CANCELLED',
    'HAS_INVALID_VALUE',
  );
  #units: readonly EntityRecord[] | null = null;
  #values: ByTask<unknown> = {};
  #elementIds: ByTask<string> = {};
  #resultIdentities: ByTask<string> = {};
  #sequenceNumbers: ByTask<number | string> = {};
  #invalid: { readonly key: string; readonly data: unknown } | null = null;

  hasDataForUnitOfMeasure(): boolean {
    return this.#units !== null;
  }
  getMeasureDescription(key: string): unknown {
    return this.#units?.find((unit) => unit.PrimaryKey === key)?.GlobalCodeId;
  }

  // By the primary key of the task.
  getChangedInspectionItems(): ByTask<unknown> {
    return this.#values;
  }
  getServiceAssignmentElementID(): ByTask<string> {
    return this.#elementIds;
  }
  getServiceAssignmentResultIdentity(): ByTask<string> {
    return this.#resultIdentities;
  }
  getServiceAssignmentElementSequenceNumber(): ByTask<number | string> {
    return this.#sequenceNumbers;
  }
  clearChangedInspectionItems(): void {
    this.#values = {};
  }
  clearServiceAssignmentElementID(): void {
    this.#elementIds = {};
  }

  /** The last value that cannot be saved. */
  getError(): { readonly key: string; readonly data: unknown } | null {
    return this.#invalid;
  }

  protected override readonly handlers: ActionHandlers = {
    FETCH_UNIT_OF_MEASURE_DATA_FROM_DB_DONE: (units) => {
      this.#units = units;
      this.emit(this.events.FETCH_UNIT_OF_MEASURE_DATA_FROM_DB_DONE);
    },
    ON_CHECK_LIST_VALUE_SELECTED: ({ data, ...place }) => {
      this.#keep(place, data.ExpectedValue);
      this.emit(this.events.ON_CHECK_LIST_VALUE_SELECTED, data);
    },
    ON_INSPECTION_ITEM_CHANGED: ({ reportValue, error, ...place }) => {
      const key = place.primaryKey;
      if (reportValue === undefined || reportValue === null) this.#drop(key);
      else this.#keep(place, reportValue);
      if (this.#invalid?.key === key) this.#invalid = null;
      if (error) this.#invalid = { key, data: error };
      this.emit(this.events.ON_INSPECTION_ITEM_CHANGED);
    },
    ON_UPDATE_CHECK_LIST_CANCELLED: () => {
      this.#values = {};
      this.#invalid = null;
      this.emit(this.events.ON_UPDATE_CHECK_LIST_CANCELLED);
    },
    HAS_INVALID_VALUE: () => this.emit(this.events.HAS_INVALID_VALUE, this.#invalid),
    ...relay(this, 'FETCH_CHECK_LIST_RESULT_VALUES_DONE', 'UPDATING_INSPECTION_ITEMS_DONE'),
  };

  #keep(place: TaskPlace, value: unknown): void {
    const key = place.primaryKey;
    this.#values = { ...this.#values, [key]: value };
    this.#elementIds = { ...this.#elementIds, [key]: place.serviceAssignmentElementID };
    this.#resultIdentities = { ...this.#resultIdentities, [key]: place.resultIdentity };
    this.#sequenceNumbers = { ...this.#sequenceNumbers, [key]: place.sequenceNumber };
  }
  #drop(key: string): void {
    this.#values = without(this.#values, key);
    this.#elementIds = without(this.#elementIds, key);
    this.#resultIdentities = without(this.#resultIdentities, key);
    this.#sequenceNumbers = without(this.#sequenceNumbers, key);
  }
}
export const InspectionTaskStore = new InspectionTasks();
