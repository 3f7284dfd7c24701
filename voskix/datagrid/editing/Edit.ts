// What a grid and the editor of a cell know of each other.
//
//   click or key ─► makeCellEditable ─► editor: val(value), focus ─► commitCellEdit ─► writeCell ─► validateCell
//                                                 └── Escape ──────► cancelCellEdit
import type { Column, Row } from '../columns/column';
import type { Datagrid } from '../Datagrid';

export type EditorArguments = [
  row: number,
  cell: number,
  value: unknown,
  container: JQuery,
  column: Column,
  event: JQuery.TriggeredEvent | undefined,
  grid: Datagrid,
  item: Row,
];

/** The control that takes the place of a cell's content. A page may bring its own. */
export interface CellEditor {
  name?: string;
  input: JQuery;
  originalValue?: unknown;
  /** The editor takes the row's field, not the cell's text. */
  useValue?: boolean;
  /** How the choice of a file has ended. */
  status?: 'init' | 'change' | 'clear' | 'cancel';
  row?: number;
  cell?: number;
  /** Shows a value, or without one gives what the user has entered, which may be a promise. */
  val(value?: unknown): unknown;
  focus?(): void;
  destroy(): void;
  /** Gives at once what `val` promises. */
  read?(): unknown;
  /** Gives a text that differs once the user has changed anything. */
  snapshot?(): string | undefined;
  /** Runs after "entereditmode": an editor that only toggles ends the edit here. */
  afterOpen?(): void;
}
export interface EditorClass {
  new (...given: EditorArguments): CellEditor;
  /** The `name` of its editors, for those who must know it before one is built. */
  readonly kind?: string;
}

/** The edit under way. It holds its record, since the row's index may be another by the time it is committed. */
export interface Edit {
  editor: CellEditor;
  node: JQuery;
  item: Row;
  row: number;
  cell: number;
  column: Column;
  /** The editor's snapshot at the opening. */
  untouched?: string;
  /** The commit has found that snapshot once more. */
  isUntouched?: boolean;
  /** The editor's value is promised, and has not come yet. */
  isWaiting?: boolean;
  /** The user has pressed the cell again while its entry was asked about. */
  isResumed?: boolean;
  /** The edit has ended because its cell went. Its value may still be allowed. */
  isSettled?: boolean;
  /** The user's next step, which needs the edit to end: as soon as the column allows that. */
  goOn?: () => void;
}

export const wrapperOf = (cell: JQuery): JQuery => cell.children('.datagrid-cell-wrapper');

export const isToggle = (kind = ''): boolean => /checkbox|favorite/i.test(kind);

const KEYS_BY_CODE: Readonly<Record<number, string>> = {
  8: 'Backspace',
  9: 'Tab',
  10: 'Enter',
  13: 'Enter',
  32: ' ',
  37: 'ArrowLeft',
  38: 'ArrowUp',
  39: 'ArrowRight',
  40: 'ArrowDown',
  46: 'Delete',
};
/** The name of an event's key, also where it was made with a code only. Empty for a click. */
export const keyOf = (event?: JQuery.TriggeredEvent): string =>
  event?.key ?? KEYS_BY_CODE[event?.keyCode ?? event?.which ?? 0] ?? '';
