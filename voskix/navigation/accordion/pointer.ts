// Activating a header, and the marks of focus and cut-off texts.
import $ from 'jquery';
import { isSafeUrl } from '../../core/addresses';
import { takeStep } from '../../core/answers';
import { controlOf } from '../../core/Control';
import { escapeHTML } from '../../core/escape';
import { watchFocus } from '../../core/focus';
import { Tooltip } from '../../overlays/tooltip/Tooltip';
import '../../page/findComponents';
import type { Accordion } from './Accordion';
import { EXPANDER, getElements, HEADER } from './outline';

/**
 * The event is null when the keyboard activates an anchor with the space key, hence the optional
 * calls on it below.
 */
export type Activation = JQuery.TriggeredEvent | null | undefined;

const SETTINGS_BUTTON = 'module-nav-settings-btn';
/** The children of the body that hold the page itself. All others are popups. */
const PAGE_PARTS =
  '.application-menu, .modal-page-container, .module-nav, .page-container, .resize-app-menu-container';
const TOOLTIP_DELAY_MS = 400;

export function handleHeaderClick(this: Accordion, event: Activation, header: JQuery): boolean {
  return this.handleAnchorClick(event, header.children('a'));
}

/**
 * Asks 'beforeselect' first and does the rest in the callback, which may run later. A header with
 * a real address stops at 'followlink'; the others toggle their pane, if they have one, and end
 * with 'selected'. False comes back at once for a disabled or filtered header.
 */
export function handleAnchorClick(this: Accordion, event: Activation, anchor: JQuery): boolean {
  const { header, pane } = getElements(anchor);
  const isSettingsButton = header.hasClass(SETTINGS_BUTTON);
  // With the browser's own navigation stopped, a plain link is followed only by the assignment to
  // location further down.
  if (!anchor.is('[ng-reflect-href]') && !isSettingsButton) event?.preventDefault();
  if (!header.length || this.isDisabled(header) || this.isFiltered(header)) return false;

  // Must be taken before asking, because it tells afterwards whether the focus has gone elsewhere
  // in the meantime. A late answer then selects the header without pulling the focus back.
  const isAwaited = watchFocus();
  return takeStep(this, { step: header[0], ask: () => this.ask('beforeselect', anchor) }, (isLate) => {
    const takesFocus = !isLate || isAwaited();
    this.originalSelection = anchor;
    this.select(header);
    if (!isSettingsButton) this.closePopups(event);
    const address = anchor.attr('href');
    if (address && address !== '#') {
      // The event is raised even if the page does not change, for instance with rerouteOnLinkClick
      // off, and the pane is not toggled in either case.
      if (this.settings.rerouteOnLinkClick && isSafeUrl(address)) window.location.href = address;
      this.raise('followlink', anchor);
      return;
    }
    if (pane.length) this.toggle(header);
    // Drilling down takes the place of focusing the header; 'selected' follows both ways.
    if (!pane.length && this.isControllingDetails) this.raise('drilldown', header[0]);
    else if (takesFocus) this.focusOriginalType(header);
    this.raise('selected', header[0]);
  });
}

export function handleExpanderClick(this: Accordion, event: Activation, expander: JQuery): void {
  const { header, anchor, pane } = getElements(expander);
  if (this.isDisabled(header) || this.isFiltered(header) || header.data('is-animating')) return;
  this.originalSelection = expander;
  event?.stopPropagation();
  this.closePopups(event);
  // With no pane to toggle, the button acts as the anchor would, including the question beforehand
  // and the link.
  if (!pane.length) {
    this.handleAnchorClick(event, anchor);
    return;
  }
  this.toggle(header);
  this.select(header);
  this.focusOriginalType(header);
}

/** Closes the menus that are open, unless the accordion stands in one. */
export function closePopups(this: Accordion, _event?: Activation): void {
  for (const menu of $('.popupmenu.is-open').not(this.element.parents()))
    controlOf($(menu).data('trigger'), 'popupmenu')?.close();
}

export function bindPointer(accordion: Accordion): void {
  const { element: root } = accordion;
  let pressed: Element | undefined;
  /** Binds on the accordion's own headers; those of an accordion inside it are that one's. */
  const onHeader = (
    events: string,
    handle: (event: JQuery.TriggeredEvent, header: JQuery) => unknown,
  ): void =>
    accordion.on(events, HEADER, (event: JQuery.TriggeredEvent) => {
      if (accordion.headers.is(event.currentTarget)) handle(event, $(event.currentTarget));
    });

  onHeader('click', (event, header) => {
    // What holds the accordion stays open: it may be a dialog or a popover.
    if (!header.hasClass(SETTINGS_BUTTON))
      $('body').children().not(PAGE_PARTS).not(root.parents().addBack()).closeChildren();
    // A click often lands on the icon inside the button, so the expander is found by containment
    // and not by comparing it with the target.
    const expander = header.children(EXPANDER).filter((_index, each) => each.contains(event.target));
    if (expander.is('button')) accordion.handleExpanderClick(event, expander);
    else accordion.handleHeaderClick(event, header);
  });
  onHeader('keydown', (event) => accordion.handleKeys(event));
  onHeader('mousedown', (event, header) => {
    // Remembered until the button is released, so that the focus handlers can tell a press within
    // the header from a move by keyboard.
    pressed = event.target;
    accordion.setClass(header, 'is-focused');
  });
  // Bound to the document, since the pointer may be released outside the accordion.
  accordion.listen(document, 'mouseup', () => {
    pressed = undefined;
  });
  onHeader('focusin', ({ target }, header) => {
    accordion.originalSelection ??= $(target);
    // The mousedown handler has already marked this header.
    if (pressed && header[0]?.contains(pressed)) return;
    accordion.headers.not(header).removeClass('is-focused');
    // A focused button takes the mark from the other headers but does not give it to its own.
    if ($(target).hasClass('btn')) return;
    accordion.setClass(header, 'is-focused');
    header.removeClass('hide-focus');
  });
  onHeader('focusout', (_event, header) => {
    // While the press is on this header, focus may just be passing from its anchor to its button,
    // and dropping the mark would make it flicker.
    if (!pressed || !header.has(pressed).length) header.removeClass('is-focused').addClass('hide-focus');
  });
}

export function setupTooltips(this: Accordion): void {
  // Removes the earlier handlers first, so that repeated calls do not bind twice and switching the
  // setting off takes effect.
  this.off('.spantooltip');
  if (!this.settings.enableTooltips) return;
  const TEXT = `${HEADER} > a span`;
  const showSoon = this.debounced(TOOLTIP_DELAY_MS, (span: HTMLElement) => {
    this.hideTooltip();
    // textContent returns decoded characters, which are escaped again before they become the
    // tooltip's content.
    const content = escapeHTML(span.textContent);
    this.tooltip = new Tooltip(span, {
      trigger: 'immediate',
      content,
      extraClass: 'tooltip-accordion-style',
    });
  });
  this.on('mouseenter.spantooltip', TEXT, ({ currentTarget: span }) => {
    // Only cut-off text qualifies: 180 pixels of text in a span 120 wide shows a tooltip, 120 in
    // 120 does not.
    if (span.scrollWidth > span.clientWidth) showSoon(span);
  });
  this.on('mouseleave.spantooltip click.spantooltip', TEXT, () => {
    // Without cancelling, a tooltip still waiting out its delay would appear after the pointer has
    // left.
    showSoon.cancel();
    this.hideTooltip();
  });
}
