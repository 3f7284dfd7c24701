// The wrapper of the field, its icon and its buttons.
import $ from 'jquery';
import { Environment } from '../../core/Environment';
import { createIcon, createIconElement } from '../../core/icons';
import { translate } from '../../locale/translate';
import '../../overlays/button/Button';
import { Clearable } from '../clearable/Clearable';
import type { SearchField } from './SearchField';

/**
 * Puts the input into a wrapper, unless its parent already is one, so that building again nests
 * nothing. makeClearable and buildButtons work on field.wrapper, so this has to run before them.
 */
export function buildWrapper(field: SearchField): void {
  const { element } = field;
  const WRAPPERS = '.searchfield-wrapper, .toolbar-searchfield-wrapper';
  if (!element.parent().is(WRAPPERS)) {
    // Wrapping moves the input within the document, which costs it the focus. That is why the
    // focus is read before the move and given back after it.
    const hadFocus = element.is(':focus');
    element.wrap('<div class="searchfield-wrapper">');
    if (hadFocus) field.input?.focus();
  }
  const wrapper = element.parent();
  field.wrapper = wrapper;
  field.setClass(element, 'searchfield');
  field.setClass(wrapper, 'searchfield-wrapper');
  if (field.toolbarParent) field.setClass(wrapper, 'toolbar-searchfield-wrapper');
  field.setClass(wrapper, field.isCollapsible ? 'is-collapsible' : 'non-collapsible');
  if (element.hasClass('alternate')) field.setClass(wrapper, 'alternate');
  // Unlike alternate, which stays on the input as well, context moves from the input to the
  // wrapper.
  if (element.hasClass('context')) {
    field.setClass(wrapper, 'context');
    field.setClass(element, 'context', false);
  }
  // An icon that already stands in the wrapper is moved behind the input, so no second one is
  // made. One with the class close does not count.
  const standing = wrapper.children('.icon').not('.close').first();
  const icon = standing.length ? standing : createIconElement('search');
  field.own(icon.addClass('searchfield-icon').insertAfter(element));
}

export function makeClearable(this: SearchField): void {
  const { tabbable } = this.settings;
  this.xButton = this.own(new Clearable(this.element, { tabbable })).xButton;
  this.setClass(this.wrapper, 'has-close-icon-button');
  this.mark(this.xButton, 'btn-close');
  this.on('cleared', () => this.checkContents());
  this.listen(this.xButton, 'blur', () => {
    if (!this.xButton.hasClass('collapsed')) this.handleSafeBlur();
  });
  // Safari does not focus a button on a click, so there the field also notes whether the pointer
  // is over the clear button.
  if (!Environment.browser.isSafari()) return;
  this.listen(this.xButton, 'mouseover.clearable mouseleave.clearable', ({ type }) => {
    this.closeButtonHover = type === 'mouseover';
  });
}

/**
 * Appends to the wrapper, so the order of the calls is the order of the buttons. With an icon, the
 * label gets the class audible; without one, it is the plain text of the button.
 */
function addButton(field: SearchField, classes: string, label: string, icon?: string): JQuery {
  const button = $('<button type="button">').addClass(classes).appendTo(field.wrapper);
  button.append(icon ? createIcon(icon) : '', $('<span>').toggleClass('audible', Boolean(icon)).text(label));
  field.childControl(field.own(button), 'button');
  field.listen(button, 'blur', () => field.handleSafeBlur());
  return button;
}

export function buildButtons(field: SearchField): void {
  const { button, goButtonCopy } = field.settings;
  // Empty sets stand for buttons that are not built. The width sums can then ask them unchecked,
  // as outerWidth of an empty set is undefined and counts as 0.
  field.customButton = field.goButton = field.collapseButton = $();
  if (button) {
    field.customButton = addButton(
      field,
      'btn-icon custom-button',
      button.text ?? translate('Search'),
      button.icon,
    );
    field.listen(field.customButton, 'click', (event) => void button.click?.(event, field.text));
  }
  if (field.hasGoButton()) {
    // An empty goButtonCopy gives way to the translated word, while an empty text of the custom
    // button is kept.
    field.goButton = addButton(field, 'btn-secondary go-button', goButtonCopy || translate('Go'));
    field.listen(field.goButton, 'click', (event) => {
      field.handleGoButtonClick(event);
      field.handleGoButtonFocus();
    });
  }
  if (field.isCollapsible && field.isContainedByFlexToolbar) {
    field.collapseButton = addButton(
      field,
      'btn-icon collapse-button',
      translate('CloseSearch'),
      'caret-right',
    );
    field.listen(field.collapseButton, 'keydown click', (event) => {
      event.stopPropagation(); // the wrapper would take it for a reason to expand
      void field.collapseResponsive(event);
    });
  }
}

export function handleGoButtonClick(this: SearchField, event: JQuery.TriggeredEvent): void {
  this.settings.goButtonAction?.(event, this.text, this.getSelectedCategories());
}
