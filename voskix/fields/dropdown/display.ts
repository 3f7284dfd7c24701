// What the closed field shows and says of the choice.
import $ from 'jquery';
import { audibleText } from '../../core/audibleText';
import { escapeHTML } from '../../core/escape';
import { Tooltip } from '../../overlays/tooltip/Tooltip';
import type { Dropdown } from './Dropdown';
import { textElementOf } from './field';
import { followWidth } from './position';
import { badgeClassOf } from './rows';
import { removeTagList } from './tags';

export function labelTextOf({ labelText, label, inlineLabelText, element }: Dropdown): string {
  if (labelText) return labelText;
  const text =
    label.first().not(element.parents()).text() || inlineLabelText.text() || element.attr('aria-label');
  return (text ?? element.prev().text()).trim();
}

export function getOptionText(
  this: Dropdown,
  options: Iterable<HTMLOptionElement> = this.selectedOptions,
): string {
  return [...options]
    .filter((option) => !option.classList.contains('clear'))
    .map((option) => option.text)
    .join(', ');
}

export function setDisplayedValues(this: Dropdown): void {
  const chosen = this.selectedOptions;
  this.shownOptions = chosen;
  if (this.settings.showTags) this.renderTagList();
  else {
    removeTagList(this);
    const maxLength = Number(this.element.attr('maxlength')) || undefined;
    const text = this.getOptionText(chosen).slice(0, maxLength).trim();
    const audible = audibleText(`${labelTextOf(this)} `);
    textElementOf(this).text(text).prepend(audible);
    this.setPlaceholder(text);
    // The search field covers the field, so it shows the choice until something is typed.
    if (!this.settings.showSearchUnderSelected) this.searchInput?.attr('placeholder', shownTextOf(this));
    followWidth(this);
  }
  this.previousActiveDescendant = chosen[0]?.value;
  this.renderPseudoElemLabel();
  this.updateItemIcon(chosen);
  this.setBadge(chosen[0]);
}

export const shownTextOf = (dropdown: Dropdown): string =>
  dropdown.getOptionText() || (dropdown.placeholder?.text ?? '');

export function setPlaceholder(this: Dropdown, shownText?: string): void {
  const text = this.placeholder?.text ?? this.element.attr('placeholder');
  this.placeholder = text ? { text, elem: textElementOf(this) } : undefined;
  this.placeholder?.elem.attr('data-placeholder-text', shownText ? '' : this.placeholder.text);
}

/** Names the field by its label and its choice, or by its error. */
export function renderPseudoElemLabel(this: Dropdown): void {
  const state = this.pseudoElem.hasClass('error')
    ? this.element.parent().find('.error-message .message-text').text()
    : this.selectedOptions.map((option) => option.text).join(', ');
  this.pseudoElem.attr('aria-label', `${labelTextOf(this)}, ${state}`);
}

export function setBadge(this: Dropdown, given?: HTMLOptionElement | JQuery<HTMLOptionElement>): void {
  if (!this.badges) return;
  const [option] = $(given ?? []);
  const standing = this.wrapper.children('.badge').add(this.element.siblings('.badge'));
  const badge = standing.length ? standing : $('<span>').appendTo(this.wrapper);
  badge.attr('class', badgeClassOf(option)).text(option?.dataset.badge ?? '');
}

/** Gives the closed field a tooltip with the option's title, or with the whole of a text that is cut off. */
export function toggleTooltip(this: Dropdown): void {
  const [text] = this.isOpen() ? [] : textElementOf(this);
  const isCut = text && !this.tagListAPI && text.scrollWidth > text.clientWidth;
  const content = text && (this.selectedOptions[0]?.title || (isCut && this.getOptionText()));
  this.tooltipApi?.destroy();
  // As a function, the content is never taken for an id or the key of a text.
  this.tooltipApi = content
    ? new Tooltip(this.pseudoElem, { content: () => escapeHTML(content) })
    : undefined;
}
