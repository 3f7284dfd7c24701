// When the field counts as active: the focus may wander between its input, its buttons and its lists.
import $ from 'jquery';
import { breakpoints } from '../../page/breakpoints';
import type { SearchField } from './SearchField';

export function bindFocus(field: SearchField): void {
  const { wrapper } = field;
  field.on('focus', () => field.handleFocus());
  field.on('click', () => field.handleClick());
  field.on('keydown', (event) => field.handleKeydown(event));
  field.on('blur safe-blur listclose', () => field.handleSafeBlur());
  if (!field.isCollapsible) return;
  field.listen(wrapper, 'focusin', () => field.handleFocus());
  field.listen(wrapper, 'focusout', () => field.handleBlur());
  field.listen(wrapper, 'keydown', (event) => {
    if (event.target !== field.input) field.handleKeydown(event);
  });
  field.listen(wrapper, 'collapse', () => void field.collapse());
}

export function handleFocus(this: SearchField): void {
  this.setAsActive();
}

export function setAsActive(this: SearchField, isForced = false, takesFocus = false): void {
  if (!isForced && this.wrapper.hasClass('active')) return;
  // First of all, since expanding may move the field, which focuses it once more.
  this.setClass(this.wrapper, `has-focus active ${this.isContainedByFlexToolbar ? 'is-open' : ''}`);
  this.setClass(this.toolbarParent, 'searchfield-active');
  this.addDocumentDeactivationEvents();
  if (this.isCurrentlyCollapsible || this.isContainedByFlexToolbar) void this.expand(true);
  if (!this.isExpanded && takesFocus) this.input?.focus();
}

/** Looks one frame later whether the focus has left all parts, and then lets the field rest. */
export function handleSafeBlur(this: SearchField): void {
  this.blurTimer?.destroy(true);
  this.blurTimer = this.inLoop({ duration: 1, timeoutCallback: () => deactivate(this) });
}

function deactivate(field: SearchField): void {
  field.blurTimer = undefined;
  if (field.isFocused) {
    delete field.settings.value;
    return;
  }
  field.settings.value = field.text;
  field.setClass(field.wrapper, 'has-focus active', false);
  field.removeDocumentDeactivationEvents();
  field.clearResponsiveState();
  const closes = field.isCollapsible || breakpoints.isBelow('phone-to-tablet');
  if (field.isCurrentlyCollapsible) void field.collapse();
  else if (field.isContainedByFlexToolbar && closes) field.setClass(field.wrapper, 'is-open', false);
}

/** Hears clicks and focus elsewhere, which tell that a menu or list has given the focus away. */
export function addDocumentDeactivationEvents(this: SearchField): void {
  this.removeDocumentDeactivationEvents();
  this.listen(document, 'click.active touchend.active focusin.active', () => this.handleSafeBlur());
}
export function removeDocumentDeactivationEvents(this: SearchField): void {
  this.off('.active');
}

export function handleKeydown(this: SearchField, event: JQuery.TriggeredEvent): void {
  const { key = '', ctrlKey } = event;
  if (ctrlKey && key === 'Backspace' && !this.element.is('[readonly]')) this.element.val('').trigger('input');
  if (key === 'Tab') this.handleSafeBlur();
  // An open list of results has taken the arrow key for itself.
  if (!/^(?:Arrow)?(?:Up|Down)$/.test(key) || event.isDefaultPrevented() || !this.isContainedByFlexToolbar)
    return;
  if ((this.toolbarFlexItem?.toolbarAPI?.items.length ?? 0) > 1) void this.collapse();
}

export function saveFocus(this: SearchField): void {
  const [focused] = this.wrapper.find($(document.activeElement ?? []) as JQuery);
  this.focusElem = focused;
}
export function restoreFocus(this: SearchField): void {
  this.focusElem?.focus();
  this.focusElem = undefined;
}
