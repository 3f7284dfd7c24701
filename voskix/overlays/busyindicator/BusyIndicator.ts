import $ from 'jquery';
import { cssPropSupport } from '../../core/animation';
import { type AutomationAttributes, addAttributes } from '../../core/attributes';
import { Control, control, controlOf } from '../../core/Control';
import type { Given } from '../../core/settings';
import { translate } from '../../locale/translate';
import './BusyIndicator.css';
import { animateWithJS, barsMarkup } from './bars';
import { addScrollParent, getScrollParent } from './scrolling';

export interface BusyIndicatorSettings {
  /** Covers the host with an overlay. */
  blockUI: boolean;
  text: string | null;
  overlayOnly: boolean;
  /** The milliseconds before anything shows, so that short waits do not flicker. */
  displayDelay: number;
  /** The milliseconds after which the indicator ends by itself; 0 for never. */
  timeToComplete: number;
  transparentOverlay: boolean;
  attributes: AutomationAttributes;
}
export const BUSYINDICATOR_DEFAULTS: BusyIndicatorSettings = {
  blockUI: true,
  text: null,
  overlayOnly: false,
  displayDelay: 500,
  timeToComplete: 0,
  transparentOverlay: false,
  attributes: null,
};

const LEAST_DELAY_MS = 20;
const FADING_MS = 600;

/**
 * Shows that its host is loading, from the event "start" on the host until "complete".
 *
 *     "start" ─► hidden ─► delay ─► shown ─► "complete" ─► fading ─► 600 ms ─► removed, "aftercomplete"
 *                                     ▲─────── "start" ──────┘
 */
@control('busyindicator', BUSYINDICATOR_DEFAULTS, { selector: '.busy:not(.overlay), .busy-xs, .busy-sm' })
export class BusyIndicator extends Control<BusyIndicatorSettings> {
  blockUI = false;
  loadingText = '';
  delay = 0;
  completionTime = 0;
  readonly inlineLabel = this.element.closest('label');
  readonly isInlineLabel = this.element.parent().is('label.inline');

  container?: JQuery;
  loader?: JQuery;
  label?: JQuery;
  overlay?: JQuery;
  scrollParent?: JQuery;
  /** The host's inline position before it was blocked. */
  originalPositionProp = '';
  isAnimating = false;
  /** Cancels the removal of an indicator that fades out. */
  closeTimeout?: () => void;
  private cancelShowing?: () => void;
  private cancelCompletion?: () => void;

  animateWithJS = animateWithJS;
  addScrollParent = addScrollParent;
  getScrollParent = getScrollParent;

  private get isField(): boolean {
    return this.element.is('input, .dropdown, .multiselect');
  }
  isActive(): boolean {
    return Boolean(this.container) && !this.closeTimeout;
  }

  override build(): void {
    this.setup();
    this.undo(() => this.remove());
  }
  override handleEvents(): void {
    // A field's own "start" and "complete" stay on it, but an outer indicator must not take an inner one's for its own.
    this.on('start', (event) => void (this.element.is(event.target) && this.activate()));
  }
  setup(): this {
    const { element, settings } = this;
    const numberIn = (name: string): number => Number.parseInt(element.attr(name) ?? '', 10);
    const [delay, completionTime] = [numberIn('data-display-delay'), numberIn('data-completion-time')];
    this.blockUI = Boolean(element.attr('data-block-ui') ?? settings.blockUI);
    this.loadingText = settings.text || translate('Loading');
    this.delay =
      delay > LEAST_DELAY_MS ? delay : Math.max(Number(settings.displayDelay) || 0, LEAST_DELAY_MS);
    this.completionTime = Number.isNaN(completionTime) ? settings.timeToComplete : completionTime;
    this.label?.text(this.loadingText);
    return this;
  }
  /** Takes new settings. An indicator that runs goes on, with the new text. */
  override updated(given?: Given<BusyIndicatorSettings>): this {
    this.merge(given);
    return this.setup();
  }

  activate(): void {
    // A page that has filled the host anew has taken the indicator away with the old content.
    if (this.container && !this.container.parent().length) {
      this.cancelShowing?.();
      this.closeTimeout?.();
      this.remove();
    }
    if (this.isActive()) return;
    if (this.isField) this.setClass(this.element, this.blockUI ? 'is-loading is-blocked' : 'is-loading');
    this.cancelCompletion?.(); // that of an earlier run would end this one
    if (this.completionTime > 0)
      this.cancelCompletion = this.after(this.completionTime, () => this.raise('complete'));
    if (this.container) {
      this.closeTimeout?.();
      this.closeTimeout = undefined;
      this.drawLabel();
      this.show();
      this.container.trigger('afterstart');
      return;
    }
    this.draw();
    this.on('complete.running', (event) => void (this.element.is(event.target) && this.close(true)));
    this.cancelShowing = this.after(this.delay, () => this.show());
    this.isAnimating = !cssPropSupport('animation');
    if (this.isAnimating) this.animateWithJS();
    this.raise('afterstart');
  }

  private draw(): void {
    const { element, settings } = this;
    const container = $('<div class="busy-indicator-container is-hidden" aria-live="polite" role="status">');
    this.container = container.toggleClass('blocked-ui', this.blockUI);
    this.loader = $('<div class="busy-indicator active">')
      .html(settings.overlayOnly ? '' : barsMarkup())
      .appendTo(container);
    this.drawLabel();
    if (this.blockUI) {
      this.overlay = $('<div class="overlay busy is-hidden">').toggleClass(
        'transparent',
        settings.transparentOverlay,
      );
      this.originalPositionProp = element[0]?.style.position ?? '';
      if (!/absolute|fixed|sticky/.test(element.css('position'))) element.css('position', 'relative');
    }
    if (this.isField) this.layOverField(container);
    else element.append(this.overlay ?? [], container);
    addAttributes(container, this, settings.attributes);
    addAttributes(this.loader, this, settings.attributes, 'busyindicator');
    addAttributes(this.overlay, this, settings.attributes, 'overlay');
  }
  private drawLabel(): void {
    this.label?.remove();
    this.label = undefined;
    if (this.settings.overlayOnly) return;
    const isAudible = this.isField || this.element.is('.busy-xs, .busy-sm');
    this.label = $('<span>').toggleClass('audible', isAudible).text(this.loadingText);
    this.container?.append(this.label);
    addAttributes(this.label, this, this.settings.attributes, 'text');
  }
  private layOverField(container: JQuery): void {
    const { element } = this;
    const pseudoElem = controlOf(element, 'dropdown')?.pseudoElem;
    if (pseudoElem) pseudoElem.parent().append(container);
    else (this.isInlineLabel ? this.inlineLabel : element).after(container);
    const [field] = pseudoElem ?? element;
    const box = {
      left: field?.offsetLeft,
      top: field?.offsetTop,
      width: field?.offsetWidth,
      height: field?.offsetHeight,
    };
    container.addClass('is-on-field').after(this.overlay ?? []);
    container.add(this.overlay ?? []).css(box as Record<string, number>);
  }
  private show(): void {
    this.container?.add(this.overlay ?? []).removeClass('is-hidden');
    if (this.blockUI && !this.isField) this.addScrollParent();
  }

  /** Hides the indicator and removes it a moment later. With the flag a field takes input again. */
  close(freesField = false): void {
    if (!this.isActive()) return;
    this.cancelShowing?.();
    this.removeScrollParent();
    if (freesField) this.setClass(this.element, 'is-loading is-blocked', false);
    this.container?.add(this.overlay ?? []).addClass('is-hidden');
    this.closeTimeout = this.after(FADING_MS, () => {
      this.remove();
      this.raise('aftercomplete.busyindicator');
      if (!this.container) this.element.off('complete.busyindicator'); // unless that has started it again
      this.raise('hide.busyindicator');
    });
  }
  removeScrollParent(): void {
    this.off('scroll.parent');
    this.scrollParent = undefined;
  }
  private remove(): void {
    this.off('.running');
    if (this.overlay) this.element.css('position', this.originalPositionProp);
    this.container?.add(this.overlay ?? []).remove();
    this.container = this.loader = this.label = this.overlay = this.closeTimeout = undefined;
    this.isAnimating = false;
  }
}
