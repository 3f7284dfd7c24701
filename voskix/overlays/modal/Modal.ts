import $ from 'jquery';
import { Control, control, controlOf } from '../../core/Control';
import { warnAboutDeprecation } from '../../core/deprecation';
import { Environment } from '../../core/Environment';
import type { Given } from '../../core/settings';
import { clearLeftOver } from '../../page/away';
import { breakpoints } from '../../page/breakpoints';
import '../../page/listeners';
import { modalManager } from '../../page/modalManager';
import type { ButtonSet } from '../buttonset/ButtonSet';
import type { Focusables } from '../focusReach';
import * as buttons from './buttons';
import * as closing from './closing';
import * as focus from './focus';
import * as frame from './frame';
import * as layout from './layout';
import { open } from './opening';
import { addButtons } from './panelButtons';
import { handleModalDefaults, MODAL_DEFAULTS, type ModalButton, type ModalSettings } from './settings';
import { callSource } from './source';
import './Modal.css';

export * from './settings';

/** What a dialog needs of the contextual action panel that it belongs to. */
interface Panel {
  readonly element?: JQuery;
  readonly closeButton?: JQuery;
  destroy(): unknown;
}

/** Creates a dialog, or updates the one that the element is or stands in; a text calls the operation of that name. */
function plugin(element: HTMLElement, given?: Given<ModalSettings> | string): void {
  const existing = controlOf(element.closest('.modal'), 'modal');
  // The page itself is no dialog: without a content there is nothing to show, or to close.
  if (!existing && element === document.body && typeof given !== 'object') return;
  if (!existing) new Modal(element, typeof given === 'string' ? undefined : given);
  else if (typeof given === 'string') {
    const operation: unknown = Reflect.get(existing, given);
    if (typeof operation === 'function') operation.call(existing);
  } else if (given) existing.updated(given);
}

/**
 * A dialog above the page, from the page's markup or from given content. `modalManager` stacks the dialogs, and sends
 * Escape and Tab to the right one.
 *
 *     hidden ─► "beforeopen" ─► "open" ─► "afteropen" ─► "beforeclose" ─► "close" ─► 10 frames ─► "afterclose"
 *        ▲                                                                                            │
 *        └─────────────────────────── unless it is "immediate": then it is destroyed ─────────────────┘
 */
@control('modal', MODAL_DEFAULTS, {
  selector: '.modal:not(.contextual-action-panel)',
  plugin,
  refreshes: false,
  several: ':not(.modal)',
})
export class Modal extends Control<ModalSettings> {
  /** The dialog, which for given content is not the element that the control was made on. */
  declare element: JQuery;
  readonly originalElement: JQuery = (this as Control).element;
  readonly id = this.originalElement.attr('id') || String($('.modal').length + 1);
  readonly namespace = `modal-${this.id}`;
  trigger = $();
  /** What gets the focus back; failing that, the first of `opener` that is left, which had it when the dialog opened. */
  oldActive = $();
  opener = $();
  isCancelled = false;
  /** Whether a button of the row was pressed last: what the page then does is its answer to that. */
  isAnswering = false;
  busyIndicator = $();
  /** Whether `beforeShow` has yet to deliver the content. */
  isAskingSource = false;
  buttonsetElem = $();
  buttonsetAPI: ButtonSet | undefined;
  modalButtons: readonly ModalButton[] | undefined;
  changeObserver: MutationObserver | undefined;
  mainContent = $(document.body);
  removeNoScroll = false;
  /** Lets the focus leave the dialog, until it closes. */
  dontCheckFocus = false;
  overlay: JQuery | undefined;
  /** The buttons that could be pressed when the dialog opened. */
  offered = $();
  /** The fields whose validation a closing has switched off. */
  silencedFields = $();
  /** Whether the dialog stands in the page only while it is open, as one does that was given its content. */
  isGuest = false;
  /** Whether the page can find a guest by its id when it has closed. */
  isNamed = false;
  /** The content that the dialog was given. */
  given = $();
  /** Sends the dialog, or its content, back to where it came from. */
  giveBack: ((isStillHere?: boolean) => void) | undefined;
  giveBackContent: (() => void) | undefined;
  aboutAPI: { destroy(keepsModal: boolean): unknown } | undefined;
  /** Set by an action panel: the body can be the trigger of several, and its data names only the last. */
  panelAPI: Panel | undefined;
  /** Whether the dialog has been on the screen since it opened. */
  isSeen = false;
  /** Ends the fading of a closing at once, while there is one. */
  finishClosing: (() => void) | undefined;
  /** A dialog that is "ending" is destroyed when it has closed. */
  life: 'alive' | 'ending' | 'ended' = 'alive';
  knownFocusables: Focusables | undefined;

  /** Binds under the dialog's `namespace` too. */
  override listen: Control['listen'] = (target, events, ...rest) =>
    super.listen(
      target,
      events.replace(/\S+/g, (name) => `${name}.${this.namespace}`) as typeof events,
      ...rest,
    );
  appendContent = frame.appendContent;
  reStructure = frame.reStructure;
  callSource = callSource;
  renderButtonset = buttons.renderButtonset;
  disableSubmit = buttons.disableSubmit;
  addButtons = addButtons;
  open = open;
  close = closing.close;
  resize = layout.resize;
  sizeInner = layout.sizeInner;
  setFocus = focus.setFocus;
  useJqEl = focus.elementsOf;

  get visible(): boolean {
    return this.element.hasClass('is-visible');
  }
  set visible(isVisible: boolean) {
    this.element.toggleClass('is-visible', isVisible);
  }
  get active(): boolean {
    return this.element.hasClass('is-active');
  }
  set active(isActive: boolean) {
    this.element.toggleClass('is-active', isActive);
  }
  get isCAP(): boolean {
    return this.element.hasClass('contextual-action-panel');
  }
  get capAPI(): Panel | undefined {
    const [owner] = this.trigger.length ? this.trigger : this.mainContent;
    return this.panelAPI ?? (this.isCAP && owner ? $.data(owner, 'contextualactionpanel') : undefined);
  }
  get isAttachedToBody(): boolean {
    return this.trigger.is('body');
  }
  get isOnTop(): boolean {
    const levelOf = (dialog: JQuery | HTMLElement): number => Number($(dialog).css('z-index')) || 0;
    return levelOf(this.element) === Math.max(...[...$('.modal.is-visible')].map(levelOf));
  }
  get currentlyNeedsFullsize(): boolean {
    const { fullsize, breakpoint } = this.settings;
    const isNarrow =
      breakpoints.isBelow(breakpoint) || (this.isAndroid() && breakpoint === 'phone-to-tablet');
    return fullsize === 'always' || (fullsize === 'responsive' && isNarrow);
  }
  get closeBtn(): JQuery {
    const panel = this.capAPI;
    return (panel?.element && panel.closeButton) || this.element.find('.modal-content > button.btn-close');
  }
  /** The controls inside the dialog that have a popup open. */
  get openSubComponents(): object[] {
    return buttons.openSubComponents(this);
  }
  /** The stops of the Tab key, kept until the dialog's markup changes. */
  get focusableElems(): Focusables {
    return this.knownFocusables ?? this.setFocusableElems();
  }
  get isFocused(): boolean {
    return focus.isFocused(this);
  }

  override settle(settings: ModalSettings): ModalSettings {
    return handleModalDefaults(settings);
  }
  override build(): void {
    const { settings } = this;
    this.findTriggers();
    const { content, beforeShow } = settings;
    if (content ? typeof content === 'string' : beforeShow) settings.trigger = 'immediate';
    if (content || beforeShow) this.appendContent();
    else frame.adoptMarkup(this);
    if (beforeShow && !content) this.callSource();
    else if (content || settings.trigger === 'immediate') this.openSoon();
  }
  /**
   * Opens the dialog in the next frame. Until then, the second click of a double click would bring another one, and that of
   * a tap on a row that was drawn anew, which a script sends, would press what lies behind the dialog.
   */
  private openSoon(): void {
    const dropSecond = (event: MouseEvent): void => {
      if (event.detail < (event.isTrusted ? 2 : 1)) return;
      event.preventDefault();
      event.stopImmediatePropagation();
    };
    const end = (): void => removeEventListener('click', dropSecond, true);
    addEventListener('click', dropSecond, true);
    this.undo(end);
    this.inLoop({
      duration: 1,
      timeoutCallback: () => {
        end();
        this.open();
      },
    });
  }
  /** Finds the elements whose click opens the dialog. */
  findTriggers(): void {
    const { originalElement: host, settings } = this;
    const id = host.attr('id');
    this.trigger = host.is('body')
      ? host
      : $('[data-modal]').filter((_index, each) => each.dataset.modal === id);
    this.oldActive = settings.triggerButton ? focus.elementsOf(settings.triggerButton) : this.trigger;
    this.off('.trigger');
    if (settings.trigger !== 'click' || this.isAttachedToBody) return;
    this.listen(this.trigger, 'click.trigger', () => {
      // The dialog of a view that the page has taken out leaves the button to that of the next one.
      clearLeftOver();
      if (host[0]?.isConnected) this.open();
    });
  }
  registerModal(): void {
    const { element, originalElement: host } = this;
    // Content that is shown again takes its dialog from the control that showed it before.
    const former = controlOf(element, 'modal');
    if (former && former !== this) {
      this.opener = former.opener;
      closing.retire(former);
    }
    element.data('modal', this);
    if (!host.is(element)) host.data('modalElementLink', element);
    modalManager.register(this);
  }
  /** Enables the buttons that the page has disabled while the dialog was open, as one does while it saves. */
  offerAgain(): void {
    this.offered.filter('[disabled]').enable();
    this.offered = $();
  }
  setFocusableElems(): Focusables {
    this.knownFocusables = focus.tabStopsOf(this.element);
    return this.knownFocusables;
  }
  isAndroid(): boolean {
    return Environment.os.name === 'android';
  }
  /** @deprecated Use `visible`. */
  isOpen(): boolean {
    warnAboutDeprecation('visible', 'isOpen');
    return this.visible;
  }

  /** A dialog reads its markup when it opens. */
  override startAgain(): void {}
  /** Takes new settings over, such as those for another record, before the dialog opens with them. */
  override updated(given?: Given<ModalSettings>): this {
    this.merge(given);
    if (given?.title || given?.icon) frame.drawTitle(this);
    // An action panel draws its own toolbar.
    if (given?.buttons && !this.isCAP) buttons.renewButtons(this);
    if (given?.triggerButton) this.oldActive = focus.elementsOf(this.settings.triggerButton ?? $());
    if (this.settings.trigger === 'immediate') this.open();
    return this;
  }
  /** Closes the dialog, and tells the page to keep nothing of what was entered. */
  cancel(): void {
    this.isCancelled = true;
    this.close();
  }
  /** Destroys the dialog. An open one closes first, and stays if that is refused. */
  override destroy(): void {
    if (this.life === 'alive') {
      this.life = 'ending';
      this.raise('beforedestroy');
    }
    if (this.visible && this.life === 'ending') {
      if (!this.isAnswering) this.isCancelled = true;
      this.close(true);
      // React may start a part twice at once, and the second start would hear this one close.
      if (!this.isSeen) this.finishClosing?.();
    } else if (this.finishClosing) this.finishClosing();
    else if (this.life === 'ending') {
      closing.dismantle(this);
      super.destroy();
    }
  }
}

// A list that is drawn anew brings new buttons. Its dialog comes to know them by the first click, before that reaches them.
document.addEventListener(
  'click',
  ({ target }) => {
    const trigger = $(target as HTMLElement).closest('[data-modal]');
    const modal = controlOf(document.getElementById(trigger.attr('data-modal') ?? ''), 'modal');
    if (modal && !modal.trigger.is(trigger)) modal.findTriggers();
  },
  true,
);

declare global {
  interface JQuery {
    modal(settingsOrOperation?: Given<ModalSettings> | string): this;
  }
}
