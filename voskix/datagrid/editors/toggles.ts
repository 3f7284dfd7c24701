// The editors that switch between yes and no. The click or Space that opens one is all of its edit.
import $ from 'jquery';
import { createIcon } from '../../core/icons';
import { isFavorite, isTicked } from '../columns/column';
import { keyOf } from '../editing/Edit';
import { leaveEdit } from '../editing/opening';
import { FieldEditor } from './FieldEditor';

/**
 * The press that opens the editor counts as the toggle: write sets the box to the opposite of the
 * value, and afterOpen leaves the edit at once. Opened in another way, or by a press on the
 * margin, the box shows the value as it is and commits when it changes.
 */
abstract class ToggleEditor extends FieldEditor {
  /** What lies around the box, where a click toggles nothing. */
  protected abstract get margin(): string;
  /** Whether the cell shows a value as a "yes". */
  protected abstract isOn(value: unknown): boolean;

  private get togglesAtOnce(): boolean {
    const isPress = this.isByClick || keyOf(this.event) === ' ';
    return isPress && !$(this.event?.target).is(this.margin);
  }
  protected addBox(parent: JQuery): void {
    this.useValue = true;
    this.input = $('<input type="checkbox">').attr('aria-label', this.label).appendTo(parent);
    this.undo(() => void this.input.remove());
    // In FavoriteEditor the box lies inside the star, whose handler would answer this click with
    // another one on the box.
    this.listen(this.input, 'click', (event) => event.stopPropagation());
    // Setting the property in write raises no change event, so only a real toggle commits here.
    this.listen(this.input, 'change', () => this.commit());
  }
  override write(value: unknown): void {
    // Works as an exclusive or: a "yes" opened by a press gives an unticked box, and a "yes"
    // opened otherwise a ticked one.
    this.input.prop('checked', this.isOn(value) !== this.togglesAtOnce);
  }
  override read(): boolean {
    return this.input.is(':checked');
  }
  /**
   * After a press the box already holds the switched state, which cannot stand for the one before
   * the edit.
   */
  override snapshot(): string | undefined {
    return this.togglesAtOnce ? undefined : String(this.read());
  }
  override focus(): void {
    this.input[0]?.focus();
  }
  afterOpen(): void {
    // The focus stays: in the next record, the next Space would tick that one.
    if (this.togglesAtOnce) leaveEdit(this.grid, () => this.focusCell());
  }
}

export class CheckboxEditor extends ToggleEditor {
  static override readonly kind = 'checkbox';
  protected get margin(): string {
    return '.datagrid-checkbox-wrapper, .datagrid-cell-wrapper';
  }
  protected isOn(value: unknown): boolean {
    return isTicked(value, this.column);
  }
  init(): void {
    const { align } = this.column;
    this.addBox(this.container);
    this.input.addClass(['checkbox', align ? `l-${align}-text` : '']);
    // The label neither holds the box nor names it, so its click has to be passed on.
    this.listen(this.add('<label class="checkbox-label"></label>'), 'click', () => this.input[0]?.click());
  }
}

export class FavoriteEditor extends ToggleEditor {
  static override readonly kind = 'favorite';
  protected get margin(): string {
    return '.datagrid-cell-wrapper';
  }
  protected isOn(value: unknown): boolean {
    return isFavorite(value, this.column);
  }
  init(): void {
    // The star must exist before the box, which is put inside it and later finds it as its parent.
    const star = this.add(`<span class="icon-favorite">${createIcon('star-outlined')}</span>`);
    this.addBox(star);
    this.listen(star, 'click', (event) => {
      event.stopPropagation();
      this.input[0]?.click();
    });
  }
  override write(value: unknown): void {
    super.write(value);
    // The star is drawn from the box, not from the value, so it shows the switch that a press has
    // made.
    this.drawStar(this.read());
  }
  private drawStar(isOn: boolean): void {
    this.input
      .parent()
      .find('use')
      .attr('href', `#icon-star-${isOn ? 'filled' : 'outlined'}`);
  }
}
