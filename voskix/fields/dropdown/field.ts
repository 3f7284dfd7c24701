// The field that stands in for the `select`: its markup, and whether it is enabled, read-only or disabled.
import $ from 'jquery';
import { escapeHTML } from '../../core/escape';
import { createIconElement } from '../../core/icons';
import { labelsById } from '../../core/labelsOf';
import { uniqueId } from '../../core/uniqueId';
import type { Dropdown } from './Dropdown';

const INPUT_SIZES = ['xs', 'sm', 'lg'];
const SIZE_SUFFIXES = ['-xs', '-sm', '-mm', '-md', '-lg'];

export const alignmentOf = (select: JQuery): string =>
  ['text-align-reverse', 'text-align-center'].find((name) => select.hasClass(name)) ?? '';

/** The element of the field that holds its text or its tags. */
export const textElementOf = (dropdown: Dropdown): JQuery => dropdown.pseudoElem.children('span').first();

function fieldClasses(select: JQuery): string {
  const size = INPUT_SIZES.find((each) => select.hasClass(`dropdown-${each}`));
  const suffixes = SIZE_SUFFIXES.filter((suffix) => select.attr('class')?.includes(suffix));
  return [
    'dropdown',
    size && `input-${size}`,
    alignmentOf(select),
    ...suffixes.map((each) => `dropdown${each}`),
  ]
    .filter(Boolean)
    .join(' ');
}

/** Puts the wrapper with the field and its icon after the `select`, or takes over those that stand in the markup. */
export function buildField(dropdown: Dropdown): void {
  const { element: select } = dropdown;
  const id = findLabels(dropdown);
  if (!select.attr('class')) dropdown.setClass(select, 'dropdown');
  dropdown.isHidden = /display:\s*none/.test(select.attr('style') ?? '');
  dropdown.isInGrid = select.closest('.datagrid-cell-wrapper').length > 0;
  dropdown.isShortField = select.closest('.field-short').length > 0;
  dropdown.setAttr(select, { hidden: '' });

  const afterLabel = dropdown.isInlineLabel ? dropdown.inlineLabel.next() : $();
  const found = select.parent().add(select.next()).add(afterLabel).filter('.dropdown-wrapper').first();
  dropdown.isWrapped = found.length > 0;
  const wrapper = dropdown.isWrapped ? found : $('<div class="dropdown-wrapper">').insertAfter(select);
  if (!select.parent().is(wrapper)) dropdown.own(wrapper);
  dropdown.wrapper = wrapper;
  dropdown.trigger = wrapper.find('.trigger');

  const standing = dropdown.isWrapped ? wrapper.find('div.dropdown') : $(`div#${$.escapeSelector(id)}-shdo`);
  const field = dropdown.own(standing.length ? standing.first() : $('<div>'));
  if (!wrapper.has(field[0] as HTMLElement).length) wrapper.append(field);
  if (!field.children('span').length) field.append('<span>');
  dropdown.pseudoElem = field.attr({
    ...dropdown.getDataAttributes(select[0]?.attributes, 'data-validate')?.obj,
    id: `${id}-shdo`,
    class: fieldClasses(select),
    role: 'combobox',
    'aria-haspopup': 'listbox',
    'aria-autocomplete': 'list',
    'aria-expanded': 'false',
  });
  // A page that collects or fills its form by a "data-" attribute finds the field too, with the attribute's copy.
  Object.defineProperty(field[0] as HTMLElement, 'value', {
    configurable: true,
    get: () => select.val() ?? '',
    set: () => {},
  });

  const icon = wrapper.children('.icon').first();
  const iconName = dropdown.settings.dropdownIcon || 'dropdown';
  dropdown.icon = dropdown.own(icon.length ? icon : createIconElement(iconName).appendTo(wrapper));
  dropdown.undo(() => {
    dropdown.tagListAPI?.destroy();
    dropdown.tooltipApi?.destroy();
    dropdown.tagListAPI = dropdown.tooltipApi = undefined;
  });
}

/** Finds the labels of the `select` and gives its id, which it gets here if it has none. */
function findLabels(dropdown: Dropdown): string {
  const { element: select } = dropdown;
  const id = select.attr('id') || uniqueId(select, 'dropdown');
  if (!select.attr('id')) {
    dropdown.setAttr(select, { id });
    dropdown.setAttr(select.parent().find('label').first(), { for: id });
  }
  dropdown.label = labelsById(select);
  dropdown.inlineLabel = select.closest('label');
  dropdown.inlineLabelText = dropdown.inlineLabel.children('.label-text');
  dropdown.isInlineLabel = select.parent().hasClass('inline');
  return id;
}

/** Brings the field and the `select` in line with the settings and with each other. */
export function applySettings(dropdown: Dropdown): void {
  const { element: select, pseudoElem, settings } = dropdown;
  const first = select[0]?.querySelector('option');
  // A single `select` chooses its first option by itself, and that is nobody's choice.
  const dropsFirst = settings.multiple && !select.prop('multiple') && first && !first.defaultSelected;
  dropdown.setAttr(select, { multiple: settings.multiple ? '' : null });
  if (dropsFirst) first.selected = false;
  pseudoElem.addClass(settings.cssClass ?? '');
  dropdown.mark(pseudoElem, 'dropdown');
  drawState(dropdown);
}

function drawState(dropdown: Dropdown): void {
  const { element: select, pseudoElem } = dropdown;
  const isDisabled = dropdown.isDisabled();
  const isReadonly = !isDisabled && select.is('[readonly]');
  dropdown.showLocked(pseudoElem, isDisabled, isReadonly);
  pseudoElem.prop({ disabled: isDisabled, readOnly: isReadonly }).attr({
    tabindex: isDisabled ? -1 : 0,
    'aria-disabled': isDisabled ? 'true' : null,
    'aria-readonly': isReadonly ? 'true' : null,
  });
}

function setState(dropdown: Dropdown, state: 'enabled' | 'readonly' | 'disabled'): void {
  dropdown.element.prop('disabled', state === 'disabled').attr('readonly', state === 'readonly' ? '' : null);
  followState(dropdown);
}
/** Takes over the state of the `select`, which the page may have changed itself. */
export function followState(dropdown: Dropdown): void {
  const isDisabled = dropdown.isDisabled();
  if (isDisabled || dropdown.element.is('[readonly]')) dropdown.closeList('cancel');
  if (isDisabled) dropdown.pseudoElem[0]?.blur();
  drawState(dropdown);
  if (dropdown.tagListAPI) dropdown.renderTagList();
}
export function enable(this: Dropdown): void {
  setState(this, 'enabled');
}
export function readonly(this: Dropdown): void {
  setState(this, 'readonly');
}
export function disable(this: Dropdown): void {
  setState(this, 'disabled');
}

/** Hides the field of a `select` that the page had hidden, and gives the tags their placeholder. */
export function setInitial(this: Dropdown): void {
  if (this.isHidden) this.wrapper.addClass('hidden');
  if (this.settings.showSearchUnderSelected) this.setPlaceholder(this.tagListAPI ? '' : this.getOptionText());
}
/** Gives the field the width that the `select` has in its style attribute. */
export function setWidth(this: Dropdown): void {
  const width = this.element[0]?.style.width;
  if (width) this.wrapper.css({ width });
}

type Attribute = Pick<Attr, 'name' | 'value'>;

/** The "data-" attributes of a list, as a record and as markup. */
export function getDataAttributes(
  attributes: Iterable<Attribute> | Attribute | null | undefined,
  excluded: string | readonly string[] = [],
): { obj: Record<string, string>; str: string } | undefined {
  if (!attributes) return undefined;
  const found = (Symbol.iterator in attributes ? [...attributes] : [attributes]).filter(
    ({ name }) => name.startsWith('data-') && ![excluded].flat().includes(name),
  );
  return {
    obj: Object.fromEntries(found.map(({ name, value }) => [name, value])),
    str: found.map(({ name, value }) => ` ${name}="${escapeHTML(value)}"`).join(''),
  };
}
