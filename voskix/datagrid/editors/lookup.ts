import { keyOf } from '../editing/Edit';
import { Lookup } from '../lookup/Lookup';
import { FieldEditor } from './FieldEditor';

/** The editor whose value is typed, or chosen from another grid in a dialog. */
export class LookupEditor extends FieldEditor {
  static override readonly kind = 'lookup';
  declare api: Lookup;

  init(): void {
    const { column, options } = this;
    this.input = this.addField('lookup')
      .toggleClass('align-text-right', column.align === 'right')
      .attr('data-init', 'false');
    this.addInputFeatures();

    options.options ??= {};
    const dialogGrid = options.options as { toolbar?: { title?: string } | false };
    dialogGrid.toolbar ||= {};
    dialogGrid.toolbar.title ??= this.label;
    options.tabbable ??= false;
    this.api = this.own(new Lookup(this.input, options));
    this.api.settings.clickArguments = this.cellArguments;
    // A dialog that closes gives the focus to the button, where Enter would open it again instead of committing.
    if (!options.tabbable) this.listen(this.api.icon, 'focus', () => this.input[0]?.focus());
    this.listen(this.input, 'change', () => {
      this.grid.quickEditMode = false;
    });
  }
  override focus(): void {
    super.focus();
    // After the Down key the field opens its dialog by itself, when the key comes up.
    if (this.asksForPopup && !keyOf(this.event)) this.api.openDialog(this.event);
  }
}
