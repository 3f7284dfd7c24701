/*
 * Keeps one list of earlier operations and answers dispatched actions with events. What arrives
 * may lack nearly everything but its key, so `complete` fills the gaps before anything reaches the
 * state; sorting, searching and the card texts rely on that and check for no nulls. Sorting
 * replaces the kept list, while a search only sends out its matches, so the next search starts
 * again from all entries. The list handlers write the state first and emit afterwards, because the
 * events carry the list as it then stands.
 */
import { DateUtils } from '../common/dates/DateUtils';
import { findItems } from '../common/utils/findItems';
import { StringUtils } from '../common/utils/StringUtils';
import { type ActionHandlers, type Relayed, Store } from './Store';

export interface HistoryField {
  /** Text key of its label. */
  readonly StringKey: string;
  readonly Value: string;
}
export interface HistoryNote {
  readonly TextBlock: string;
  readonly TextLines: readonly string[];
}
/**
 * `OperationNotes` has to satisfy both halves of the intersection, which is why the record's value
 * type admits notes as well as plain fields.
 */
type Fields = { readonly OperationNotes?: readonly HistoryNote[] } & Readonly<
  Record<string, HistoryField | readonly HistoryNote[] | undefined>
>;
/** An earlier operation on a piece of equipment. */
export interface HistoryEntry {
  readonly PrimaryKey: string;
  readonly EquipmentID: string | null;
  /** The order's date, in epoch ms. */
  readonly OrderDATE: number;
  readonly OrderNumber: string;
  readonly OperationNumber: string;
  readonly MappedHistoryData: Fields;
}
/**
 * Only the key is certain. Each other member may be absent or null until `complete` has run.
 */
type Received = Pick<HistoryEntry, 'PrimaryKey'> & {
  readonly [F in keyof HistoryEntry]?: HistoryEntry[F] | null;
};

declare module '../common/dispatch/ActionData' {
  interface ActionData {
    LIST_BY_EQUIPMENTID_SUCCESS: readonly Received[] | null | undefined;
    LIST_BY_EQUIPMENTID_FAILED: undefined;
    /** Whether the latest come first. */
    SORT_LIST: boolean;
    SEARCH_LIST: string;
    SERVICE_ERROR_REPORT_SUCCESS: unknown;
    SERVICE_ERROR_REPORT_FAILED: undefined;
  }
}

/**
 * A guard of its own, since `Array.isArray` alone does not take a readonly array out of the union
 * in the other branch.
 */
const isNotes = (field: Fields[string]): field is readonly HistoryNote[] => Array.isArray(field);

/**
 * A null or absent field becomes two empty texts. `??` keeps a zero, so a `Value` that arrives as
 * the number 0 ends up as "0".
 */
const completeField = (field: Partial<HistoryField> | null | undefined): HistoryField => ({
  StringKey: field?.StringKey ?? '',
  Value: String(field?.Value ?? ''),
});
function complete({ MappedHistoryData, ...entry }: Received): HistoryEntry {
  const fields = Object.entries(MappedHistoryData ?? {}).map(([name, field]) => [
    name,
    isNotes(field) ? field : completeField(field),
  ]);
  // The spread comes first so that the completed values overwrite nulls. `||` turns a NaN date
  // into 0 as well, which keeps the subtraction in the sort a real number.
  return {
    ...entry,
    EquipmentID: entry.EquipmentID ?? null,
    OrderDATE: entry.OrderDATE || 0,
    OrderNumber: entry.OrderNumber ?? '',
    OperationNumber: entry.OperationNumber ?? '',
    MappedHistoryData: Object.fromEntries(fields),
  };
}
/** "4711-20", or what there is of it. */
const concatNumbers = (orderNumber: string, operationNumber: string): string =>
  [orderNumber, operationNumber].filter((part) => part !== '').join('-');
/**
 * Heads the card and also breaks ties between equal dates in the sort.
 */
const labelOf = (entry: HistoryEntry): string => concatNumbers(entry.OrderNumber, entry.OperationNumber);
const LONG_DATE = 2;
/** What stands on an entry's card. */
export function historyTexts(entry: HistoryEntry): string[] {
  // A missing field, or one that holds notes, gives an empty text but keeps its place: "A",
  // nothing and "C" are joined to "A -  - C".
  const facts = ['Service', 'ProductStructureType', 'Facility'].map((name) => {
    const field = entry.MappedHistoryData[name];
    return field && !isNotes(field) ? field.Value : '';
  });
  const date = DateUtils.utcDateTimeToLocalDateTime(entry.OrderDATE, LONG_DATE);
  return [labelOf(entry), facts.join(' - '), String(date || '')];
}

interface Events
  extends Relayed<
    'LIST_BY_EQUIPMENTID_FAILED' | 'SERVICE_ERROR_REPORT_SUCCESS' | 'SERVICE_ERROR_REPORT_FAILED'
  > {
  LIST_BY_EQUIPMENTID_SUCCESS: readonly HistoryEntry[];
  SORT_LIST: readonly HistoryEntry[];
  SEARCH_LIST: readonly HistoryEntry[];
}

type Unheard = 'SERVICE_ERROR_REPORT_FAILED' | 'SERVICE_ERROR_REPORT_SUCCESS';

class EquipmentServiceHistory extends Store<Events, Unheard> {
  readonly #state = this.hold(() => ({
    /** Set on the way back to a form that then opens without its left panel. */
    isFromEquipmentServiceHistory: false,
    list: [] as readonly HistoryEntry[],
  }));

  get isFromEquipmentServiceHistory(): boolean {
    return this.#state.isFromEquipmentServiceHistory;
  }
  setIsFromEquipmentServiceHistory(flag: boolean): void {
    this.#state.set({ isFromEquipmentServiceHistory: flag });
  }

  get equipmentServiceHistoryList(): readonly HistoryEntry[] {
    return this.#state.list;
  }
  /** Keeps the list, with empty values for what its entries lack. */
  setEquipmentServiceHistoryList(list: readonly Received[]): void {
    // Builds a new array of new entries, so the received ones stay as they were.
    this.#state.set({ list: list.map(complete) });
  }

  protected override readonly handlers: ActionHandlers = {
    LIST_BY_EQUIPMENTID_SUCCESS: (list) => {
      // A success without a list counts as a failure and leaves the kept list alone. An empty
      // array is a proper result and does replace it.
      if (!list) return this.emit('LIST_BY_EQUIPMENTID_FAILED');
      this.setEquipmentServiceHistoryList(list);
      this.emit('LIST_BY_EQUIPMENTID_SUCCESS', this.#state.list);
    },
    LIST_BY_EQUIPMENTID_FAILED: () => this.emit('LIST_BY_EQUIPMENTID_FAILED'),
    SORT_LIST: (isDescending) => {
      // Equal dates give a difference of 0, which is falsy, so the label decides: on the same day
      // 4711-10 stands before 4711-20.
      const ascending = this.#state.list.toSorted(
        (a, b) => a.OrderDATE - b.OrderDATE || labelOf(a).localeCompare(labelOf(b)),
      );
      // `toSorted` has made a fresh array, so reversing in place does not disturb a list handed
      // out earlier. Ties are reversed too: 4711-20 then comes before 4711-10.
      this.#state.set({ list: isDescending ? ascending.reverse() : ascending });
      this.emit('SORT_LIST', this.#state.list);
    },
    // Searches the same texts that the card shows, so a hit can be seen on the card.
    SEARCH_LIST: (text) => this.emit('SEARCH_LIST', findItems(this.#state.list, text, historyTexts)),
    SERVICE_ERROR_REPORT_SUCCESS: (report) => {
      // An empty report is announced as a failure, so listeners to the success event need not test
      // for it.
      if (StringUtils.isEmpty(report)) this.emit('SERVICE_ERROR_REPORT_FAILED');
      else this.emit('SERVICE_ERROR_REPORT_SUCCESS', report);
    },
    SERVICE_ERROR_REPORT_FAILED: () => this.emit('SERVICE_ERROR_REPORT_FAILED'),
  };

  // This app uses nothing of what follows.

  concatWorkOrderOperationNumber(orderNumber: string, operationNumber: string): string {
    return concatNumbers(orderNumber, operationNumber);
  }
  /** The equipment's id in upper case. */
  get equipmentID(): string | null {
    // Takes the first entry that has an id and passes over null and empty ones; null when no entry
    // has any.
    return this.#state.list.find((entry) => entry.EquipmentID)?.EquipmentID?.toUpperCase() ?? null;
  }
  getEquipmentServiceHistoryById(primaryKey: string): HistoryEntry | undefined {
    return this.#state.list.find((entry) => entry.PrimaryKey === primaryKey);
  }
  getServiceHistoryOperationNotesById(primaryKey: string): readonly HistoryNote[] | undefined {
    return this.getEquipmentServiceHistoryById(primaryKey)?.MappedHistoryData.OperationNotes;
  }
}
export const EquipmentServiceHistoryStore = new EquipmentServiceHistory();
