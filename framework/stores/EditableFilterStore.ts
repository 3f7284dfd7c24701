import { typedEntries } from '../common/cache/typedEntries';
import { TableIDs } from '../common/constants';
import { readingDate } from '../common/entities/readingDate';
import { getValueFromFilterRow } from '../common/lists/rowValues';
import type { DialogDefinition } from '../common/records/dialogs';
import type { FilterLayoutResponse, FilterRow } from '../common/records/lists';
import type { ColumnName } from '../common/records/tables';
import type { EntriesPlace, TypedEntries } from '../common/records/uploads';
import { StringUtils } from '../common/utils/StringUtils';
import { DetailStore } from './DetailStore';
import { type ActionHandlers, type Relayed, Store } from './Store';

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
  /** What the row is called on its card. */
  readonly name?: string;
  /** The row as it was when the value was typed. A list that is read again may lack it. */
  readonly row?: FilterRow;
  /** "Table.Column" */
  readonly editableColumn: string;
  readonly reportValue: unknown;
  /** The text as it stands in the input; absent for a value that the row only proposes. */
  readonly typedText?: string;
  readonly rowLink?: string | null;
}
export interface EditedItem extends RowReport {
  /** The typed values by column, a reading's with its date: a cost has several inputs. `reportValue` is the last one. */
  readonly reportValues: Readonly<Record<string, unknown>>;
  /** The texts of the inputs by column, for a row that a search hides and shows again. */
  readonly typedTexts: Readonly<Record<string, string | undefined>>;
}

declare module '../common/dispatch/ActionData' {
  interface ActionData {
    ON_LIST_ITEM_CHANGED: RowReport;
    UPDATING_ITEMS_DONE: undefined;
    REFRESH_LIST: undefined;
  }
}

interface Events extends Relayed<'REFRESH_LIST' | 'UPDATING_ITEMS_DONE'> {
  ON_LIST_ITEM_CHANGED: undefined;
  FETCH_DIALOG_FOR_INLINE_EDIT_DONE: undefined;
}

type Items = Readonly<Record<string, EditedItem>>;
const NOWHERE: EntriesPlace = [null];

/** Whether something was typed into the row. What a list proposes by itself is nobody's entry. */
export const isTypedInto = ({ typedTexts }: EditedItem): boolean =>
  Object.values(typedTexts).some((typed) => typed !== undefined);

type Unheard = 'FETCH_DIALOG_FOR_INLINE_EDIT_DONE' | 'ON_LIST_ITEM_CHANGED';

/** The child list whose rows are typed into: what was typed and is not saved yet, and which rows are wrong. */
class EditableFilter extends Store<Events, Unheard> {
  readonly #state = this.hold(() => ({
    dialog: null as DialogDefinition | null,
    items: {} as Items,
    place: NOWHERE,
    /** The rows that the running save has written. They stand in the list until it has ended. */
    written: new Set<EditedItem>(),
    /** What was typed into rows that can no longer be changed, by primary key. */
    refused: {} as Readonly<Record<string, string>>,
    wrongRows: new Set<string>(),
    /** The only rows that propose an open quantity, by primary key; undefined: all do. */
    proposed: undefined as readonly string[] | undefined,
    /** Whether the row that is being checked is wrong. */
    isErrorEncountered: false,
  }));

  /** A list of the open record shows, with what was typed into its rows and is not saved. */
  openList(filterGroupId: string): void {
    const place = DetailStore.placeOfList(filterGroupId);
    // The list may be one of inspection tasks. Their results lie in the same place, and are no rows.
    const rows = Object.entries(typedEntries.read<Items>(place) ?? {}).filter(([, item]) => item.typedTexts);
    this.#state.set({ place, items: Object.fromEntries(rows) });
  }
  /** The list no longer shows, and nothing of it can be saved. What was typed stays with its record. */
  closeList(): void {
    this.#state.reset('items', 'place', 'written', 'refused', 'wrongRows', 'proposed', 'isErrorEncountered');
  }
  /** Lets only these rows propose what is open of them, until the list that shows next is saved, cancelled or closed. */
  proposeOnly(proposed: readonly string[]): void {
    this.#state.set({ proposed });
  }
  isProposed(primaryKey: string): boolean {
    return !this.#state.proposed || this.isJustAdded(primaryKey);
  }
  /** Whether the row was just added. Others propose nothing then. */
  isJustAdded(primaryKey: string): boolean {
    return Boolean(this.#state.proposed?.some((key) => StringUtils.equalsIgnoreCase(key, primaryKey)));
  }

  /** The edited rows by primary key. */
  getEditedItems(): Items {
    return this.#state.items;
  }
  #setItems(items: Items): void {
    this.#state.set({ items });
    const { place, written } = this.#state;
    const typed = Object.entries(items).filter(([, item]) => isTypedInto(item) && !written.has(item));
    typedEntries.write(place, Object.fromEntries(typed));
  }
  /** Gives what is kept of the row's entries, which ends once its record is written. */
  typedOf(item: EditedItem): TypedEntries {
    return { place: this.#state.place, entries: { [item.primaryKey]: item } };
  }
  /** Gives a row that is not written. What is typed during a save makes another one. */
  getUnwrittenItem(): EditedItem | undefined {
    return Object.values(this.#state.items).find((item) => !this.#state.written.has(item));
  }
  setWritten(item: EditedItem): void {
    this.#state.written.add(item);
  }
  /** The save has failed: the rows that it could not write stay. */
  deleteWrittenItems(): void {
    const { items, written } = this.#state;
    this.#setItems(Object.fromEntries(Object.entries(items).filter(([, item]) => !written.has(item))));
    written.clear();
  }
  deleteEditedItem(primaryKey: string): void {
    const { [primaryKey]: _, ...others } = this.#state.items;
    this.#setItems(others);
  }
  /** Takes out what was typed into a row that can no longer be changed. The row only says what is lost. */
  refuseItem(primaryKey: string): void {
    const item = this.#state.items[primaryKey];
    if (!item) return;
    const texts = Object.values(item.typedTexts).filter(Boolean).join(', ');
    if (texts) this.#state.set({ refused: { ...this.#state.refused, [primaryKey]: texts } });
    this.deleteEditedItem(primaryKey);
  }
  getRefusedText(primaryKey: string): string | undefined {
    return this.#state.refused[primaryKey];
  }
  /** Drops the edited rows, for the technician who does not want them saved. */
  clearEditedItems(): void {
    this.#setItems({});
    this.#state.written.clear();
    this.#state.reset('proposed');
    this.initialize();
  }

  initialize(): void {
    this.#state.reset('wrongRows', 'isErrorEncountered');
  }
  upsertLineInErrorList(primaryKey: string): void {
    this.#state.wrongRows.add(primaryKey);
    this.changed();
  }
  deleteItemInErrorList(primaryKey: string): void {
    if (this.#state.wrongRows.delete(primaryKey)) this.changed();
  }
  isItemsContainsError(): boolean {
    return this.#state.wrongRows.size > 0;
  }

  /** Gives the service line's details of a row; none for a row that is no service line. */
  getLineInfo(
    layout: FilterLayoutResponse,
    row: FilterRow,
  ): (LineInfo & { lineStatus: unknown }) | undefined {
    const table = layout.MainTableID.toUpperCase();
    if (table !== TableIDs.ServiceLine && table !== TableIDs.ServiceMiscCostLine) return undefined;
    const costTable = table === TableIDs.ServiceLine ? 'ServiceLine' : 'ServiceMiscCostLine';
    const read = (column: ColumnName): unknown => getValueFromFilterRow(layout, row, column);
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
      const { primaryKey, editableColumn, reportValue, typedText } = report;
      const before = this.#state.items[primaryKey];
      const { column = '', date } = readingDate(editableColumn, reportValue) ?? {};
      // What was typed before the app was ended is reported again, and keeps its date. So does what has a date of its own.
      const isAgain =
        before && column in before.reportValues && before.typedTexts[editableColumn] === typedText;
      const isDated = isAgain || (before && column in before.typedTexts);
      const dated = date && !isDated ? { [column]: date } : {};
      const item = {
        ...report,
        reportValues: { ...before?.reportValues, ...dated, [editableColumn]: reportValue },
        typedTexts: { ...before?.typedTexts, [editableColumn]: typedText },
      };
      this.#setItems({ ...this.#state.items, [primaryKey]: item });
      this.emit('ON_LIST_ITEM_CHANGED');
    },
    UPDATING_ITEMS_DONE: () => {
      this.clearEditedItems();
      this.emit('UPDATING_ITEMS_DONE');
    },
    ...this.relay('REFRESH_LIST'),
    DETAIL_LEFT: () => this.#state.reset('proposed'),
    FETCH_DIALOG_FOR_INLINE_EDIT_DONE: ({ dialog }) => {
      this.#state.set({ dialog });
      this.emit('FETCH_DIALOG_FOR_INLINE_EDIT_DONE');
    },
  };

  // This app uses nothing of what follows.

  /** The form of the list's records: it says how an input is checked. */
  getDialog(): DialogDefinition | null {
    return this.#state.dialog;
  }
  getIsErrorEncountered(): boolean {
    return this.#state.isErrorEncountered;
  }
  setIsErrorEncountered(flag: boolean): void {
    this.#state.set({ isErrorEncountered: flag });
  }
}
export const EditableFilterStore = new EditableFilter();
