import $ from 'jquery';
import { Control, control, controlOf } from '../../core/Control';
import { focusableElems } from '../../core/elements';
import { fieldInUse } from '../../core/focus';
import { equals } from '../../core/objects';
import { raise } from '../../core/raise';
import { type Given, mergeSettings } from '../../core/settings';
import { uniqueId } from '../../core/uniqueId';
import '../../fields/searchfield/SearchField';
import '../../overlays/icon/Icon';
import { takeContent } from '../../overlays/modal/frame';
import { MODAL_DEFAULTS, Modal } from '../../overlays/modal/Modal';
import { startContent } from '../../overlays/startContent';
import { belongTo } from '../../page/away';
import { modalManager } from '../../page/modalManager';
import '../toolbar/Toolbar';
import '../toolbarflex/ToolbarFlex';
import { buildToolbar, findCloseButton, replaceButtons, showTitle, TOOLBAR } from './bar';
import { buildPanel, hasContent, lendPanel, PANEL, wrapContent } from './frame';
import {
  CONTEXTUALACTIONPANEL_DEFAULTS,
  type ContextualActionPanelSettings,
  handleLegacyCAPSettings,
} from './settings';
import './ContextualActionPanel.css';

export * from './settings';

type Settings = Given<ContextualActionPanelSettings>;

const idOf = ({ modalSettings, content }: Settings): string | undefined =>
  modalSettings?.id || (content instanceof $ ? (content as JQuery).attr('id') : undefined);

/** The panel that an element opens. Where several open it, it may stand on another one. */
const panelOf = (element: HTMLElement): ContextualActionPanel | undefined =>
  modalManager.modals
    .flatMap((modal) => (modal instanceof Modal ? (modal.panelAPI ?? []) : []))
    .find((panel) => panel instanceof ContextualActionPanel && panel.openers.has(element)) as
    | ContextualActionPanel
    | undefined;

/**
 * Creates a panel, unless a dialog has its id: that one gets the settings. Without settings, as from `initialize`, an
 * element that opens a panel keeps it.
 */
function plugin(element: HTMLElement, given?: Settings): void {
  const former = element === document.body ? undefined : panelOf(element);
  if (former && !given) return;
  const existing = modalManager.findById(idOf(given ?? {}));
  if (existing !== former?.modalAPI) former?.leave(element);
  if (!(existing instanceof Modal)) new ContextualActionPanel(element, given);
  else if (existing.panelAPI instanceof ContextualActionPanel)
    existing.panelAPI.addOpener(element, given ?? {});
  else existing.updated(given as Given<Modal['settings']>);
}

/**
 * A dialog with a toolbar for its header. The control stands on the element that opens it. Further elements can open
 * the same panel, each for a task of its own: then it stands on one of them, and ends with the last.
 */
@control('contextualactionpanel', CONTEXTUALACTIONPANEL_DEFAULTS, {
  selector: '.contextual-action-panel-trigger',
  plugin,
  refreshes: false,
  several: 'body',
})
export class ContextualActionPanel extends Control<ContextualActionPanelSettings> {
  declare element: JQuery;
  id = '';
  title = '';
  panel = $();
  header = $();
  toolbar = $();
  buttons = $();
  closeButton = $();
  modalAPI: Modal | undefined;
  /** The content that was brought into the panel last, until it counts as used up. */
  shownContent: ContextualActionPanelSettings['content'] = null;
  /** What the panel's dialog is to know: what it was built around, and whether the page has given it its id. */
  dialogState: Partial<Pick<Modal, 'given' | 'giveBackContent' | 'isNamed'>> = {};
  /** The elements that open the panel, each with all that the panel shows for it. */
  readonly openers = new Map<HTMLElement, ContextualActionPanelSettings>();
  /** The one for which the panel was shown last. It hears of the panel's events. */
  opener = (this as Control).element[0];

  override settle(settings: ContextualActionPanelSettings): ContextualActionPanelSettings {
    settings.modalSettings ??= {};
    return handleLegacyCAPSettings(settings);
  }
  override init(): this {
    this.setup();
    return super.init();
  }
  /** Takes the panel that follows the trigger in the markup, or that follows the menu in which the trigger stands. */
  setup(): this {
    const menu = this.element.closest('.popupmenu');
    const before = menu.length ? menu.add(menu.parent('.popupmenu-wrapper')) : this.element;
    this.panel = lendPanel(this, before.next(PANEL)).css('display', 'none');
    return this;
  }
  override build(): this {
    const { modalSettings } = this.settings;
    const name = idOf(this.settings);
    this.dialogState.isNamed = Boolean(name);
    this.id = name || this.panel.attr('id') || uniqueId(this.element, 'contextual-action-modal');
    modalSettings.id = this.id;
    if (!this.panel.length) this.panel = buildPanel(this);
    this.setClass(this.panel, `modal ${modalSettings.cssClass ?? ''}`);
    if (!this.panel.children().is('iframe')) return this.completeBuild();
    this.panel.appendTo(document.body); // where alone a frame loads its document
    const isCurrent = this.ticket('frame');
    $(() => isCurrent() && this.completeBuild());
    return this;
  }
  completeBuild(): this {
    const { panel, element, id } = this;
    const { modalSettings, title } = this.settings;
    this.title = modalSettings.title || title;
    for (const icon of panel.find('svg')) this.childControl(icon, 'icon');
    const isBare = !panel.find('.modal-content').length;
    const frame =
      isBare && panel.children().is('iframe') ? panel.children<HTMLIFrameElement>('iframe') : undefined;
    if (isBare && !frame) wrapContent(this);

    this.header = panel.find('.modal-header').first();
    if (!this.header.length) {
      this.header = $('<div class="modal-header">').prependTo(panel);
      panel.find('.modal-body-wrapper, .modal-body').first().before(this.header);
    }
    const [found] = [
      ...(frame?.[0]?.contentDocument?.querySelectorAll<HTMLElement>(TOOLBAR) ?? []),
      ...panel.find(TOOLBAR),
    ];
    this.toolbar = (found ? $(found) : buildToolbar(this)).appendTo(this.header);
    this.own(this.header);

    if (!element.is('[data-modal]')) this.setAttr(element, { 'data-modal': id });
    if (!panel.attr('id')) this.setAttr(panel, { id });
    // Before the dialog hears of its trigger's click, the panel must show what that brings.
    for (const opener of element) {
      this.openers.set(opener, this.settings);
      this.listenToOpener(opener);
    }
    panel.modal(modalSettings);
    const modal = controlOf(panel, 'modal');
    this.modalAPI = modal;
    if (modal) {
      Object.assign(modal, { panelAPI: this, isGuest: element.is('body') }, this.dialogState);
      this.stay();
    }

    this.buttons = panel.find('.buttonset').children('button');
    this.closeButton = findCloseButton(this);
    this.toolbar.toggleClass('has-close-button', this.closeButton.length > 0);
    const name = this.toolbar.is('.flex-toolbar') ? 'toolbarflex' : 'toolbar';
    this.undo(() => controlOf(this.toolbar, name)?.destroy());
    this.toolbar[name]();
    this.listen(this.closeButton, 'click', () => this.handleToolbarSelected());
    return this;
  }
  override handleEvents(): this {
    const { panel } = this;
    this.setClass(panel, 'is-animating');
    this.listen(
      panel,
      'beforeopen open afteropen beforeclose close',
      ({ type, target }: JQuery.TriggeredEvent) => {
        // The controls inside the panel have events of the same names.
        if (!panel.is(target)) return;
        if (type === 'beforeopen') {
          this.stay();
          if (this.settings.initializeContent) startContent(this, panel.children());
        }
        if (type === 'afteropen') this.placeFocus();
        $(this.opener ?? this.element).triggerHandler(type);
      },
    );
    return this;
  }
  /** Lets a panel that was built stay in the page as long as an element there opens it. */
  private stay(): void {
    const openers = (): HTMLElement[] => [...this.openers.keys()].filter((each) => each !== document.body);
    const opener = () =>
      openers().find((each) => each.isConnected) ?? openers().find((each) => $.hasData(each));
    if (!this.modalAPI?.isGuest) for (const panel of this.panel) belongTo(panel, opener);
  }
  /** Closes the panel as Escape does. */
  handleToolbarSelected(): void {
    this.modalAPI?.cancel();
  }
  open(): void {
    this.modalAPI?.open();
  }
  close(): void {
    this.modalAPI?.close();
  }

  /**
   * Takes what an element brings. The panel shows it at once if it is shown for that element already, or if no click
   * would follow; else at the element's clicks.
   */
  addOpener(element: HTMLElement, given: Settings): void {
    const former = this.openers.get(element) ?? (element === document.body ? this.settings : undefined);
    // With another content comes another task, which keeps no title and no buttons of the one before.
    const base = given.content ? undefined : former;
    const settings = this.settle(
      mergeSettings(base ? null : element, given, base ?? CONTEXTUALACTIONPANEL_DEFAULTS),
    );
    settings.modalSettings.id = this.id;
    if (!this.openers.has(element)) this.listenToOpener(element);
    this.openers.set(element, settings);
    // Whoever brings a content anew doesn't want what was typed into the last one.
    if (given.content && !this.modalAPI?.visible) this.shownContent = null;
    const isImmediate = settings.modalSettings.trigger === 'immediate';
    if (isImmediate || element === this.opener || element === document.body) this.showFor(element);
    if (isImmediate) this.open();
  }
  private listenToOpener(element: HTMLElement): void {
    if (element === document.body) return;
    this.listen(element, 'click', () => {
      if (this.openers.get(element)?.modalSettings.trigger === 'immediate') return;
      this.showFor(element);
      this.open();
    });
  }

  /**
   * Shows what an opener has brought. For the same task, what is the same as before stays, with what was typed into it.
   * For another one, a text is drawn anew: nobody's hours are offered for the next job.
   */
  private showFor(element: HTMLElement): void {
    const { settings: before, modalAPI: modal, opener: formerOpener } = this;
    this.settings = this.openers.get(element) ?? before;
    this.opener = element;
    if (!modal || this.settings === before) return;
    const { modalSettings } = this.settings;
    modal.merge({ ...MODAL_DEFAULTS, ...modalSettings });
    if (!modalSettings.triggerButton) modal.oldActive = $(element);
    const title = modalSettings.title || this.settings.title;
    if (title !== this.title || element !== formerOpener) this.shownContent = null;
    if (title !== this.title) showTitle(this, title);
    this.showContent();
    if (!equals(modalSettings.buttons, before.modalSettings.buttons)) replaceButtons(this);
  }
  /** Brings the content of the present settings into the panel. What is there already stays as it is. */
  private showContent(): void {
    const { content } = this.settings;
    if (!this.modalAPI || !content || hasContent(this, content)) return;
    takeContent(this.modalAPI, content);
    this.shownContent = content;
  }
  /** Ends the part of an element that is about to open another panel. */
  leave(element: HTMLElement): void {
    if (this.element.is(element)) this.destroy();
    else this.release(element);
  }
  private release(former: HTMLElement): void {
    this.openers.delete(former);
    if (controlOf(former, 'contextualactionpanel') === this) $.removeData(former, this.key);
    $(former).off(`.${this.uid}`).off(`.${this.modalAPI?.uid}`).removeAttr('data-modal');
  }
  /** Makes another opener the one on which the control stands. */
  private moveTo(next: HTMLElement): void {
    for (const former of this.element) this.release(former);
    this.element = $(next);
    $.data(next, this.key, this);
    this.setAttr(next, { 'data-modal': this.id });
  }

  override get isInUse(): boolean {
    return Boolean(this.modalAPI?.visible);
  }
  /** Hands new settings to the dialog. What is built stays. */
  override updated(given?: Settings): this {
    this.merge(given);
    if (this.opener) this.openers.set(this.opener, this.settings);
    this.modalAPI?.updated(this.settings.modalSettings);
    return this;
  }
  override teardown(): this {
    const wasBuilt = this.panel.length > 0;
    super.teardown();
    this.panel = this.header = this.toolbar = this.buttons = this.closeButton = $();
    if (wasBuilt) this.raise('afterteardown');
    return this;
  }
  /**
   * Ends the dialog at once, which then destroys the panel. Both stay if a handler refuses the closing, and while
   * another element of the page opens the panel.
   */
  override destroy(): void {
    const { modalAPI: modal } = this;
    const others = [...this.openers.keys()].filter((each) => !this.element.is(each));
    const next = others.find((each) => each.isConnected && each !== document.body);
    if (next && modal?.life === 'alive') {
      this.moveTo(next);
      return;
    }
    if (modal && modal.life !== 'ended') {
      modal.destroy();
      modal.finishClosing?.();
      return;
    }
    this.modalAPI = undefined;
    super.destroy();
  }

  private placeFocus(): void {
    const { toolbar } = this;
    raise(toolbar, 'recalculate-buttons');
    const items = toolbar.find('.buttonset').first().children().not('label');
    const item = $([...items.filter('.is-selected'), ...items].slice(0, 1));
    const active = item.is('.searchfield-wrapper') ? item.children('.searchfield') : item;
    if (!active.length && toolbar.is('.flex-toolbar')) {
      toolbar.find('button')[0]?.focus();
      return;
    }
    if (active.length) controlOf(toolbar, 'toolbar')?.setActiveButton(active, true);
    // Whoever types at once does so in the field to which the dialog has led.
    if (fieldInUse() && this.modalAPI?.isFocused) return;
    focusableElems(this.panel.find('.modal-body-wrapper'))[0]?.focus();
  }
}
