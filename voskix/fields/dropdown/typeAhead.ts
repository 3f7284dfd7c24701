// Typed characters: after a pause they filter the list or, without a search, jump to an option.
import { actualChar } from '../../core/typedCharacter';
import { toLowerCase } from '../../locale/state';
import type { Dropdown } from './Dropdown';
import { isDisabled } from './rows';

/** Takes a key of the field, or an "input" of the search field, and starts the pause anew. */
export function handleAutoComplete(this: Dropdown, event: JQuery.TriggeredEvent): void {
  if (this.isLoading()) return;
  const { noSearch, delay } = this.settings;
  if (event.type === 'input') this.filterTerm = String(this.searchInput?.val() ?? '');
  else if (event.key === 'Backspace') {
    this.filterTerm = this.filterTerm.slice(0, -1);
    if (!this.filterTerm) return void this.inputTimer();
  } else {
    // Control with Alt is the key for a keyboard's third level.
    const isShortcut = event.metaKey || (event.ctrlKey && !event.altKey);
    const typed = isShortcut ? '' : actualChar(event);
    if (!typed) return;
    this.filterTerm += this.filterTerm ? toLowerCase(typed) : typed;
  }
  if (noSearch) this.filterTerm = toLowerCase(this.filterTerm);
  this.keydownFlag = false;
  this.inputTimer();
  this.timer = this.after(delay, () => finishTyping(this));
}

/** Ends the wait for a pause in the typing, without the search or jump. Nothing then keeps the list open. */
export function inputTimer(this: Dropdown): true {
  this.timer?.();
  this.timer = undefined;
  return true;
}

/** Runs the search or jump that waits. A key that acts on its outcome does not wait for the pause. */
export function finishTyping(dropdown: Dropdown): void {
  if (!dropdown.timer) return;
  dropdown.inputTimer();
  const { filterTerm, settings } = dropdown;
  if (settings.noSearch && filterTerm) {
    dropdown.filterTerm = '';
    dropdown.searchKeyMode = false;
    if (dropdown.isOpen()) dropdown.highlightStartsWith(filterTerm);
    else if (settings.multiple) dropdown.open(() => dropdown.highlightStartsWith(filterTerm));
    else dropdown.selectStartsWith(filterTerm);
    return;
  }
  dropdown.searchKeyMode = true;
  if (!filterTerm) dropdown.resetList();
  else if (dropdown.isOpen()) search(dropdown);
  else dropdown.open(() => search(dropdown));
}

function search(dropdown: Dropdown): void {
  const { filterTerm, searchInput, list } = dropdown;
  if (searchInput?.val() !== filterTerm) searchInput?.val(filterTerm);
  if (!dropdown.filteredItems)
    list?.children('.listoption-icon').removeAttr('style').changeIcon('icon-empty-circle');
  dropdown.filterList(toLowerCase(filterTerm.trimStart()));
}

/** The next option that begins with the prefix: the same prefix again goes on to the following one, and around. */
export function firstOptionStartingWith(this: Dropdown, prefix: unknown): HTMLOptionElement | undefined {
  if (typeof prefix !== 'string') return undefined;
  const { options } = this;
  const places = options.flatMap((option, place) => {
    const isOffered = !isDisabled(option) && !option.classList.contains('hidden');
    return isOffered && toLowerCase(option.text).startsWith(toLowerCase(prefix)) ? place : [];
  });
  const visited = this.searchMatches.get(prefix) ?? [];
  const next = places.find((place) => !visited.includes(place));
  const memory = next === undefined ? places.slice(0, 1) : [...visited, next];
  this.searchMatches = new Map([[prefix, memory]]);
  return options[memory.at(-1) ?? -1];
}

export function highlightStartsWith(this: Dropdown, prefix: string): void {
  this.highlightOption(this.firstOptionStartingWith(prefix));
}

export function selectStartsWith(this: Dropdown, prefix: string): void {
  const option = this.firstOptionStartingWith(prefix);
  if (!option || option.selected) return;
  // A choice forgets the jumps, but this one must go on at the next letter.
  const { searchMatches } = this;
  this.selectOption(option);
  this.searchMatches = searchMatches;
}
