import { type EntriesPlace, typedEntries } from '../common/cache/typedEntries';
import type { EntityRecord } from '../common/records/uploads';
import { DetailStore } from './DetailStore';
import { type ActionHandlers, type Relayed, Store } from './Store';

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
    /** A task was edited. Without a value it is as it was before. */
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

interface Events
  extends Relayed<
    | 'FETCH_CHECK_LIST_RESULT_VALUES_DONE'
    | 'UPDATING_INSPECTION_ITEMS_DONE'
    | 'ON_UPDATE_CHECK_LIST_CANCELLED'
  > {
  ON_CHECK_LIST_VALUE_SELECTED: EntityRecord;
  HAS_INVALID_VALUE: { readonly key: string; readonly data: unknown } | null;
  FETCH_UNIT_OF_MEASURE_DATA_FROM_DB_DONE: undefined;
  ON_INSPECTION_ITEM_CHANGED: undefined;
}

type Unheard =
  | 'FETCH_CHECK_LIST_RESULT_VALUES_DONE'
  | 'FETCH_UNIT_OF_MEASURE_DATA_FROM_DB_DONE'
  | 'HAS_INVALID_VALUE'
  | 'ON_CHECK_LIST_VALUE_SELECTED'
  | 'ON_INSPECTION_ITEM_CHANGED'
  | 'ON_UPDATE_CHECK_LIST_CANCELLED';

const noEdits = () => ({
  values: {} as ByTask<unknown>,
  elementIds: {} as ByTask<string>,
  resultIdentities: {} as ByTask<string>,
  sequenceNumbers: {} as ByTask<number | string>,
  errors: {} as ByTask<unknown>,
});
type Edits = ReturnType<typeof noEdits>;
const NOWHERE: EntriesPlace = [null];

/** Edits in the lists of inspection tasks, until they are saved. */
class InspectionTasks extends Store<Events, Unheard> {
  readonly #state = this.hold(() => ({
    units: null as readonly EntityRecord[] | null,
    place: NOWHERE,
    ...noEdits(),
  }));

  /** A list of the open record shows, with what was entered for its tasks and is not saved. */
  openList(filterGroupId: string): void {
    const place = DetailStore.placeOfList(filterGroupId);
    this.#state.set({ place, ...noEdits(), ...typedEntries.read<Edits>(place) });
  }
  /** The list no longer shows, and nothing of it can be saved. What was entered stays with its record. */
  closeList(): void {
    this.#state.set({ place: NOWHERE, ...noEdits() });
  }
  #setEdits(edits: Partial<Edits>): void {
    this.#state.set(edits);
    const { place, values, elementIds, resultIdentities, sequenceNumbers, errors } = this.#state;
    const hasEdits = Object.keys(values).length > 0;
    typedEntries.write(
      place,
      hasEdits ? { values, elementIds, resultIdentities, sequenceNumbers, errors } : {},
    );
  }

  hasDataForUnitOfMeasure(): boolean {
    return this.#state.units !== null;
  }
  getMeasureDescription(key: string): unknown {
    return this.#state.units?.find((unit) => unit.PrimaryKey === key)?.GlobalCodeId;
  }

  // The getters below give their values by the primary key of the task.
  getChangedInspectionItems(): ByTask<unknown> {
    return this.#state.values;
  }
  getServiceAssignmentElementID(): ByTask<string> {
    return this.#state.elementIds;
  }
  getServiceAssignmentResultIdentity(): ByTask<string> {
    return this.#state.resultIdentities;
  }
  getServiceAssignmentElementSequenceNumber(): ByTask<number | string> {
    return this.#state.sequenceNumbers;
  }
  clearChangedInspectionItems(): void {
    this.#setEdits({ values: {}, errors: {} });
  }

  /** Drops what was entered for these tasks, which the office has called off or replaced. */
  forgetTasks(keys: readonly string[]): void {
    for (const key of keys) this.#drop(key);
  }

  /** The last value that cannot be saved. */
  getError(): { readonly key: string; readonly data: unknown } | null {
    const [key, data] = Object.entries(this.#state.errors).at(-1) ?? [];
    return key === undefined ? null : { key, data };
  }

  protected override readonly handlers: ActionHandlers = {
    FETCH_UNIT_OF_MEASURE_DATA_FROM_DB_DONE: (units) => {
      this.#state.set({ units });
      this.emit('FETCH_UNIT_OF_MEASURE_DATA_FROM_DB_DONE');
    },
    ON_CHECK_LIST_VALUE_SELECTED: ({ data, ...place }) => {
      this.#keep(place, data.ExpectedValue);
      this.emit('ON_CHECK_LIST_VALUE_SELECTED', data);
    },
    ON_INSPECTION_ITEM_CHANGED: ({ reportValue, error, ...place }) => {
      const key = place.primaryKey;
      if (reportValue === undefined || reportValue === null) this.#drop(key);
      else this.#keep(place, reportValue);
      const others = without(this.#state.errors, key);
      this.#setEdits({ errors: error ? { ...others, [key]: error } : others });
      this.emit('ON_INSPECTION_ITEM_CHANGED');
    },
    ON_UPDATE_CHECK_LIST_CANCELLED: () => {
      this.clearChangedInspectionItems();
      this.emit('ON_UPDATE_CHECK_LIST_CANCELLED');
    },
    HAS_INVALID_VALUE: () => this.emit('HAS_INVALID_VALUE', this.getError()),
    ...this.relay('FETCH_CHECK_LIST_RESULT_VALUES_DONE', 'UPDATING_INSPECTION_ITEMS_DONE'),
  };

  #keep(place: TaskPlace, value: unknown): void {
    const key = place.primaryKey;
    this.#setEdits({
      values: { ...this.#state.values, [key]: value },
      elementIds: { ...this.#state.elementIds, [key]: place.serviceAssignmentElementID },
      resultIdentities: { ...this.#state.resultIdentities, [key]: place.resultIdentity },
      sequenceNumbers: { ...this.#state.sequenceNumbers, [key]: place.sequenceNumber },
    });
  }
  #drop(key: string): void {
    this.#setEdits({
      values: without(this.#state.values, key),
      elementIds: without(this.#state.elementIds, key),
      resultIdentities: without(this.#state.resultIdentities, key),
      sequenceNumbers: without(this.#state.sequenceNumbers, key),
      errors: without(this.#state.errors, key),
    });
  }

  // This app uses nothing of what follows.
  clearServiceAssignmentElementID(): void {
    this.#state.set({ elementIds: {} });
  }
}
export const InspectionTaskStore = new InspectionTasks();
