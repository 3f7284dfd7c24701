// The keys of the field and of the open list. A handler's answer is jQuery's: false drops the key.
import { Environment } from '../../core/Environment';
import { fieldInUse } from '../../core/focus';
import { actualChar, isComposing } from '../../core/typedCharacter';
import type { Dropdown } from './Dropdown';
import { highlightRow, selectAllItemOf, stopsOf } from './highlight';
import { finishTyping } from './typeAhead';

type KeyEvent = JQuery.TriggeredEvent;

const OLD_NAMES: Readonly<Record<string, string>> = {
  Down: 'ArrowDown',
  Up: 'ArrowUp',
  Left: 'ArrowLeft',
  Esc: 'Escape',
  Spacebar: ' ',
};
const NAMES_BY_CODE: Readonly<Record<number, string>> = {
  8: 'Backspace',
  9: 'Tab',
  13: 'Enter',
  27: 'Escape',
  32: ' ',
  35: 'End',
  36: 'Home',
  37: 'ArrowLeft',
  38: 'ArrowUp',
  40: 'ArrowDown',
  46: 'Delete',
};
const MODIFIERS = ['Alt', 'Shift', 'Control', 'Meta'];
const OPENERS = ['ArrowDown', 'ArrowUp', 'Enter', ' '];

/** The name of a key, also for an event that was made with a code only. */
const keyOf = ({ key, which, keyCode }: KeyEvent): string =>
  key ? (OLD_NAMES[key] ?? key) : (NAMES_BY_CODE[which ?? keyCode ?? 0] ?? '');

const clears = ({ settings }: Dropdown, key: string): boolean =>
  key === (Environment.os.name === 'mac' ? 'Backspace' : 'Delete') ||
  (key === 'Backspace' && settings.noSearch);

/** Whether the key of this code types nothing. */
export const isControl = (code: number): boolean =>
  (code < 48 && code !== 32) || (code >= 91 && code <= 93) || (code >= 112 && code <= 145);

/** False for a key that is dropped without effect: all but Tab while the dropdown is disabled. */
export function ignoreKeys(this: Dropdown, _target: unknown, event: KeyEvent): boolean {
  return !this.isDisabled() || keyOf(event) === 'Tab';
}

export function handlePseudoElemKeydown(this: Dropdown, event: KeyEvent): boolean {
  const key = keyOf(event);
  if (this.isReadonly()) return true;
  if (MODIFIERS.includes(key) || !this.ignoreKeys(this.pseudoElem, event)) return false;
  if (this.settings.onKeyDown?.(event) === false) return false;
  if (this.isLoading()) return true;
  if (key === 'Escape' || key === 'Tab') return runKey(this, event);
  if (key === 'Enter' && chooseByWord(this)) return false;
  // While a term is being typed, the closed field edits it as a text field does.
  const isEditing = Boolean(this.timer) && !this.settings.noSearch && [' ', 'Backspace'].includes(key);
  if (!isEditing && OPENERS.includes(key)) {
    // The key that opens the list does nothing in it: Enter would close it again.
    if (!this.isOpen()) this.open();
    else if (!event.ctrlKey) runKey(this, event);
    return false;
  }
  if (!isEditing && clears(this, key)) {
    forgetTyping(this);
    this.selectBlank();
    return key !== 'Backspace';
  }
  this.handleAutoComplete(event);
  // Enter or Tab may follow at once, and choose what was found.
  if (isEditing && key === ' ') finishTyping(this);
  return !isEditing;
}

export function handleKeyDown(this: Dropdown, target: unknown, event: KeyEvent): boolean {
  if (!this.ignoreKeys(target, event)) return false;
  // The options that are awaited may never come, and the list must close all the same.
  if (this.isLoading() && !['Escape', 'Tab'].includes(keyOf(event))) return true;
  return this.settings.onKeyDown?.(event) !== false && runKey(this, event);
}

/** What a key does. Without an answer, the key goes on to be typed. */
type Keys = Readonly<Record<string, (dropdown: Dropdown, event: KeyEvent) => boolean | undefined>>;

/** Whether Tab still has to go on to the next field. At a choice, the page may have led to another one. */
const isFreeToGo = (dropdown: Dropdown): boolean => dropdown.isFocused || !fieldInUse();

const drop = (): false => false;
function clear(dropdown: Dropdown): false {
  dropdown.selectBlank();
  return false;
}

const WHILE_CLOSED: Keys = {
  ArrowLeft: clear,
  Backspace: clear,
  Delete: clear,
  Tab(dropdown) {
    chooseByWord(dropdown);
    return forgetTyping(dropdown) && isFreeToGo(dropdown);
  },
  Escape: forgetTyping,
  ...Object.fromEntries([...OPENERS, 'Home', 'End'].map((key) => [key, drop])),
};

const WHILE_OPEN: Keys = {
  Tab(dropdown) {
    finishTyping(dropdown);
    if (!dropdown.settings.multiple) dropdown.selectOption(dropdown.highlighted?.option);
    dropdown.closeList('tab');
    return isFreeToGo(dropdown); // the focus is on the field again, and moves on from there
  },
  Escape(dropdown) {
    dropdown.element.closest('.modal.is-visible').data('listclosed', true);
    dropdown.closeList('cancel');
    dropdown.element.closest('td')[0]?.focus();
    return false;
  },
  Enter: pick,
  ' ': (dropdown) => (dropdown.searchKeyMode ? undefined : pick(dropdown)),
  ArrowUp: (dropdown, event) => event.shiftKey || move(dropdown, (place) => place - 1),
  ArrowDown: (dropdown, event) => event.shiftKey || move(dropdown, (place) => place + 1),
  Home: (dropdown) => move(dropdown, () => 0),
  End: (dropdown) => move(dropdown, (_place, count) => count - 1),
};

function runKey(dropdown: Dropdown, event: KeyEvent): boolean {
  const key = keyOf(event);
  const { noSearch, source } = dropdown.settings;
  const isOpen = dropdown.isOpen();
  // While an input method composes a word, Enter and the arrows are its own.
  if (isComposing(event) || MODIFIERS.includes(key)) return true;
  if (isOpen && noSearch && clears(dropdown, key)) {
    highlightRow(dropdown, stopsOf(dropdown)[0]);
    return key !== 'Backspace';
  }
  const answer = (isOpen ? WHILE_OPEN : WHILE_CLOSED)[key]?.(dropdown, event);
  if (answer !== undefined) return answer;

  const typed = key === ' ' ? key : actualChar(event);
  if (noSearch && !typed) return true;
  dropdown.searchKeyMode = true;
  if (isOpen && noSearch) dropdown.handleAutoComplete(event);
  else if (isOpen) dropdown.searchInput?.removeAttr('aria-activedescendant');
  else if (typed && !source && !noSearch) {
    dropdown.isFiltering = true;
    dropdown.filterTerm = typed;
    dropdown.open();
  }
  return true;
}

/** Drops what was typed into the closed field, so that the list does not open after the focus has left. */
function forgetTyping(dropdown: Dropdown): true {
  dropdown.filterTerm = '';
  return dropdown.inputTimer();
}

/**
 * Chooses the option that begins with what is being typed into the closed field, without the pause. In a multiple dropdown
 * a letter only opens the list.
 */
export function chooseByWord(dropdown: Dropdown): boolean {
  const { filterTerm, settings } = dropdown;
  const isWord = Boolean(filterTerm) && !settings.multiple && !dropdown.isOpen();
  const option = isWord ? dropdown.firstOptionStartingWith(filterTerm) : undefined;
  if (!option) return false;
  if (!option.selected) dropdown.selectOption(option);
  dropdown.searchMatches = new Map();
  return forgetTyping(dropdown);
}

function pick(dropdown: Dropdown): false {
  finishTyping(dropdown);
  const selectAllItem = selectAllItemOf(dropdown);
  const target = selectAllItem?.matches('.is-focused') ? selectAllItem : dropdown.highlighted?.option;
  if (target) dropdown.selectListItem(target);
  return false;
}

/** Moves the highlight. The select-all item has the place before the first row; at the ends the highlight stays. */
function move(dropdown: Dropdown, placeAfter: (place: number, count: number) => number): false {
  finishTyping(dropdown);
  dropdown.searchKeyMode = false;
  dropdown.keydownFlag = true;
  const stops = stopsOf(dropdown);
  const place = placeAfter(dropdown.highlighted ? stops.indexOf(dropdown.highlighted) : -1, stops.length);
  if (place === -1 && selectAllItemOf(dropdown)) dropdown.highlightOption(selectAllItemOf(dropdown));
  else if (stops[place]) highlightRow(dropdown, stops[place]);
  return false;
}
