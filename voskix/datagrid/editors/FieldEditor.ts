import $ from 'jquery';
import { UndoStack } from '../../core/UndoStack';
import { translate } from '../../locale/translate';
import type { Column, Row } from '../columns/column';
import type { Datagrid } from '../Datagrid';
import { type CellEditor, type EditorArguments, keyOf } from '../editing/Edit';
import { shownText } from '../formatters/markup';
import { addStandardInputFeatures } from './inputFeatures';

/**
 * What the library's editors share. The constructor builds the control through `init`, before the fields of a
 * subclass would be set: a subclass only declares its fields.
 */
export abstract class FieldEditor implements CellEditor {
  static readonly kind: string = '';
  readonly name: string;
  row: number;
  cell: number;
  originalValue: unknown;
  useValue = false;
  input = $();
  readonly container: JQuery;
  readonly td: JQuery;
  readonly column: Column;
  readonly event: JQuery.TriggeredEvent | undefined;
  readonly grid: Datagrid;
  readonly item: Row;
  readonly #undo = new UndoStack();

  constructor(...given: EditorArguments) {
    [this.row, this.cell, this.originalValue, this.container, this.column, this.event, this.grid, this.item] =
      given;
    this.name = new.target.kind;
    this.td = this.container.closest('td');
    // The grid has an event of that name, whose listeners expect rows.
    this.listen(this.container, 'selected', (event) => event.stopPropagation());
    this.init();
  }
  abstract init(): void;

  val(value?: unknown): unknown {
    if (value !== undefined && value !== null) this.write(value);
    return this.read();
  }
  write(value: unknown): void {
    if (value !== '' && value !== false) this.input.val(String(value));
  }
  read(): unknown {
    const text = String(this.input.val() ?? '');
    return this.column.uppercase ? text.toUpperCase() : text;
  }
  snapshot(): string | undefined {
    return JSON.stringify(this.input.val() ?? '');
  }
  focus(): void {
    const [field] = this.input;
    field?.focus();
    if (this.grid.settings.selectOnEdit && field && 'select' in field) (field as HTMLInputElement).select();
  }
  destroy(): void {
    this.#undo.unwind();
  }

  /** Gives the field its column's alignment, limits and mask. */
  protected addInputFeatures(): void {
    const { input, row, cell, originalValue, column, item } = this;
    const mask = addStandardInputFeatures(input, row, cell, originalValue, column, item);
    if (mask) this.own(mask);
  }
  /** The column's options for the wrapped control. What an editor adds to them stays for later edits. */
  protected get options(): Record<string, unknown> {
    this.column.editorOptions ??= {};
    return this.column.editorOptions;
  }
  /** What a source or a `click` of the wrapped control gets to know of the cell. */
  protected get cellArguments(): Record<string, unknown> {
    const { column, container, grid, cell, event, row, item, originalValue } = this;
    return { column, container, grid, cell, event, row, rowData: item, value: originalValue };
  }
  protected get label(): string {
    return shownText(this.column.name ?? '') || translate('Blank');
  }
  protected get isByClick(): boolean {
    return this.event?.type === 'click' || this.event?.type === 'dblclick';
  }
  /** Whether the edit began with the wish for the list or picker: by a click on the cell's icon, or by the Down key. */
  protected get asksForPopup(): boolean {
    return this.isByClick
      ? $(this.event?.target).closest('svg').length > 0
      : keyOf(this.event) === 'ArrowDown';
  }

  /** Puts markup into the cell, until `destroy`. */
  protected add(markup: string | JQuery): JQuery {
    const added = $(markup as JQuery).appendTo(this.container);
    this.undo(() => void added.remove());
    return added;
  }
  protected addField(classes = '', tag: 'input' | 'textarea' = 'input'): JQuery {
    const field = $(document.createElement(tag)).addClass(classes);
    return this.add(field.attr({ autocomplete: 'off', 'aria-label': this.label }));
  }
  protected own<T extends { destroy(): unknown }>(control: T): T {
    this.undo(() => void control.destroy());
    return control;
  }
  protected undo(step: () => void): void {
    this.#undo.push(step);
  }
  protected listen(
    target: JQuery,
    events: string,
    handler: (event: JQuery.TriggeredEvent, ...extra: never[]) => unknown,
  ): void {
    // Ending the wrapped control raises events, which are no longer meant for the editor.
    const guarded = (...given: Parameters<typeof handler>): unknown =>
      this.grid.editor === this ? handler(...given) : undefined;
    target.on(events, guarded as () => void);
    this.undo(() => void target.off(events, guarded as () => void));
  }
  protected commit(): void {
    this.grid.commitCellEdit(this.input);
  }
  /** Gives the cell the focus after its entry, unless the user has put it elsewhere. */
  protected focusCell(): void {
    const focused = document.activeElement;
    if (focused === document.body || !focused?.checkVisibility?.() || this.td.has(focused).length)
      this.td[0]?.focus({ preventScroll: true });
    const { activeCell } = this.grid;
    if (activeCell.node?.is(':focus')) activeCell.cameBy = 'choice';
  }
}
