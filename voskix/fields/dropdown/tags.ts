// The choice as tags inside the field.
import { escapeHTML } from '../../core/escape';
import { stripHTML } from '../../core/sanitize';
import type { Tag, TagSettings } from '../tag/Tag';
import { TagList } from '../taglist/TagList';
import type { Dropdown } from './Dropdown';
import { textElementOf } from './field';
import { drawChoice, raiseChange } from './selection';

/**
 * `tagSettings` is spread in the middle, so it may overrule `dismissible` but not the content, the
 * value or the handlers that follow. A click handler in the dropdown's own settings wins; the one
 * in `tagSettings` steps in only when that is undefined.
 */
export function toTagData(this: Dropdown): Partial<TagSettings>[] {
  const { tagSettings, clickHandler = tagSettings.clickHandler } = this.settings;
  return this.selectedOptions.map((option) => ({
    dismissible: true,
    ...tagSettings,
    content: escapeHTML(option.text),
    value: stripHTML(option.value),
    disabled: this.isDisabled() || this.isReadonly() || tagSettings.disabled,
    clickHandler,
    dismissHandler: (tag: Tag) => dismiss(this, tag, option),
  }));
}

/**
 * The dismiss handler runs first, while the option is still selected, and its return value is
 * ignored, so it cannot keep the tag.
 */
function dismiss(dropdown: Dropdown, tag: Tag, option: HTMLOptionElement): void {
  const { tagSettings, dismissHandler = tagSettings.dismissHandler } = dropdown.settings;
  dismissHandler?.(tag);
  dropdown.deselect(option);
  // Counts as a choice, so that `selected` marks in a later answer of the source do not bring the
  // option back.
  dropdown.hasChosen = true;
  drawChoice(dropdown);
  if (dropdown.isOpen()) dropdown.updateList();
  // The tag list hands the focus on to a neighbour, if there is one.
  dropdown.activate(dropdown.isOpen());
  raiseChange(dropdown, option, false);
}

export function renderTagList(this: Dropdown): void {
  const container = textElementOf(this);
  const [element] = container;
  if (!element) return;
  const tags = this.toTagData();
  if (this.tagListAPI) this.tagListAPI.updated({ tags });
  else {
    container.empty();
    this.tagListAPI = this.own(new TagList(element, { tags }));
    this.setPlaceholder(); // which the style sheet shows only in an empty list
  }
  // A text such as "120px" gives 120, while null or "none" gives NaN and so no limit.
  const maxHeight = Number.parseInt(String(this.settings.tagListMaxHeight), 10);
  container
    .addClass('tag-list')
    .toggleClass('empty', !tags.length)
    .toggleClass('scrollable', !Number.isNaN(maxHeight))
    .css('max-height', tags.length && !Number.isNaN(maxHeight) ? maxHeight : '');
  // Measured only now, because the tags and the maximum height decide whether the content
  // overflows.
  this.pseudoElem
    .addClass('has-tags')
    .toggleClass('has-scrollbar', element.scrollHeight > element.clientHeight);
  this.position(true);
}

export function removeTagList(dropdown: Dropdown): void {
  if (!dropdown.tagListAPI) return;
  dropdown.tagListAPI.destroy();
  // Cleared so that the next `renderTagList` builds a new list instead of updating the destroyed
  // one.
  dropdown.tagListAPI = undefined;
  textElementOf(dropdown).removeAttr('class').removeAttr('style');
  dropdown.pseudoElem.removeClass('has-tags has-scrollbar');
}

/** Shows the first tags again. */
export function scrollTagList(this: Dropdown): void {
  if (this.tagListAPI) this.tagListAPI.element.scrollTop = 0;
}
