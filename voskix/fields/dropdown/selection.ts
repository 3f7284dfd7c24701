// Choosing: a pick changes the `select`, then what is shown, and is then announced.
import $ from 'jquery';
import { controlOf } from '../../core/Control';
import type { Dropdown } from './Dropdown';
import { selectAllItemOf } from './highlight';
import { drawSelected, isDisabled } from './rows';

type Option = HTMLOptionElement;

/** Tells an option that somebody has chosen from one that is selected by itself. */
export function noteStanding(dropdown: Dropdown): void {
  const [selected] = dropdown.selectedOptions;
  if (dropdown.hasChosen || selected === dropdown.standing) return;
  const first = dropdown.options.find((option) => !isDisabled(option));
  const isByItself = selected === first && !selected?.defaultSelected;
  dropdown.hasChosen = !dropdown.settings.multiple && Boolean(selected) && !isByItself;
  dropdown.standing = dropdown.hasChosen ? undefined : selected;
}

/** Has a reset choose nothing: in a `select` of one line, the browser would choose the first option by itself. */
export function stayUnchosen({ element }: Dropdown): void {
  element.attr('size', 2);
  setTimeout(() => {
    const chosen = element.prop('selectedIndex'); // by the page, which may have written the next record
    element.removeAttr('size').prop('selectedIndex', chosen);
  });
}

/** Applies a pick of a list item, its link or its option. False when there was nothing to pick. */
export function selectListItem(this: Dropdown, target: JQuery | HTMLElement): boolean {
  const item = $(target).closest('li, option');
  if (item.is('.separator, .group-label')) return false;
  if (this.settings.multiple && item.is('.dropdown-select-all-list-item')) {
    this.selectAll(!item.hasClass('is-selected'));
    return true;
  }
  const option = optionOf(this, item);
  if (!option || isDisabled(option)) return false;
  this.selectOption(option);
  if (this.settings.closeOnSelect) this.closeList('select');
  else this.activate(true);
  return true;
}

function optionOf(dropdown: Dropdown, target: JQuery | HTMLElement | string): Option | undefined {
  if (typeof target === 'string') return dropdown.options.find((option) => option.value === target);
  const [found] = $(target).is('option') ? $(target) : dropdown.correctValue(target);
  return found instanceof HTMLOptionElement ? found : undefined;
}

/** Chooses an option, given as itself, as its list item or by its value. A multiple dropdown toggles it. */
export function selectOption(
  this: Dropdown,
  target?: JQuery | HTMLElement | string | null,
  isSilent = false,
): void {
  const option = target ? optionOf(this, target) : undefined;
  this.awaited = undefined;
  const isPick = typeof target !== 'string' && $(target ?? []).is('li');
  if (!option || (isPick && isDisabled(option))) return;
  const wasChosen = option.selected;
  const isDropped = this.settings.multiple && wasChosen;
  // A pick of the option that nobody has chosen yet is news too.
  if (wasChosen && !isDropped && this.hasChosen) return;
  if (option.classList.contains('clear')) this.deselectAll();
  if (isDropped) this.deselect(option);
  else if (!this.select(option)) return;

  this.hasChosen = true;
  this.scrollLock();
  if (this.settings.noSearch) this.searchMatches = new Map();
  drawChoice(this);
  this.previousActiveDescendant = isDropped ? undefined : option.value;
  if (this.isOpen() && this.settings.multiple) this.activate(true);
  this.scrollRelease();
  hideTooltips();
  if (!isSilent) raiseChange(this, option, !isDropped);
}

/** Chooses or clears all options; during a search only those that show, if the settings say so. */
export function selectAll(this: Dropdown, isChosen: boolean): void {
  const options = reachOfSelectAll(this);
  this.hasChosen = true;
  let room = (this.settings.maxSelected || Number.POSITIVE_INFINITY) - this.selectedOptions.length;
  for (const option of options) {
    if (isChosen && !option.selected && room-- <= 0) continue;
    option.selected = isChosen;
  }
  drawChoice(this);
  this.previousActiveDescendant = options.at(-1)?.value ?? '';
  if (!this.settings.selectAllFilterOnly && this.filteredItems) {
    this.filterTerm = '';
    this.searchInput?.val('');
    this.resetList();
  }
  if (this.isOpen()) this.activate(true);
  raiseChange(this);
}

function reachOfSelectAll({ settings, filteredItems, rows, options }: Dropdown): Option[] {
  const isNarrowed = settings.selectAllFilterOnly && filteredItems;
  const reached = isNarrowed ? rows.filter((row) => row.isShown).map((row) => row.option) : options;
  return reached.filter((option) => !isDisabled(option) && !option.classList.contains('hidden'));
}

/** Ticks the select-all item when all that it would choose is chosen: its mark says what a click does. */
export function drawSelectAll(dropdown: Dropdown): void {
  const item = selectAllItemOf(dropdown);
  if (!item) return;
  const offered = reachOfSelectAll(dropdown);
  drawSelected(item, offered.length > 0 && (isFull(dropdown) || offered.every((option) => option.selected)));
}

/** Clears the choice: by the blank option, or else by choosing nothing, if the dropdown may be empty. */
export function selectBlank(this: Dropdown): void {
  const { multiple, empty } = this.settings;
  const blank = this.options.find((option) => option.value === '' || option.classList.contains('clear'));
  if (blank && !multiple) {
    if (!blank.selected) this.selectOption(blank);
  } else if ((multiple || empty) && this.selectedOptions.length) {
    this.hasChosen = true;
    this.deselectAll();
    drawChoice(this);
    raiseChange(this);
  }
}

const isFull = ({ settings: { multiple, maxSelected }, selectedOptions }: Dropdown): boolean =>
  Boolean(multiple && maxSelected && selectedOptions.length >= maxSelected);

/** Marks an option as chosen in the `select`, and nothing else. False when `maxSelected` leaves no room for it. */
export function select(this: Dropdown, option: Option): boolean {
  if (!option.selected && isFull(this)) return false;
  option.selected = true;
  return true;
}
export function deselect(this: Dropdown, option: Option): void {
  if (this.settings.multiple) option.selected = false;
  else if (option.selected) this.deselectAll();
}
export function deselectAll(this: Dropdown): void {
  this.element.prop('selectedIndex', -1);
}

export function drawChoice(dropdown: Dropdown): void {
  for (const row of dropdown.rows) drawSelected(row.item, row.option.selected);
  drawSelectAll(dropdown);
  dropdown.setDisplayedValues();
}

export function raiseChange(dropdown: Dropdown, option?: Option, isChosen?: boolean): void {
  dropdown.toggleTooltip();
  dropdown.raise('change');
  dropdown.ask('selected', ...(option ? [$(option), isChosen] : []));
}

function hideTooltips(): void {
  for (const popup of $('.tooltip').not('.is-hidden')) controlOf(popup, 'tooltip')?.hide();
}
