// The button before the field, with its menu of categories.
import $ from 'jquery';
import { controlOf } from '../../core/Control';
import { createIcon } from '../../core/icons';
import { translate } from '../../locale/translate';
import '../../overlays/popupmenu/PopupMenu';
import type { SearchField } from './SearchField';
import type { Category } from './settings';

/**
 * The order matters: the button and list are stored on the field first, because setCategories
 * fills the one and labels the other through it. The popup menu is attached last, to a list that
 * already has its items.
 */
export function buildCategories(field: SearchField): void {
  const { categories, categoryMultiselect } = field.settings;
  const button = $('<button type="button" class="btn searchfield-category-button">')
    .attr('aria-label', translate('SearchCategory'))
    .append(createIcon('filter'), createIcon({ icon: 'dropdown', classes: 'icon-dropdown' }));
  const list = $('<ul class="popupmenu">').addClass(
    categoryMultiselect ? 'is-multiselectable' : 'is-selectable',
  );
  field.element.before(field.own(button), field.own(list));
  field.categoryButton = button;
  field.list = list;
  field.undo(() => Object.assign(field, { categoryButton: $(), list: $() }));
  field.setClass(field.wrapper, 'has-categories');
  field.setCategories(categories ?? []);
  field.childControl(button, 'popupmenu', { menu: list });

  field.listen(button, 'selected', () => field.handleCategorySelected());
  field.listen(button, 'focus', () => field.handleCategoryFocus());
  field.listen(button, 'blur close', () => field.handleSafeBlur());
  field.listen(button.add(field.element), 'beforeopen', () => field.handlePopupBeforeOpen());
}

export function setCategories(this: SearchField, entries: readonly Category[]): void {
  this.settings.categories = [...entries];
  // With single choice the first ticked entry wins: of two entries with checked: true only the
  // first gets the class. With multiple choice canCheck stays true and both get it.
  let canCheck = true;
  this.list.empty();
  for (const entry of entries) {
    const { name, id, value, checked } =
      typeof entry === 'string' ? ({ name: entry } as Exclude<Category, string>) : entry;
    if (!name) continue;
    $('<li>')
      .attr({ id: id || null, 'data-value': value ?? null })
      .toggleClass('is-checked', Boolean(checked) && canCheck)
      .append($('<a href="#">').text(name))
      .appendTo(this.list);
    if (checked) canCheck = this.settings.categoryMultiselect;
  }
  // On the first call, from buildCategories, the button has no menu yet and this does nothing.
  // Later calls let the menu take in the new items.
  controlOf(this.categoryButton, 'popupmenu')?.updated();
  this.setCategoryButtonText();
}

/**
 * Pairs settings and list items by position, so nameless entries must be filtered out before the
 * index is taken, just as setCategories skips them. For "Van", {} and "Depot" the list has two
 * items, and Depot is matched with item 1, not 2.
 */
export function currentCategories({ list, settings }: SearchField): Category[] {
  const items = list.children();
  return (settings.categories ?? [])
    .map((entry) => (typeof entry === 'string' ? { name: entry } : entry))
    .filter(({ name }) => name)
    .map((entry, index) => ({ ...entry, checked: items.eq(index).hasClass('is-checked') }));
}

/** The items of the categories that are checked. */
export function getSelectedCategories(this: SearchField): JQuery {
  return this.list.children('.is-checked');
}

export function setCategoryButtonText(this: SearchField, given?: string): void {
  const { categoryButton: button } = this;
  if (!this.settings.showCategoryText || !button.length) return;
  const chosen = this.getSelectedCategories();
  // A given text wins. Otherwise one ticked item shows its name and two show "2 Selected", since
  // text() would run their names together. With none the text is empty and the label below leaves
  // it out.
  const text = (
    given || (chosen.length > 1 ? `${chosen.length} ${translate('Selected')}` : chosen.text())
  ).trim();
  if (!button.children('.category').length) button.children('.icon').first().after('<span class="category">');
  button.children('.category').text(text);
  button.attr('aria-label', [translate('SearchCategory'), text].filter(Boolean).join(', '));
}

export function handleCategorySelected(this: SearchField): void {
  this.setCategoryButtonText();
  // A longer or shorter text changes the room left for the input. Collapsible fields get their
  // width when they expand or collapse.
  if (!this.isCollapsible) this.calculateSearchfieldWidth();
}

/** Keeps the menu of a disabled field shut. Any other field counts as active while its menu is open. */
export function handlePopupBeforeOpen(this: SearchField): boolean {
  if (this.element.is(':disabled')) return false;
  this.setAsActive();
  return true;
}
