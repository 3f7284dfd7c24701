// Expanding and collapsing. On a phone the open field lies over its whole toolbar.
import $ from 'jquery';
import { controlOf } from '../../core/Control';
import { Environment } from '../../core/Environment';
import { raise } from '../../core/raise';
import type { SearchField } from './SearchField';
import { TOOLBARSEARCHFIELD_EXPAND_SIZE } from './settings';
import { clearWidths } from './widths';

const TRANSITION_FRAMES = 10;

/** Runs the last step of a transition when its time is over. The promise also ends when the control does. */
const afterTransition = (field: SearchField, finish: () => void): Promise<void> =>
  new Promise((resolve) => {
    field.undo(resolve);
    field.inLoop({
      duration: TRANSITION_FRAMES,
      timeoutCallback() {
        // Runs before the promise resolves, so whoever awaits expand or collapse finds the final
        // flags.
        finish();
        resolve();
      },
    });
  });

const tellToolbar = ({ toolbarParent }: SearchField, type: string, ...extra: object[]): void =>
  void $(toolbarParent ?? []).triggerHandler(type, extra);

export async function expand(this: SearchField, noFocus = false): Promise<void> {
  // One transition at a time. A request during collapsing is dropped here, and the end of collapse
  // makes up for it if the field is active again.
  if (this.isExpanded || this.isExpanding || this.isCollapsing) return;
  this.isExpanding = true;
  if (this.shouldBeFullWidth()) this.appendToParent();
  clearWidths(this);
  // Measured after the field may have left the button set. A width of 312.6 counts as 312 before
  // the extra size is added, and a missing button set as 0.
  const room = {
    buttonset: Math.trunc($(this.buttonsetElem ?? []).width() ?? 0) + TOOLBARSEARCHFIELD_EXPAND_SIZE,
  };
  if (!this.isContainedByFlexToolbar) this.setClass(this.wrapper, 'is-open');
  this.calculateOpenWidth();
  this.setOpenWidth();
  // Even with noFocus the input takes the focus if another part of the field has it, and on iOS if
  // any part has. In a flex toolbar the focus stays where it is.
  const isOnButton = this.isFocused && document.activeElement !== this.input;
  const wantsFocus = !noFocus || isOnButton || (Environment.os.name === 'ios' && this.isFocused);
  if (wantsFocus && !this.isContainedByFlexToolbar) this.input?.focus();
  this.raise('beforeexpand');
  tellToolbar(this, 'recalculate-buttons', room);

  await afterTransition(this, () => {
    tellToolbar(this, 'recalculate-buttons', room);
    this.raise('expanded');
    this.isExpanding = false;
    this.isExpanded = true;
    this.xButton.removeClass('collapsed');
    // If the focus left during the transition, collapse returned at once because the field was
    // still expanding. The check is therefore repeated now, unless a move is about to give the
    // focus back.
    if (this.isCurrentlyCollapsible && !this.isFocused && !this.focusElem) this.handleSafeBlur();
  });
}

export async function collapse(this: SearchField): Promise<void> {
  if (this.isExpanding && !this.isExpanded && !this.isCollapsing) return;
  // Set before the field moves back: restoring the focus there fires a focus event, and expand
  // would open the field again if this flag were not up.
  this.isCollapsing = true;
  clearWidths(this);
  this.appendToButtonset();
  this.checkContents();
  if (this.toolbarParent) this.setInitalWidth();
  this.clearResponsiveState();
  this.setClass(this.wrapper, 'active is-open', false);
  if (this.isContainedByFlexToolbar || !this.isFocused) this.setClass(this.wrapper, 'has-focus', false);
  controlOf(this.categoryButton, 'popupmenu')?.close(false, true);
  this.raise('beforecollapse');
  this.isExpanded = this.isExpanding = false;

  await afterTransition(this, () => {
    this.isCollapsing = false;
    tellToolbar(this, 'recalculate-buttons');
    this.raise('collapsed');
    this.xButton.addClass('collapsed');
    // The focus has come back meanwhile, and nobody can type into a collapsed field.
    if (this.wrapper.hasClass('active')) this.setAsActive(true);
  });
}

/** Answers the collapse button, and then tells a flex toolbar how many items the focus is to move on. */
export async function collapseResponsive(this: SearchField, event?: JQuery.TriggeredEvent): Promise<void> {
  // A key on the button sends a keydown and then a click. The first collapses and sets the flag;
  // the click only clears it, so the next real click works.
  if (this.previouslyCollapsedByKey && event?.type === 'click') {
    this.previouslyCollapsedByKey = false;
    return;
  }
  // Worked out before the wait, as the focus may change during it. A mouse click has no key and
  // gives 0, unless the toolbar item is focused.
  const direction = !event || event.key || this.toolbarFlexItem?.focused ? 1 : 0;
  if (event?.type === 'keydown') this.previouslyCollapsedByKey = true;
  await this.collapse();
  raise(this.wrapper, 'collapsed-responsive', direction);
}

export function adjustOnBreakpoint(this: SearchField): void {
  const isFullWidth = this.shouldBeFullWidth();
  if (isFullWidth) clearWidths(this);
  else {
    this.appendToButtonset();
    this.setClass(this.wrapper, 'is-full-width', false);
  }
  // A "mobile" field above the breakpoint stands open even without focus. The move and the widths
  // are done here as well, because expand returns at once for a field that is already open and
  // would leave it in its old layout.
  if (this.isFocused || (!isFullWidth && this.settings.collapsible === 'mobile')) {
    if (isFullWidth) this.appendToParent();
    this.calculateOpenWidth();
    this.setOpenWidth();
    void this.expand(true);
  } else {
    if (this.isExpanded) void this.collapse();
    if (this.isContainedByFlexToolbar) this.setClass(this.wrapper, 'is-open', false);
    this.setInitalWidth();
  }
  this.setClass(this.wrapper, 'is-collapsible', this.isCurrentlyCollapsible);
}

/** Lays the field over its toolbar. Out of the button set it must move, since that cuts off what is wider. */
export function appendToParent(this: SearchField): void {
  const { wrapper, toolbarParent, buttonsetElem } = this;
  if (!toolbarParent) return;
  this.setClass(wrapper, 'is-full-width');
  if (this.isContainedByFlexToolbar || !wrapper.parent().is(buttonsetElem ?? [])) return;
  this.containmentParent = $(toolbarParent);
  this.elemBeforeWrapper = wrapper.prev().length ? wrapper.prev() : undefined;
  // Moving an element in the document takes the focus from it, so the focused part is remembered
  // and focused again afterwards.
  this.saveFocus();
  buttonsetElem?.before(...wrapper);
  this.restoreFocus();
}

export function appendToButtonset(this: SearchField): void {
  const { wrapper, containmentParent, elemBeforeWrapper } = this;
  // The wrapper's present parent decides, since containmentParent keeps its value after the
  // return. A field that never moved, or is back already, is left alone, so callers need not
  // check.
  if (!containmentParent || !wrapper.parent().is(containmentParent) || this.isContainedByFlexToolbar) return;
  this.saveFocus();
  if (elemBeforeWrapper) elemBeforeWrapper.after(wrapper);
  else this.buttonsetElem?.prepend(...wrapper);
  this.elemBeforeWrapper = undefined;
  tellToolbar(this, 'scrollup');
  this.restoreFocus();
}

export function clearResponsiveState(this: SearchField): void {
  this.setClass(this.wrapper, 'is-full-width', false);
  this.setClass(this.toolbarParent, 'searchfield-active', false);
}

/** Ends every transition at once, as the control ends. */
export function rest(field: SearchField): void {
  // The wrapper stays when the control ends, so it must first go back to its place in the button
  // set.
  field.appendToButtonset();
  field.isExpanded = field.isExpanding = field.isCollapsing = false;
  field.previouslyCollapsedByKey = field.closeButtonHover = false;
  field.blurTimer = undefined;
}
