import { typedEntries } from '../common/cache/typedEntries';
import type { EntityRecord, EntriesPlace, TypedEntries } from '../common/records/uploads';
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

/** What was entered for a task: a value, or what is wrong with one that cannot be saved. */
export interface TaskEdit extends TaskPlace {
  readonly value?: unknown;
  readonly error?: unknown;
}
type Edits = ByTask<TaskEdit>;

/** What earlier versions of the app have kept: the values of all tasks, and beside them what goes with each. */
interface OldEdits {
  readonly values: ByTask<unknown>;
  readonly elementIds: ByTask<string>;
  readonly resultIdentities: ByTask<string>;
  readonly sequenceNumbers: ByTask<number | string>;
  readonly errors: ByTask<unknown>;
}
function fromOld({ values, elementIds, resultIdentities, sequenceNumbers, errors }: OldEdits): Edits {
  const edits = Object.entries(values).map(([key, value]): [string, TaskEdit] => [
    key,
    {
      primaryKey: key,
      serviceAssignmentElementID: elementIds[key] ?? '',
      resultIdentity: resultIdentities[key] ?? '',
      sequenceNumber: sequenceNumbers[key] ?? '',
      value,
      ...(errors[key] !== undefined && { error: errors[key] }),
    },
  ]);
  return Object.fromEntries(edits);
}
/** Gives the kept edits. Where the list is no list of tasks, the entries of its rows lie in the same place. */
function readEdits(place: EntriesPlace): Edits {
  const kept = typedEntries.read<Edits>(place) ?? {};
  if ('values' in kept) return fromOld(kept as unknown as OldEdits);
  return Object.fromEntries(Object.entries(kept).filter(([, edit]) => 'resultIdentity' in edit));
}

const NOWHERE: EntriesPlace = [null];

/** Edits in the lists of inspection tasks, until they are saved. */
class InspectionTasks extends Store<Events, Unheard> {
  readonly #state = this.hold(() => ({
    units: null as readonly EntityRecord[] | null,
    place: NOWHERE,
    edits: {} as Edits,
  }));

  /** A list of the open record shows, with what was entered for its tasks and is not saved. */
  openList(filterGroupId: string): void {
    const place = DetailStore.placeOfList(filterGroupId);
    this.#state.set({ place, edits: readEdits(place) });
  }
  /** The list no longer shows, and nothing of it can be saved. What was entered stays with its record. */
  closeList(): void {
    this.#state.reset('place', 'edits');
  }
  #setEdits(edits: Edits): void {
    this.#state.set({ edits });
    const entered = Object.entries(edits).filter(([, edit]) => 'value' in edit);
    typedEntries.write(this.#state.place, Object.fromEntries(entered));
  }
  /** Gives what is kept of the task's edit, which ends once its value is written. */
  typedOf(key: string): TypedEntries {
    return { place: this.#state.place, entries: { [key]: this.#state.edits[key] } };
  }
  /** Gives the edits that a save has not written yet. What is typed while it runs makes others. */
  getUnwrittenEdits(written: ReadonlySet<TaskEdit> = new Set()): readonly TaskEdit[] {
    return Object.values(this.#state.edits).filter((edit) => !written.has(edit));
  }
  #each<Name extends keyof TaskEdit>(name: Name): ByTask<Required<TaskEdit>[Name]> {
    const given = Object.entries(this.#state.edits).filter(([, edit]) => 'value' in edit && name in edit);
    return Object.fromEntries(given.map(([key, edit]) => [key, edit[name] as Required<TaskEdit>[Name]]));
  }

  hasDataForUnitOfMeasure(): boolean {
    return this.#state.units !== null;
  }
  getMeasureDescription(key: string): unknown {
    return this.#state.units?.find((unit) => unit.PrimaryKey === key)?.GlobalCodeId;
  }

  /** The entered values by task. */
  getChangedInspectionItems(): ByTask<unknown> {
    return this.#each('value');
  }
  clearChangedInspectionItems(): void {
    this.#setEdits({});
  }

  /** Drops what was entered for these tasks, which the office has called off or replaced. */
  forgetTasks(keys: readonly string[]): void {
    this.#setEdits(keys.reduce(without, this.#state.edits));
  }

  /** The last value that cannot be saved. */
  getError(): { readonly key: string; readonly data: unknown } | null {
    const last = Object.values(this.#state.edits).findLast(({ error }) => error);
    return last ? { key: last.primaryKey, data: last.error } : null;
  }

  protected override readonly handlers: ActionHandlers = {
    FETCH_UNIT_OF_MEASURE_DATA_FROM_DB_DONE: (units) => {
      this.#state.set({ units });
      this.emit('FETCH_UNIT_OF_MEASURE_DATA_FROM_DB_DONE');
    },
    ON_CHECK_LIST_VALUE_SELECTED: ({ data, ...place }) => {
      this.#keep({ ...place, value: data.ExpectedValue });
      this.emit('ON_CHECK_LIST_VALUE_SELECTED', data);
    },
    ON_INSPECTION_ITEM_CHANGED: ({ reportValue: value, error, ...place }) => {
      const hasValue = value !== undefined && value !== null;
      if (hasValue || error)
        this.#keep({ ...place, ...(hasValue && { value }), ...(error ? { error } : {}) });
      else this.forgetTasks([place.primaryKey]);
      this.emit('ON_INSPECTION_ITEM_CHANGED');
    },
    ON_UPDATE_CHECK_LIST_CANCELLED: () => {
      this.clearChangedInspectionItems();
      this.emit('ON_UPDATE_CHECK_LIST_CANCELLED');
    },
    HAS_INVALID_VALUE: () => this.emit('HAS_INVALID_VALUE', this.getError()),
    ...this.relay('FETCH_CHECK_LIST_RESULT_VALUES_DONE', 'UPDATING_INSPECTION_ITEMS_DONE'),
  };

  #keep(edit: TaskEdit): void {
    this.#setEdits({ ...this.#state.edits, [edit.primaryKey]: edit });
  }

  // This app uses nothing of what follows.

  // These give what goes with each value, by task.
  getServiceAssignmentElementID(): ByTask<string> {
    return this.#each('serviceAssignmentElementID');
  }
  getServiceAssignmentResultIdentity(): ByTask<string> {
    return this.#each('resultIdentity');
  }
  getServiceAssignmentElementSequenceNumber(): ByTask<number | string> {
    return this.#each('sequenceNumber');
  }
  clearServiceAssignmentElementID(): void {
    const edits = Object.entries(this.#state.edits);
    this.#state.set({
      edits: Object.fromEntries(
        edits.map(([key, edit]) => [key, { ...edit, serviceAssignmentElementID: '' }]),
      ),
    });
  }
}
export const InspectionTaskStore = new InspectionTasks();
