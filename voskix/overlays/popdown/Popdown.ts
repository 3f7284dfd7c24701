import $ from 'jquery';
import { Control, control } from '../../core/Control';
import { elementOf } from '../../core/elementOf';
import { focusableElems } from '../../core/elements';
import '../../page/breakpoints';
import type { RenderLoopItem } from '../../page/renderLoop';
import { setExpanded } from '../aria';
import { type Focusables, reachesFocus, withEnds } from '../focusReach';
import { listenFirst } from '../listenFirst';
import { position } from './position';
import { closeAndContinue, type FirstLastTab, setFirstLastTab } from './tabTrap';
import '../arrow.css';
import './Popdown.css';

export interface PopdownSettings {
  /** The element that opens the panel, where that is not the control's own. */
  trigger: JQuery | HTMLElement | null;
  /** Clicks elsewhere leave the panel open. */
  keepOpen: boolean;
  toggleOnFocus: boolean;
  /** Moves the focus into the panel when it opens. */
  autoFocus: boolean;
  firstLastTab: FirstLastTab;
}
export const POPDOWN_DEFAULTS: PopdownSettings = {
  trigger: null,
  keepOpen: false,
  toggleOnFocus: false,
  autoFocus: false,
  firstLastTab: false,
};

/** A panel of any content under its trigger. It stays where the page has it, so Tab leads into it and out again. */
@control('popdown', POPDOWN_DEFAULTS, { selector: '[data-popdown]' })
export class Popdown extends Control<PopdownSettings> {
  /** The frames after an opening or closing in which another one is ignored. */
  readonly loopDuration = 10;
  id = '';
  trigger = $();
  /** The panel. */
  popdown = $();
  arrow = $();
  scrollparent = $();
  originalParent = $();
  /** The fields at which Tab is trapped. */
  focusableElem: { first: JQuery; last: JQuery } | undefined;
  focusableElems: Focusables | undefined;
  changeObserver: MutationObserver | undefined;
  isAnimating = false;
  addEventsTimer: RenderLoopItem | undefined;
  closeTimer: RenderLoopItem | undefined;

  position = position;
  setFirstLastTab = setFirstLastTab;
  closeAndContinue = closeAndContinue;

  isOpen(): boolean {
    return this.popdown.hasClass('visible');
  }

  setup(): void {
    const given = $(this.settings.trigger ?? this.element);
    const field = given.is('.dropdown, .multiselect') && document.getElementById(`${given.attr('id')}-shdo`);
    this.trigger = field ? $(field) : given;
    // A toolbar hands the panel of a hidden button to its more button, which names none.
    const sources = [this.trigger, given, this.element];
    const name = sources.map((each) => each.attr('data-popdown')?.replace(/^#/, '')).find(Boolean);
    const following = sources.map((each) => each.next('.popdown')).find((each) => each.length);
    this.popdown = name ? $(document.getElementById(name) ?? []) : (following ?? $());
    this.setClass(this.popdown, 'popdown');
    this.id = this.popdown.attr('id') || `popdown-${$('body .popdown').index(this.popdown)}`;
  }
  override build(): void {
    this.setup();
    const { popdown, trigger } = this;
    if (!popdown.length) return;
    this.setAttr(popdown, { id: this.id });
    this.setClass(popdown, 'hidden', false);
    if (!popdown.children('.popdown-contents').length) {
      const children = popdown.children().wrap('<div class="popdown-contents">');
      this.undo(() => void children.unwrap('.popdown-contents'));
    }
    this.arrow = this.own($('<div class="arrow">').prependTo(popdown));
    this.place();
    const startsOpen = trigger.attr('aria-expanded') === 'true';
    this.setAttr(trigger, { 'aria-controls': this.id });
    setExpanded(this, trigger, false);
    if (startsOpen) this.open();
  }
  override handleEvents(): void {
    const { trigger, settings } = this;
    const [panel] = this.popdown;
    if (!panel) return;
    this.listen(trigger, settings.toggleOnFocus ? 'click focus' : 'click', () => this.toggle());
    this.listen(trigger.not(this.element), 'updated', () => this.updated());
    this.listen(trigger, 'clickoutside', (event, click?: JQuery.TriggeredEvent) => {
      if (!settings.keepOpen) this.handleFocusOut(click ?? event);
    });
    this.setFirstLastTab();
    this.changeObserver = this.own(new MutationObserver(() => this.setFocusableElems()));
    this.changeObserver.observe(panel, { childList: true, subtree: true });
    this.setFocusableElems();
  }
  /** Notes what the panel stands in, and how the page had it. */
  place(): void {
    const { popdown } = this;
    this.originalParent = popdown.parent();
    this.scrollparent = popdown.closest('.scrollable, .scrollable-y, .modal-body-wrapper');
    const style = popdown.attr('style') ?? null;
    this.undo(() => void popdown.attr('style', style).removeClass('visible bottom is-cut'));
  }
  setFocusableElems(): void {
    this.focusableElems = withEnds(focusableElems(this.popdown, ['select:enabled:not([hidden])']));
  }

  override get isInUse(): boolean {
    return this.isOpen();
  }
  toggle(): void {
    if (this.isOpen()) this.close();
    else this.open();
  }
  open(): void {
    if (this.isAnimating || !this.popdown.length) return;
    this.isAnimating = true;
    setExpanded(this, this.trigger, true);
    this.popdown.addClass('visible');
    this.position();
    if (this.settings.autoFocus) (this.focusableElems?.first ?? focusableElems(this.popdown)[0])?.focus();
    this.addEventsTimer = this.afterFrames(() => this.bindDismissal());
  }
  close(): void {
    if (this.isAnimating || !this.isOpen()) return;
    this.isAnimating = true;
    this.off('.open');
    setExpanded(this, this.trigger, false);
    if (this.popdown.has(document.activeElement as Element).length) this.trigger[0]?.focus();
    this.popdown.removeClass('visible');
    this.closeTimer = this.afterFrames(() => this.popdown.css('display', 'none'));
  }
  /** Whether the focus, or the given element, is within the panel's reach. */
  hasFocus(given?: unknown): boolean {
    const target = elementOf(given);
    const inside = [document.activeElement, target].some(
      (each) => each && (this.popdown[0]?.contains(each) || this.isBeneath(each.closest('.modal'))),
    );
    if (inside || this.trigger.is(':focus') || target?.matches('.overlay')) return true;
    return reachesFocus(this.focusableElems ?? [], target);
  }
  handleFocusOut(event?: { readonly target?: unknown }): void {
    if (!this.hasFocus(event?.target)) this.close();
  }
  override teardown(): this {
    if (this.isOpen()) setExpanded(this, this.trigger, false);
    this.isAnimating = false;
    this.focusableElem = this.focusableElems = undefined;
    return super.teardown();
  }

  /** Whether a dialog lies above the panel, as a question does that was asked from it. */
  private isBeneath(dialog: Element | null): boolean {
    return !!dialog && !this.trigger.closest(dialog).length;
  }
  /** Ends an opening or closing after its frames. */
  private afterFrames(last: () => void): RenderLoopItem {
    return this.inLoop({
      duration: this.loopDuration,
      timeoutCallback: () => {
        last();
        this.isAnimating = false;
      },
    });
  }
  private bindDismissal(): void {
    this.off('.open');
    this.listen(document.body, 'resize.open', (event) => {
      this.handleFocusOut(event);
      if (this.isOpen()) this.position();
    });
    for (const area of [window, this.scrollparent])
      this.listen(
        area,
        'scroll.open',
        () => void (this.popdown.css('position') === 'fixed' && this.position()),
      );
    this.listen(
      document,
      'click.open',
      (event) => void this.trigger.trigger('clickoutside.popdown', [event]),
    );
    listenFirst(this, 'keydown.open', (event) => {
      // The focus moves only after the key has been heard.
      if (event.key === 'Tab') this.after(0, () => this.handleFocusOut());
      if (event.key !== 'Escape' || !$(event.target).closest(this.popdown.add(this.trigger)).length) return;
      event.stopImmediatePropagation();
      this.close();
    });
  }
}
