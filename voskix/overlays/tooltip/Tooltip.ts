import $ from 'jquery';
import { Control, control, controlOf } from '../../core/Control';
import { debug } from '../../core/debug';
import { Environment } from '../../core/Environment';
import type { Given } from '../../core/settings';
import { UndoStack } from '../../core/UndoStack';
import { uniqueId } from '../../core/uniqueId';
import type { ModalInterface } from '../../page/modalManager';
import type { RenderLoopItem } from '../../page/renderLoop';
import * as content from './content';
import * as description from './description';
import * as popup from './popup';
import * as position from './position';
import * as rendering from './rendering';
import { TOOLTIP_DEFAULTS, type TooltipSettings } from './settings';
import * as showing from './showing';
import { bindTrigger } from './triggers';
import '../arrow.css';
import './Tooltip.css';

export { TOOLTIP_DEFAULTS, TOOLTIP_TRIGGER_METHODS, type TooltipSettings } from './settings';

/**
 * A short text beside its trigger, or as a popover a panel that stays until it is dismissed. All tooltips of a page
 * share one popup, and all popovers another; whoever shows it takes it from the one before.
 *
 *     hidden ─► hover or focus waits ─► "beforeshow" ─► "show" ─► can be dismissed, "aftershow" ─► "hide"
 */
@control('tooltip', TOOLTIP_DEFAULTS, {
  selector: 'button[title], a[title], span[title], .icon[title]',
  refreshes: false,
})
export class Tooltip extends Control<TooltipSettings> {
  readonly isPopover = this.settings.popover === true || this.settings.content instanceof $;
  readonly componentName = this.isPopover ? 'popover' : 'tooltip';
  readonly uniqueId = uniqueId(this.element, this.componentName);
  readonly isTouch = Environment.features.touch;

  /** The popup. */
  tooltip = $();
  /** The resolved content. Markup that a caller assigns here is what the next showing cleans and shows. */
  content: string | JQuery = '';
  /** The element that the popup points at: of a dropdown, its visible field. */
  activeElement = $();
  /** The text that screen readers get of an error. */
  description = $();
  descriptionId: number | undefined;
  scrollparent = $();
  /** The wait of a hover or focus. */
  timer: RenderLoopItem | undefined;
  /** Other controls set this to keep the popup from showing. */
  reopenDelay?: boolean;
  /** The dialogs that were open when the popup showed. */
  dialogs: readonly ModalInterface[] = [];
  /** The last title, which the element gets back, and the name that it has from it. */
  private title: string | undefined;
  private name: string | undefined;
  /** Takes back what the present showing did. */
  showing: UndoStack | undefined;
  /** Takes back what was drawn into the popup. */
  readonly drawn = new UndoStack();

  setContent = content.setContent;
  addClassToLinks = content.addClassToLinks;
  addAria = description.addAria;
  appendTooltip = popup.appendTooltip;
  setTargetContainer = popup.setTargetContainer;
  render = rendering.render;
  renderTooltip = rendering.renderTooltip;
  renderPopover = rendering.renderPopover;
  position = position.position;
  handleAfterPlace = position.handleAfterPlace;
  show = showing.show;
  open = showing.show;
  hide = showing.hide;
  close = showing.hide;

  /** Whether the popup is shown, and for this trigger. */
  get visible(): boolean {
    return popup.ownerOf(this.tooltip) === this && !this.tooltip.is('.hidden, .is-hidden');
  }
  get canBeShown(): boolean {
    return !this.reopenDelay && !this.element.closest('.hidden, .is-hidden').length;
  }
  get popupmenuAPI(): VoskControls['popupmenu'] | undefined {
    return controlOf(this.element, 'popupmenu');
  }
  get isFocused(): boolean {
    const focused = document.activeElement;
    return !!focused && (this.activeElement.is(focused) || !!this.tooltip[0]?.contains(focused));
  }

  override init(): this {
    debug.logTimeStart(this.componentName);
    super.init();
    debug.logTimeEnd(this.componentName);
    return this;
  }
  override build(): void {
    this.setup();
    this.appendTooltip();
    if (this.settings.trigger !== 'immediate') this.setContent(undefined, true);
    this.addAria();
  }
  override handleEvents(): void {
    bindTrigger(this);
    if (this.isPopover) return;
    const observer = this.own(new MutationObserver(() => this.followTitle()));
    for (const trigger of this.element) observer.observe(trigger, { attributeFilter: ['title'] });
  }

  setup(): void {
    const { element, settings } = this;
    const field = element.filter('.dropdown, .multiselect').nextAll('.dropdown-wrapper').first();
    const parent = settings.parentElement?.length ? settings.parentElement : element;
    this.activeElement = field.length ? field.children('.dropdown') : parent;
    description.findDescription(this);
    this.undo(() => void element.attr('title', (_index, present) => present ?? this.title));
    this.takeTitle();
    if (element.data('closebutton')) settings.closebutton = true;
    settings.extraClass = element.data('extraClass') || settings.extraClass;
    this.setClass(element, 'has-tooltip');
    if (settings.trigger === 'hover' && this.isTouch) this.setClass(element, 'longpress-target');
    this.mark(element, 'trigger');
  }

  /** A tooltip may be a popover only from its start. */
  override takeFirst(given: Given<TooltipSettings>): void {
    this.replace(given);
  }
  /** Takes new settings and draws the content again; the handlers stay as they are. */
  override updated(given?: Given<TooltipSettings>): this {
    this.merge(given);
    this.takeTitle();
    if (this.settings.trigger === 'immediate') this.after(100, () => this.show());
    else this.setContent();
    return this;
  }
  override merge(given?: Given<TooltipSettings>): void {
    super.merge(given);
    if (given?.content) this.content = '';
  }
  detachOpenEvents(): void {
    this.off('.open');
  }
  override teardown(): this {
    this.hide();
    // A popup that is kept open stays as it is, until another one takes it.
    if (!this.visible) popup.release(this);
    this.reopenDelay = this.descriptionId = undefined;
    this.activeElement = $();
    return super.teardown();
  }
  override destroy(): void {
    this.hide(true);
    super.destroy();
  }

  /** Makes a title the content, and keeps the browser from showing its own tooltip as well. */
  private takeTitle(): void {
    const { element, settings } = this;
    const attribute = element.attr('title');
    const title = settings.title || attribute;
    if (this.isPopover || !title) return;
    settings.content = title;
    this.title = attribute ?? this.title;
    element.removeAttr('title');
    const isNamed =
      (element.attr('aria-label') ?? this.name) !== this.name || element.is('[aria-labelledby]');
    if (isNamed || !element.is('button, a[href]') || element.text().trim()) return;
    this.name = this.title;
    this.setAttr(element, { 'aria-label': this.name });
  }
  /** Takes another title, as when "Pause" becomes "Play". */
  private followTitle(): void {
    if (!this.element.attr('title')) return;
    this.takeTitle();
    this.setContent(undefined, !this.showing);
  }
}

/** A tooltip that is a popover from the start, kept under "popover": a trigger can have one of each. */
@control('popover', { ...TOOLTIP_DEFAULTS, popover: true }, { refreshes: false })
export class Popover extends Tooltip {}
