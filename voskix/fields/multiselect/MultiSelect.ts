import { Control, control, controlOf } from '../../core/Control';
import type { Given } from '../../core/settings';
import { Dropdown, type DropdownSettings } from '../dropdown/Dropdown';

/** Any further setting of the dropdown is handed on to it. */
export type MultiSelectSettings = Partial<DropdownSettings>;
export const MULTISELECT_DEFAULTS: MultiSelectSettings = {
  closeOnSelect: false,
  empty: true,
  filterMode: 'contains',
  maxSelected: undefined,
  moveSelected: 'all',
  multiple: true,
  showEmptyGroupHeaders: false,
  showSelectAll: false,
  showTags: false,
  source: undefined,
  allTextString: null,
  selectedTextString: null,
};

/** A dropdown in which several options are chosen. The dropdown answers the event "updated" itself. */
@control('multiselect', MULTISELECT_DEFAULTS, { selector: 'select.multiselect', refreshes: false })
export class MultiSelect extends Control<MultiSelectSettings> {
  dropdown?: Dropdown;

  override build(): this {
    const { element, settings } = this;
    this.dropdown = controlOf(element, 'dropdown')?.updated(settings) ?? new Dropdown(element, settings);
    // One record for both, so that what a caller writes into it afterwards reaches the dropdown.
    this.settings = this.dropdown.settings;
    return this;
  }
  override get isInUse(): boolean {
    return Boolean(this.dropdown?.isInUse);
  }
  override startAgain(): void {
    this.dropdown?.startAgain();
  }
  override updated(given?: Given<MultiSelectSettings>): this {
    this.merge(given);
    return this.build();
  }
  enable(): void {
    this.dropdown?.enable();
  }
  disable(): void {
    this.dropdown?.disable();
  }
  override destroy(): void {
    this.dropdown?.destroy();
    super.destroy();
  }
}
