// The records that describe a grid's columns and rows, and the rules that read them.

import { asText } from '../../core/escape';
import type { Given } from '../../core/settings';
import type { DateOptions } from '../../locale/formatDate';
import type { NumberOptions } from '../../locale/formatNumber';
import type { Mask } from '../../masks/constants';
import type { MaskInputSettings } from '../../masks/maskinput/MaskInput';
import type { Datagrid } from '../Datagrid';
import type { CellEditor, EditorClass } from '../editing/Edit';
import type { GridTooltipData } from '../tooltips/content';

export interface RowStatus {
  icon: string;
  text?: string;
  tooltip?: string;
}
/** A row of the dataset: the caller's fields, and the marks that the grid writes on it. */
export interface Row {
  [field: string]: unknown;
  children?: Row[];
  expanded?: boolean;
  isAllChildrenFiltered?: boolean;
  _isFilteredOut?: boolean;
  _selected?: boolean;
  _rowactivated?: boolean;
  rowStatus?: RowStatus;
  /** The index of a grouped row among the flat rows. */
  idx?: number;
  /** The rows of a group record. */
  values?: Row[];
}

export const PANES = ['left', 'center', 'right'] as const;
export type Pane = (typeof PANES)[number];
export type PaneMarkup = Record<Pane, string>;

export type CellArguments = [row: number, cell: number, value: unknown, column: Column, item: Row];
type CellCallback<R> = (...cell: CellArguments) => R;
export type FormatterArguments = [...CellArguments, grid: Datagrid];
/** Gives the markup of a cell. Texts arrive escaped, also those in a list. */
export type Formatter = (...cell: FormatterArguments) => unknown;

export interface ColumnOption {
  value?: unknown;
  label?: string;
  id?: string;
  selected?: boolean;
}
/** The classes of the values from `min` to `max`, or of the one `value`. */
export interface ValueRange {
  min?: number;
  max?: number;
  value?: unknown;
  classes?: string;
  text?: string;
}
interface CellClick {
  row: number;
  cell: number | null;
  item: Row | undefined;
  originalEvent: JQuery.TriggeredEvent;
}

export interface Column {
  id?: string;
  name?: string;
  /** The row's field; "a.b" reaches into nested records. */
  field?: string;
  value?: string;
  /** Pixels, "120px" or "25%". */
  width?: number | string;
  minWidth?: number;
  maxWidth?: number;
  hidden?: boolean;
  hideable?: boolean;
  /** The number of columns under this column's header. */
  colspan?: number;
  align?: 'left' | 'center' | 'right';
  textOverflow?: 'ellipsis';
  /** The cells host the caller's own component: see `onPostRenderCell`. */
  component?: boolean;
  exportable?: boolean;
  reorderable?: boolean;
  resizable?: boolean;
  aggregator?: string;

  formatter?: Formatter;
  contentVisible?: CellCallback<boolean>;
  dateFormat?: string | DateOptions;
  sourceFormat?: string | DateOptions;
  timeFormat?: string;
  numberFormat?: NumberOptions;
  options?: ColumnOption[];
  caseInsensitive?: boolean;
  placeholder?: string | CellCallback<string>;
  disabled?: boolean | string | CellCallback<boolean>;
  href?: string | ((row: number, cell: number, item: Row, column: Column) => string | null | undefined);
  /** A link's target, or the percent that a bar aims at. */
  target?: string | number;
  text?: string;
  icon?: string;
  iconFile?: string;
  cssClass?: string;
  hyperlinkTooltip?: string;
  isChecked?: (value: unknown) => boolean;
  showEmpty?: boolean;
  ranges?: ValueRange[];
  showPercentText?: boolean;
  /** The field that holds a tree row's children. */
  children?: string;
  click?: (event: JQuery.TriggeredEvent, clicks: [CellClick]) => unknown;
  menuId?: string;
  selected?: (event: JQuery.TriggeredEvent, anchor: JQuery) => unknown;

  sortable?: boolean;
  sortFunction?: (value: unknown) => unknown;

  editor?: EditorClass;
  editorOptions?: { [option: string]: unknown };
  maskOptions?: Given<MaskInputSettings> | ((...cell: CellArguments) => Given<MaskInputSettings>);
  inlineEditor?: boolean;
  readonly?: boolean;
  isEditable?: (...cell: [...FormatterArguments, occasion: 'is-editable']) => boolean;
  doNotEmptyCellWhenEditing?: boolean;
  expandOnActivate?: boolean;
  inputType?: string;
  maxLength?: number;
  uppercase?: boolean;
  mask?: string | Mask | CellCallback<string | Mask>;
  maskMode?: string;
  /** False, at once or by a promise, keeps the editor open. An editor that commits itself does not ask, unless it chooses a file. */
  beforeCommitCellEdit?: (edit: {
    cell: number;
    row: number;
    item: Row;
    editor: CellEditor;
    api: Datagrid;
  }) => unknown;
  /** Gives what the row is to hold for an entered value; undefined takes the value as it is. */
  serialize?: (
    value: unknown,
    old: unknown,
    column: Column,
    row: number,
    cell: number,
    item?: Row,
  ) => unknown;
  /** The names of rules, with a blank between them. */
  validate?: string;

  /** Gives the markup of a cell's tooltip. The value arrives as the row has it. */
  tooltip?: (...cell: FormatterArguments) => string | null | undefined;
  tooltipOptions?: Pick<GridTooltipData, 'placement' | 'x' | 'y'>;
  headerIconTooltip?: string;

  filterType?: string;
  /** The operators that the column offers, in place of all of its type. */
  filterConditions?: (string | { value: string; selected?: boolean })[];
  /** The options of the filter's list, in place of `options`. */
  filterRowEditorOptions?: ColumnOption[];
  filterMaskOptions?: Column['maskOptions'];
  filterDisabled?: boolean;
  enterKeyHint?: string;
}

/** Gives the function that reads a field, for loops over many rows. A missing step reads as the empty text. */
export function fieldReader(field = ''): (item: Row | undefined) => unknown {
  if (!field.includes('.')) return (item) => item?.[field] ?? '';
  const steps = field.split('.');
  return (item) => steps.reduce<unknown>((value, step) => (value as Row | undefined)?.[step], item) ?? '';
}
export const fieldValue = (item: Row | undefined, field?: string): unknown => fieldReader(field)(item);

/** The column as it writes a text, without a field to change it in. */
export const withoutField = (column: Column): Column =>
  column.inlineEditor ? { ...column, inlineEditor: false } : column;

/** Whether a value ticks the box of its cell. */
export const isTicked = (value: unknown, { isChecked }: Column): boolean =>
  Boolean(isChecked ? isChecked(value) : value === true || Number.parseInt(String(value), 10) === 1);
/** Whether a value fills the star of its cell. */
export const isFavorite = (value: unknown, { isChecked }: Column): boolean =>
  Boolean(isChecked ? isChecked(value) : value === true);

/** What an option and the values that it stands for have in common: rows may hold the number 1 for the option "1". */
export const optionKey = (value: unknown, { caseInsensitive }: Column): string =>
  caseInsensitive ? String(value).toLowerCase() : String(value);

export const alignmentClass = ({ align }: Column): string =>
  align && align !== 'left' ? `l-${align === 'right' ? 'right' : 'center'}-text` : '';

/** The placeholder of a cell that shows nothing, as markup. One that names a field of the row is that field's text. */
export function calculatePlaceholder(shown: unknown, ...cell: CellArguments): string {
  const [, , , { placeholder }, item] = cell;
  if (!placeholder || shown !== '') return '';
  if (typeof placeholder === 'function') return placeholder(...cell) ?? '';
  return item && Object.hasOwn(item, placeholder) ? asText(item[placeholder]) : placeholder;
}

export function isColumnDisabled(...cell: CellArguments): boolean {
  const disabled = cell[3]?.disabled;
  return typeof disabled === 'function' ? disabled(...cell) : String(disabled).toLowerCase() === 'true';
}
