// The rows of the list: the markup of an option, and the way from an item back to its option.
import $ from 'jquery';
import { escapeHTML } from '../../core/escape';
import { translate } from '../../locale/translate';
import { markMatches } from '../listfilter/markMatches';
import type { Dropdown } from './Dropdown';
import type { IconEntry } from './listIcons';

/** One option of the open list. Search and keys work on rows, so they read nothing from the page. */
export interface Row {
  readonly option: HTMLOptionElement;
  readonly text: string;
  /** The place among the rows. */
  readonly position: number;
  readonly icon: IconEntry | undefined;
  /** The header that the row stands under, by its place among the headers; -1 for none. */
  readonly header: number;
  /** Whether the page has hidden the option by its class. */
  readonly isConcealed: boolean;
  /** Whether the row is neither concealed nor filtered out. */
  isShown: boolean;
  /** The `li`. With virtual scrolling, only the rows that are drawn have one. */
  item?: HTMLElement;
  /** The term that is marked in the item. */
  mark: string;
}

const OWN_DATA = new Set(['data-badge', 'data-badge-color', 'data-val', 'data-icon']);
const keyOf = (value: string): string => value.replaceAll('"', '/quot/');

/** Asks for a class. Few options have any, and asking for the list of classes would make one for each. */
export const hasClass = (option: Element, name: string): boolean =>
  option.className !== '' && option.classList.contains(name);

export const isDisabled = (option: HTMLOptionElement): boolean =>
  option.disabled ||
  hasClass(option, 'is-disabled') ||
  (option.parentNode instanceof HTMLOptGroupElement && option.parentNode.disabled);

export const badgeClassOf = (option?: HTMLElement): string =>
  `badge ${option?.getAttribute('data-badge-color') || 'azure07'}`;

export const textOf = (option: HTMLOptionElement): string =>
  option.text || (option.classList.contains('clear') ? translate('ClearSelection') : '');

const iconOf = ({ listIcon }: Dropdown, option: HTMLOptionElement): IconEntry | undefined =>
  listIcon.hasIcons ? listIcon.items[option.index] : undefined;

type Content = Pick<Row, 'option' | 'text' | 'icon'>;

/** The markup inside a row's link: icon, text and badge. */
export function contentOf({ option, text, icon }: Content, pattern?: RegExp): string {
  const badge = option.getAttribute('data-badge');
  return (
    (icon?.html ?? '') +
    (pattern
      ? markMatches(text, pattern, '<span class="dropdown-highlight">', '</span>')
      : escapeHTML(text)) +
    (badge ? `<span class="${escapeHTML(badgeClassOf(option))}">${escapeHTML(badge)}</span>` : '')
  );
}

export function itemMarkup(row: Content & Pick<Row, 'position'>, pattern?: RegExp): string {
  const { option, position, icon, text } = row;
  const { selected, className } = option;
  const disabled = isDisabled(option);
  let classes = 'dropdown-option';
  if (selected) classes += ' is-selected';
  if (disabled) classes += ' is-disabled';
  if (className) classes += ` ${escapeHTML(className)}`;
  if (icon?.isSwatch) classes += ' is-swatch';
  let copied = '';
  for (const name of option.getAttributeNames())
    if (name === 'title' || (name.startsWith('data-') && !OWN_DATA.has(name)))
      copied += ` ${name}="${escapeHTML(option.getAttribute(name))}"`;
  let marks = hasClass(option, 'clear') ? ' class="clear-selection"' : '';
  if (disabled) marks += ' aria-disabled="true"';
  if (!text) marks += ` aria-label="${escapeHTML(translate('Blank'))}"`;
  return (
    `<li class="${classes}" data-val="${escapeHTML(keyOf(option.getAttribute('value') ?? option.innerHTML))}"` +
    `${copied} role="none"><a id="list-option-${position}" href="#"${marks} role="option" ` +
    `aria-selected="${selected}" tabindex="${position ? -1 : 0}">${contentOf(row, pattern)}</a></li>`
  );
}

export function buildLiOption(
  this: Dropdown,
  option: HTMLOptionElement,
  position: number,
  term?: string,
): string {
  const row = { option, position, text: textOf(option), icon: iconOf(this, option) };
  return itemMarkup(row, term ? this.getSearchRegex(term) : undefined);
}
export function buildLiHeader(text: string): string {
  return `<li class="group-label" role="presentation">${escapeHTML(text)}</li>`;
}

export function drawSelected(item: HTMLElement | undefined, isSelected: boolean): void {
  if (!item || item.classList.contains('is-selected') === isSelected) return;
  item.classList.toggle('is-selected', isSelected);
  item.firstElementChild?.setAttribute('aria-selected', String(isSelected));
}

/** Shows in an option's item whether it is chosen. */
export function renderListItem(this: Dropdown, option: HTMLOptionElement): void {
  drawSelected(rowOf(this, option)?.item, option.selected);
}

/** The row of an option or a list item. */
export const rowOf = ({ rows }: Dropdown, element: Element | undefined): Row | undefined =>
  element && rows.find((row) => row.option === element || row.item === element);

/** The option that a list item stands for. An element that names no value comes back as it is. */
export function correctValue(this: Dropdown, target: JQuery | HTMLElement): JQuery {
  const item = $(target);
  const row = rowOf(this, item[0]); // which also tells options of equal value apart
  if (row) return $<HTMLElement>(row.option);
  const value = item.attr('data-val') ?? item.attr('value');
  if (value === undefined) return item;
  const key = keyOf(value);
  const { options } = this;
  const exact = options.filter((option) => option.value === key);
  return $<HTMLElement>(
    exact.length === 1
      ? exact
      : options.filter((option) => option.text === key || keyOf(option.value) === key),
  );
}
