import { StringUtils } from '../common/utils/StringUtils';
import type { ActionHandlers } from './handlers';
import { Store } from './Store';

export interface HistoryField {
  /** Text key of its label. */
  readonly StringKey: string;
  readonly Value: string;
}
export interface HistoryNote {
  readonly TextBlock: string;
  readonly TextLines: readonly string[];
}
type Fields = { readonly OperationNotes?: readonly HistoryNote[] } & Readonly<
  Record<string, HistoryField | readonly HistoryNote[] | undefined>
>;
/** An earlier operation on a piece of equipment. */
export interface HistoryEntry {
  readonly PrimaryKey: string;
  readonly EquipmentID: string | null;
  /** Epoch ms. */
  readonly OrderDATE: number;
  readonly OrderNumber: string;
  readonly OperationNumber: string;
  readonly MappedHistoryData: Fields;
}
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

const SEARCHED = ['Facility', 'Service', 'ProductStructureType'];
const isNotes = (field: Fields[string]): field is readonly HistoryNote[] => Array.isArray(field);

const completeField = (field: Partial<HistoryField> | null | undefined): HistoryField => ({
  StringKey: field?.StringKey ?? '',
  Value: String(field?.Value ?? ''),
});
function complete({ MappedHistoryData, ...entry }: Received): HistoryEntry {
  const fields = Object.entries(MappedHistoryData ?? {}).map(([name, field]) => [
    name,
    isNotes(field) ? field : completeField(field),
  ]);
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
const labelOf = (entry: HistoryEntry): string =>
  [entry.OrderNumber, entry.OperationNumber].filter((part) => part !== '').join('-');

class EquipmentServiceHistory extends Store {
  /** Set on the way back to a form that then opens without its left panel. */
  isFromEquipmentServiceHistory = false;
  #list: readonly HistoryEntry[] = [];

  get equipmentServiceHistoryList(): readonly HistoryEntry[] {
    return this.#list;
  }
  /** In upper case. */
  get equipmentID(): string | null {
    return this.#list.find((entry) => entry.EquipmentID)?.EquipmentID?.toUpperCase() ?? null;
  }
  getEquipmentServiceHistoryById(primaryKey: string): HistoryEntry | undefined {
    return this.#list.find((entry) => entry.PrimaryKey === primaryKey);
  }
  getServiceHistoryOperationNotesById(primaryKey: string): readonly HistoryNote[] | undefined {
    return this.getEquipmentServiceHistoryById(primaryKey)?.MappedHistoryData.OperationNotes;
  }

  protected override readonly handlers: ActionHandlers = {
    LIST_BY_EQUIPMENTID_SUCCESS: (list) => {
      if (!list) return this.emitChange({ event: 'LIST_BY_EQUIPMENTID_FAILED' });
      this.#list = list.map(complete);
      this.emitChange({ event: 'LIST_BY_EQUIPMENTID_SUCCESS', data: this.#list });
    },
    LIST_BY_EQUIPMENTID_FAILED: () => this.emitChange({ event: 'LIST_BY_EQUIPMENTID_FAILED' }),
    SORT_LIST: (isDescending) => {
      const ascending = this.#list.toSorted(
        (a, b) => a.OrderDATE - b.OrderDATE || labelOf(a).localeCompare(labelOf(b)),
      );
      this.#list = isDescending ? ascending.reverse() : ascending;
      this.emitChange({ event: 'SORT_LIST', data: this.#list });
    },
    SEARCH_LIST: (text) => this.emitChange({ event: 'SEARCH_LIST', data: this.#search(text) }),
    SERVICE_ERROR_REPORT_SUCCESS: (report) => {
      const event = StringUtils.isEmpty(report)
        ? 'SERVICE_ERROR_REPORT_FAILED'
        : 'SERVICE_ERROR_REPORT_SUCCESS';
      this.emitChange({ event, data: report });
    },
    SERVICE_ERROR_REPORT_FAILED: () => this.emitChange({ event: 'SERVICE_ERROR_REPORT_FAILED' }),
  };

  #search(text: string): readonly HistoryEntry[] {
    const wanted = text.toLowerCase();
    return this.#list.filter((entry) => {
      const fields = SEARCHED.map((name) => entry.MappedHistoryData[name]);
      const texts = [labelOf(entry), ...fields.map((field) => (isNotes(field) ? '' : (field?.Value ?? '')))];
      return texts.some((one) => one.toLowerCase().includes(wanted));
    });
  }
}
export const EquipmentServiceHistoryStore = new EquipmentServiceHistory();
