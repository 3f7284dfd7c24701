// Options from a source: asking it, and writing its answer into the `select`.
import $ from 'jquery';
import { deepCopy, equals } from '../../core/objects';
import type { Dropdown } from './Dropdown';
import { drawPending } from './frame';
import { drawChoice } from './selection';
import type { OptionRecord, SourceAnswer, SourceEntry } from './settings';

export const asksAtEachSearch = ({ settings }: Dropdown): boolean =>
  Boolean(settings.source) && settings.reload === 'typeahead';

export const asksAtOpening = ({ settings, hasSourceAnswered }: Dropdown): boolean =>
  !hasSourceAnswered || settings.reload === 'open' || settings.reload === 'typeahead';

/**
 * Asks the source; false when there is none. The action runs after the answer, in place of filling the list anew.
 * Only the answer to the last request counts, and one that fails leaves the options as they are.
 */
export function callSource(
  this: Dropdown,
  afterAnswer?: (() => void) | null,
  ignoresSearch = false,
): boolean {
  const { source, sourceArguments } = this.settings;
  if (!source) return false;
  const term = !ignoresSearch && this.isOpen() ? String(this.searchInput?.val() ?? '') : '';
  const isCurrent = this.ticket('source');
  this.isFiltering = false;
  this.isSourcePending = true;
  this.unhighlightOptions();
  drawPending(this);
  this.ask('start');
  this.raise('requeststart');

  const finish = (entries: readonly SourceEntry[]): void => {
    this.isSourcePending = false;
    takeAwaitedCode(this);
    drawPending(this);
    this.ask('complete');
    this.raise('requestend', term, entries);
    if (typeof afterAnswer === 'function') afterAnswer();
    else if (this.list) this.updateList(term);
  };
  const answer: SourceAnswer = (given, keepsOptions) => {
    if (!isCurrent()) return;
    const entries = [given ?? []].flat();
    // What is being typed makes an answer outdated, but the first one is better than an empty list.
    if (!this.isFiltering || !asksAtEachSearch(this) || !this.hasSourceAnswered)
      takeOver(this, entries, Boolean(keepsOptions));
    finish(entries);
  };

  if (typeof source === 'function') source(answer, term, sourceArguments as never);
  else if (typeof source === 'object') answer([source].flat());
  else
    $.getJSON(String(source))
      .done((entries: SourceEntry[]) => answer(entries))
      .fail(() => isCurrent() && finish([]));
  return true;
}

/** Forgets the source's answer and drops the request that runs: both belong to a source that was replaced. */
export function forgetSource(dropdown: Dropdown): void {
  dropdown.hasSourceAnswered = false;
  dropRequest(dropdown);
}
/** Drops the request that runs, and says so: a busy indicator would block the field for good. */
export function dropRequest(dropdown: Dropdown): void {
  if (!dropdown.isSourcePending) return;
  dropdown.ticket('source');
  dropdown.isSourcePending = false;
  dropdown.ask('complete');
  dropdown.raise('requestend', '', []);
}

function takeOver(dropdown: Dropdown, entries: readonly SourceEntry[], keepsOptions: boolean): void {
  dropdown.hasSourceAnswered = true;
  if (equals(entries, dropdown.dataset)) return;
  dropdown.dataset = deepCopy(entries); // a source may fill the same list again
  if (keepsOptions) return;
  takeAwaitedCode(dropdown); // while the options show whether another choice has come after it

  // The answer changes no choice. What is selected and no longer offered stays, hidden.
  const { multiple } = dropdown.settings;
  const usesMarks = !dropdown.hasChosen && hasMark(entries);
  const kept = usesMarks && !multiple ? [] : dropdown.selectedOptions;
  const values = new Set(kept.map((option) => option.value));
  const fresh = document.createDocumentFragment();
  for (const entry of entries) fresh.append(elementOf(entry, values, usesMarks));
  const offered = new Set([...fresh.querySelectorAll('option')].map((option) => option.value));
  for (const { value, text } of kept)
    if (!offered.has(value))
      fresh.append(Object.assign(new Option(text, value, true, true), { className: 'hidden' }));
  const hasSelected = Boolean(fresh.querySelector('[selected]'));
  dropdown.element.empty().append(fresh);
  if (!hasSelected) dropdown.deselectAll();
  if (!dropdown.hasChosen) dropdown.standing = dropdown.selectedOptions[0];
  dropdown.setListIcon();
  dropdown.setDisplayedValues();
}

const keyText = (value: unknown): string => String(value ?? '');

const hasMark = (entries: readonly SourceEntry[]): boolean =>
  entries.some((entry) => typeof entry === 'object' && (entry.selected || hasMark(entry.options ?? [])));

function elementOf(entry: SourceEntry, chosenValues: ReadonlySet<string>, usesMarks: boolean): HTMLElement {
  const record: OptionRecord = typeof entry === 'object' ? entry : { value: entry };
  if (record.group) {
    const group = document.createElement('optgroup');
    group.label = record.group;
    for (const each of record.options ?? []) group.append(elementOf(each, chosenValues, usesMarks));
    return group;
  }
  const option = document.createElement('option');
  if (record.id !== undefined) option.id = keyText(record.id);
  option.value = keyText(record.value);
  option.defaultSelected = (usesMarks && Boolean(record.selected)) || chosenValues.has(option.value);
  option.disabled = Boolean(record.disabled);
  option.textContent = String(record.label ?? '') || String(record.value ?? '');
  return option;
}

/** Chooses the code that was set before its option was there, unless another choice has come after it. */
export function takeAwaitedCode(dropdown: Dropdown): void {
  const { awaited } = dropdown;
  if (!awaited) return;
  const { options, selectedOptions } = dropdown;
  // When the list changes, the browser may select another option, which is nobody's choice.
  const isOutdated = awaited.standing.length
    ? awaited.standing.some((option) => !option.selected && options.includes(option))
    : selectedOptions.length > 0 && equals(options, awaited.offered);
  const option = isOutdated ? undefined : optionOfCode(dropdown, awaited.code);
  awaited.standing = selectedOptions;
  awaited.offered = options;
  if (isOutdated || option) dropdown.awaited = undefined;
  if (option && !option.selected) dropdown.selectOption(option, true);
}

const optionOfCode = ({ options }: Dropdown, code: unknown): HTMLOptionElement | undefined =>
  options.find(({ value }) => value === keyText(code));

/**
 * Chooses the option with this value, without events. The source is asked for a value that no option has; a
 * single dropdown chooses nothing until then.
 */
export function setCode(this: Dropdown, code: unknown = ''): void {
  this.awaited = { code, standing: [], offered: [] };
  takeAwaitedCode(this);
  if (!this.awaited) return;
  if (!this.settings.multiple) {
    this.element.val(''); // the blank option, or none
    this.awaited.standing = this.selectedOptions;
    drawChoice(this);
  }
  this.callSource(() => {
    if (this.list) this.updateList();
  }, true);
}
