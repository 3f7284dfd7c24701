import $ from 'jquery';
import { Control, control } from '../../core/Control';
import type { Given } from '../../core/settings';
import type { Modal } from '../../overlays/modal/Modal';
import type { Datagrid } from '../Datagrid';
import type { SelectedRow } from '../settings';
import * as dialog from './dialog';
import * as field from './field';
import * as grid from './grid';
import { addSuffixToAttributes, LOOKUP_DEFAULTS, type LookupSettings } from './settings';
import * as values from './values';
import './Lookup.css';

export { LOOKUP_DEFAULTS, type LookupSettings } from './settings';

/**
 * A text field whose value is chosen from the rows of a grid in a dialog. Dialog and grid are built at each opening.
 *
 *     closed ─► "beforeopen" ─► (`beforeShow` responds) ─► "open" ─► "selected" … ─► "change" ─► "close" ─► the fade
 */
@control('lookup', LOOKUP_DEFAULTS, { selector: 'input.lookup' })
export class Lookup extends Control<LookupSettings> {
  inlineLabel = $();
  inlineLabelText = $();
  isInlineLabel = false;
  wrapper = $();
  /** The button that opens the dialog. */
  icon = $();
  label = $();

  modal: Modal | undefined;
  grid: Datagrid | undefined;
  /** The id of the grid's element in the dialog. */
  gridId = 'lookup-datagrid';
  /** The rows that were last written into the input. */
  selectedRows: SelectedRow[] | undefined;
  /** What is chosen in the open dialog, whatever rows its grid has. Before the first ones have come, nobody knows. */
  chosen: SelectedRow[] | undefined;
  /** The dialog shows, or is being prepared. */
  isOpen = false;
  /** The user has changed the selection since the dialog opened. */
  isChanged = false;

  addAria = field.addAria;
  applyAutoWidth = field.applyAutoWidth;
  setTooltip = field.setTooltip;
  openDialog = dialog.openDialog;
  createModal = dialog.createModal;
  createGrid = grid.createGrid;
  applyMinWidth = grid.applyMinWidth;
  updateDataset = grid.updateDataset;
  closeTearDown = grid.closeTearDown;
  selectGridRows = values.selectGridRows;
  selectRowByValue = values.selectRowByValue;
  insertRows = values.insertRows;
  updateSelectedRows = values.updateSelectedRows;
  doMerge = values.doMerge;
  addSuffixToAttributes = addSuffixToAttributes;

  get text(): string {
    return String(this.element.val() ?? '');
  }
  get isFocused(): boolean {
    const places = this.element.add(this.wrapper).add(this.modal?.element ?? []);
    return $(document.activeElement ?? []).closest(places).length > 0;
  }

  override build(): void {
    this.grid = this.selectedRows = undefined;
    field.buildField(this);
  }
  override handleEvents(): void {
    this.listen(this.icon, 'click', (event) => this.openDialog(event));
    this.whenLocked(this.element, () => field.drawState(this));
    this.on('keyup', (event) => {
      const isDown = event.key === 'ArrowDown' || event.which === 40;
      if (isDown && !$('#autocomplete-list').is(':visible')) this.openDialog(event);
    });
  }
  /** Takes settings over for the next opening. Nothing is built again. */
  override updated(given?: Given<LookupSettings>): this {
    this.merge(given);
    return this;
  }
  override teardown(): this {
    dialog.removeDialog(this);
    return super.teardown();
  }

  isDisabled(): boolean {
    return this.element.prop('disabled') === true;
  }
  isReadonly(): boolean {
    return this.element.is('[readonly]');
  }
  enable(): void {
    this.element.prop('readonly', false).removeClass('is-not-editable');
    field.setDisabled(this, false);
    this.makeTabbable(this.settings.tabbable && this.element.attr('tabindex') !== '-1');
  }
  disable(): void {
    field.setDisabled(this, true);
  }
  readonly(): void {
    // With this mark a read-only field would still open its dialog.
    this.element.prop('readonly', true).removeClass('is-not-editable');
  }
  makeTabbable(isTabbable: boolean): void {
    this.setAttr(this.icon, { tabindex: isTabbable ? 0 : -1 });
  }
}
