import $ from 'jquery';
import { Control, control, controlOf } from '../../core/Control';
import { focusableElems } from '../../core/elements';
import { equals } from '../../core/objects';
import { raise } from '../../core/raise';
import type { Given } from '../../core/settings';
import { UndoStack } from '../../core/UndoStack';
import { uniqueId } from '../../core/uniqueId';
import '../../fields/searchfield/SearchField';
import '../../overlays/icon/Icon';
import { Modal } from '../../overlays/modal/Modal';
import { startContent } from '../../overlays/startContent';
import { modalManager } from '../../page/modalManager';
import '../toolbar/Toolbar';
import '../toolbarflex/ToolbarFlex';
import { buildToolbar, findCloseButton, replaceButtons, showTitle, TOOLBAR } from './bar';
import { buildPanel, isShown, lend, PANEL, replaceContent, wrapContent } from './frame';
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

/** Creates a panel, unless a dialog has its id: that one gets the settings. */
function plugin(element: HTMLElement, given: Settings = {}): void {
  const existing = modalManager.findById(idOf(given));
  if (!(existing instanceof Modal)) new ContextualActionPanel(element, given);
  else if (existing.panelAPI instanceof ContextualActionPanel) existing.panelAPI.reopenFor(element, given);
  else existing.updated(given as Given<Modal['settings']>);
}

/** A dialog with a toolbar for its header. The control stands on the element that opens it. */
@control('contextualactionpanel', CONTEXTUALACTIONPANEL_DEFAULTS, {
  selector: '.contextual-action-panel-trigger',
  plugin,
  refreshes: false,
  several: 'body',
})
export class ContextualActionPanel extends Control<ContextualActionPanelSettings> {
  id = '';
  title = '';
  panel = $();
  header = $();
  toolbar = $();
  buttons = $();
  closeButton = $();
  modalAPI: Modal | undefined;
  /** Gives the page's own elements back that are the panel's present content. */
  turn = new UndoStack();
  /** The elements that open the panel, each with what it shows there. */
  readonly openers = new Map<HTMLElement, Settings>();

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
    this.panel = lend(this, before.next(PANEL)).css('display', 'none');
    return this;
  }
  override build(): this {
    const { modalSettings } = this.settings;
    this.id =
      idOf(this.settings) || this.panel.attr('id') || uniqueId(this.element, 'contextual-action-modal');
    modalSettings.id = this.id;
    if (!this.panel.length) this.panel = buildPanel(this).appendTo(document.body);
    this.setClass(this.panel, `modal ${modalSettings.cssClass ?? ''}`);
    if (!this.panel.children().is('iframe')) return this.completeBuild();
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
    panel.modal(modalSettings);
    this.modalAPI = controlOf(panel, 'modal');
    if (this.modalAPI) this.modalAPI.panelAPI = this;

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
        if (type === 'beforeopen' && this.settings.initializeContent) startContent(this, panel.children());
        if (type === 'afteropen') this.placeFocus();
        this.ask(type);
      },
    );
    return this;
  }
  handleToolbarSelected(): void {
    this.close();
  }
  open(): void {
    this.modalAPI?.open();
  }
  close(): void {
    this.modalAPI?.close();
  }

  /** Opens the panel once more: at once, or for another button at its clicks. */
  reopenFor(element: HTMLElement, given: Settings): void {
    if (
      this.element.is(element) ||
      element === document.body ||
      given.modalSettings?.trigger === 'immediate'
    ) {
      this.reopen(given);
      return;
    }
    const { content, title } = this.settings;
    const [first] = this.element;
    if (first && !this.openers.size && !this.element.is('body')) this.addOpener(first, { content, title });
    this.addOpener(element, given);
  }
  private addOpener(element: HTMLElement, shown: Settings): void {
    const isKnown = this.openers.has(element);
    this.openers.set(element, shown);
    if (isKnown) return;
    this.listen(element, 'click', () => {
      this.reopen(this.openers.get(element) ?? {});
      this.open();
    });
  }

  /** Shows what a later opening brings. What is the same as before stays, with what was typed into it. */
  reopen(given: Settings): void {
    const before = this.settings;
    this.updated(given);
    const { content, modalSettings } = this.settings;
    const title = given.modalSettings?.title || given.title;
    if (title && title !== this.title) showTitle(this, title);
    if (content && !isShown(this, content, before.content)) replaceContent(this, content);
    if (!equals(modalSettings.buttons, before.modalSettings.buttons)) replaceButtons(this);
  }
  /** Hands new settings to the dialog. What is built stays. */
  override get isInUse(): boolean {
    return Boolean(this.modalAPI?.visible);
  }
  override updated(given?: Settings): this {
    this.merge(given);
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
  /** Ends the dialog at once, which then destroys the panel. Both stay if a handler refuses the closing. */
  override destroy(): void {
    const { modalAPI: modal } = this;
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
    focusableElems(this.panel.find('.modal-body-wrapper'))[0]?.focus();
  }
}
