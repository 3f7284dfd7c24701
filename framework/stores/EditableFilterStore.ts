import { keySet, TableIDs } from '../common/constants';
import { getValueFromFilterRow } from '../common/lists/rowValues';
import type { DialogDefinition } from '../common/records/dialogs';
import type { FilterLayoutResponse, FilterRow } from '../common/records/lists';
import { type ActionHandlers, relay } from './handlers';
import { Store } from './Store';

/** What a rule needs to know of the line that a row stands for. */
export interface LineInfo {
  readonly lineNumber: unknown;
  readonly productNumber: unknown;
  readonly miscCostForApproval: unknown;
  readonly miscCostStatus: unknown;
  readonly lineType: unknown;
  readonly issueMethod: unknown;
}
/** What was typed into a row. */
export interface RowReport extends Partial<LineInfo> {
  readonly primaryKey: string;
  /** "Table.Column" */
  readonly editableColumn: string;
  readonly reportValue: unknown;
  readonly rowLink?: string | null;
}
export interface EditedItem extends RowReport {
  /** By column: a cost has several inputs. `reportValue` is the last one. */
  readonly reportValues: Readonly<Record<string, unknown>>;
}

declare module '../common/dispatch/ActionData' {
  interface ActionData {
    ON_LIST_ITEM_CHANGED: RowReport;
    UPDATING_ITEMS_DONE: undefined;
    REFRESH_LIST: undefined;
  }
}

/** The child list whose rows are typed into: what was typed and is not saved yet, and which rows are wrong. */
class EditableFilter extends Store {
  readonly events = keySet(
    'ON_LIST_ITEM_CHANGED',
    'UPDATING_ITEMS_DONE',
    'REFRESH_LIST',
    'FETCH_DIALOG_FOR_INLINE_EDIT_DONE',
  );
  #dialog: DialogDefinition | null = null;
  #items: Readonly<Record<string, EditedItem>> = {};
  readonly #wrongRows = new Set<string>();
  /** Of the row that is being checked. */
  #isErrorEncountered = false;

  /** Of the list's records: says how an input is checked. */
  getDialog(): DialogDefinition | null {
    return this.#dialog;
  }

  /** By the row's primary key. */
  getEditedItems(): Readonly<Record<string, EditedItem>> {
    return this.#items;
  }
  deleteEditedItem(primaryKey: string): void {
    const { [primaryKey]: _, ...others } = this.#items;
    this.#items = others;
  }
  /** For the technician who does not want them saved. */
  clearEditedItems(): void {
    this.#items = {};
    this.initialize();
  }

  initialize(): void {
    this.#wrongRows.clear();
    this.#isErrorEncountered = false;
  }
  getIsErrorEncountered(): boolean {
    return this.#isErrorEncountered;
  }
  setIsErrorEncountered(flag: boolean): void {
    this.#isErrorEncountered = flag;
  }
  upsertLineInErrorList(primaryKey: string): void {
    this.#wrongRows.add(primaryKey);
  }
  deleteItemInErrorList(primaryKey: string): void {
    this.#wrongRows.delete(primaryKey);
  }
  isItemsContainsError(): boolean {
    return this.#wrongRows.size > 0;
  }

  /** None for a row that is no service line. */
  getLineInfo(
    layout: FilterLayoutResponse,
    row: FilterRow,
  ): (LineInfo & { lineStatus: unknown }) | undefined {
    const table = layout.MainTableID.toUpperCase();
    if (table !== TableIDs.ServiceLine && table !== TableIDs.ServiceMiscCostLine) return undefined;
    const costTable = table === TableIDs.ServiceLine ? 'ServiceLine' : 'ServiceMiscCostLine';
    const read = (column: string): unknown => getValueFromFilterRow(layout, row, column);
    return {
      lineNumber: read(`${costTable}.ServiceLineNumber`),
      productNumber: read('ServiceLine.ProductNo'),
      miscCostForApproval: read('ServiceMiscCostItem.MandatoryApprovalExpenses'),
      miscCostStatus: read(`${costTable}.MiscCostStatus`),
      lineType: read('ServiceLine.LineType'),
      issueMethod: read('ServiceLine.IssueMethod'),
      lineStatus: read('ServiceLine.LineStatus'),
    };
  }

  protected override readonly handlers: ActionHandlers = {
    ON_LIST_ITEM_CHANGED: (report) => {
      const { primaryKey, editableColumn, reportValue } = report;
      const reportValues = { ...this.#items[primaryKey]?.reportValues, [editableColumn]: reportValue };
      this.#items = { ...this.#items, [primaryKey]: { ...report, reportValues } };
      this.emit(this.events.ON_LIST_ITEM_CHANGED);
    },
    UPDATING_ITEMS_DONE: () => {
      this.clearEditedItems();
      this.emit(this.events.UPDATING_ITEMS_DONE);
    },
    ...relay(this, 'REFRESH_LIST'),
    FETCH_DIALOG_FOR_INLINE_EDIT_DONE: ({ dialog }) => {
      this.#dialog = dialog;
      this.emit(this.events.FETCH_DIALOG_FOR_INLINE_EDIT_DONE);
    },
    // The list is no longer shown, and nothing of it can be saved.
    REMOVE_EDITABLE_LIST: () => this.clearEditedItems(),
  };
}
export const EditableFilterStore = new EditableFilter();
