import $ from 'jquery';
import type { AutomationAttributes } from '../../core/attributes';
import { Control, control } from '../../core/Control';
import { isRTL } from '../../core/direction';
import { clamp } from '../../core/numbers';
import { whenShown } from '../../core/whenShown';
import { canUseLocalStorage } from '../../overlays/toast/dragging';
import { bindHandlers } from './handlers';
import { arrangePanes, drawBar } from './markup';
import './Splitter.css';

export interface SplitterSettings {
  /** "y" splits a top from a bottom pane. */
  axis: 'x' | 'y';
  /** The side of the sized pane on which the bar stands: "left" sizes the second pane, "right" the first. */
  side: 'left' | 'right';
  /** The moment at which the panes change size: during the drag for "immediate", otherwise at its end. */
  resize: string;
  /** The element that the bar cannot be dragged out of. */
  containment: JQuery | HTMLElement | null;
  /** Keeps the position in local storage, for the next visit. */
  save: boolean;
  maxWidth: { left: number | string; right: number | string };
  attributes: AutomationAttributes;
  /** The key of the saved position. By default it is made of the page's path and the bar's id or place. */
  uniqueId?: string;
  /** Adds a button that folds the sized pane away and back. */
  collapseButton?: boolean;
}
export const SPLITTER_DEFAULTS: SplitterSettings = {
  axis: 'x',
  side: 'left',
  resize: 'immediate',
  containment: null,
  save: true,
  maxWidth: { left: 'auto', right: 'auto' },
  attributes: null,
};

/**
 * A bar between two panes, its siblings, that moves their split. A position is the distance from the left or top
 * edge of their parent, also on a page that reads from right to left.
 */
@control('splitter', SPLITTER_DEFAULTS, { selector: '.splitter', restarts: true })
export class Splitter extends Control<SplitterSettings> {
  container = $();
  /** The first pane. Where the second is sized, it is the parent of both, against which that one is measured. */
  leftSide = $();
  rightSide = $();
  topPanel = $();
  isRTL = false;
  isHorizontal = false;
  isRightSide = false;
  readonly docBody = $(document.body);
  split = 0;
  parentHeight = 0;
  splitterCollapseButton: JQuery | undefined;
  /** The axis of the last move. A rebuild on the same axis keeps the position. */
  private movedAxis: string | undefined;

  override build(): this {
    const { element, settings } = this;
    this.isRTL = isRTL();
    this.isHorizontal = settings.axis === 'y';
    this.isRightSide = !this.isHorizontal && settings.side === 'right';
    this.setSplitterContainer(element.parent());
    arrangePanes(this);
    drawBar(this);
    settings.uniqueId ??= `splitter-${location.pathname}-${element.attr('id') ?? $('.splitter').index(element)}`;

    this.place();
    whenShown(this, element.parent(), () => this.place());
    return this;
  }
  /** Takes the position of the last move or visit, or else that which the page gives the bar. */
  private place(): void {
    const { extent, settings } = this;
    if (!extent) return;
    const kept = this.movedAxis === settings.axis ? this.split : this.savedPosition();
    this.parentHeight = this.element.parent().height() ?? 0;
    // A position from a larger window would leave the bar out of reach.
    if (kept !== undefined && kept >= 0 && kept <= extent)
      this.split = this.sizePanes(kept, this.parentHeight);
    else this.measure();
  }
  override handleEvents(): this {
    bindHandlers(this);
    return this;
  }
  unbind(): this {
    return this.teardown();
  }
  override destroy(): this {
    super.destroy();
    return this;
  }

  setSplitterContainer(fallback?: JQuery | null): void {
    if (!this.element.closest('.splitter-container').length) this.setClass(fallback, 'splitter-container');
    this.container = this.element.closest('.splitter-container');
  }
  getContainerWidth(): number {
    return this.container.outerWidth() ?? 0;
  }
  /** The greatest position. */
  get extent(): number {
    return this.element.parent()[this.isHorizontal ? 'outerHeight' : 'outerWidth']() ?? 0;
  }
  toggleSelection(): void {
    this.setClass(this.element, 'is-dragging', !this.element.hasClass('is-dragging'));
  }
  /** Reads the position from the page, whose size may have changed. */
  measure(): void {
    if (!this.extent) return;
    const first = this.element.prev();
    const width = first.outerWidth() ?? 0;
    this.split = this.isHorizontal ? (first.outerHeight() ?? 0) : this.isRTL ? this.extent - width : width;
    this.parentHeight = this.element.parent().height() ?? 0;
    if (this.isRightSide) this.setStyle(this.element, { left: null });
    this.tellPosition(this.split);
  }

  resizeTop(_splitter: JQuery, position: number, parentHeight: number): void {
    const height = position > parentHeight || position < 0 ? Math.trunc(parentHeight) / 2 : position;
    this.setStyle(this.topPanel, { height: `${height}px` });
  }
  resizeLeft(splitter: JQuery, position: number): void {
    const width = this.isRTL ? position : (this.leftSide.outerWidth() ?? 0) - position;
    this.setStyle(this.rightSide, { width: `${Math.max(0, width)}px` });
    this.setStyle(splitter, { left: null });
  }
  resizeRight(splitter: JQuery, position: number): void {
    const isMirrored = this.isRTL && !this.isHorizontal;
    const whole = this.getContainerWidth();
    const width = isMirrored && whole >= position ? whole - position : position;
    this.setStyle(this.leftSide, { width: `${Math.max(0, width)}px` });
    this.setStyle(splitter, { left: `${isMirrored ? position : position - 1}px` });
  }
  splitTo(asked: number, parentHeight = this.parentHeight): void {
    const position = this.sizePanes(asked, parentHeight);
    this.raise('split', position);
    this.docBody.triggerHandler('resize', [this]);
    this.savePosition(position);
    this.split = position;
    this.parentHeight = parentHeight;
    this.movedAxis = this.settings.axis;
  }

  /** The position that the setting `maxWidth` leaves of the one asked for. */
  limited(asked: number): number {
    const limit = this.settings.maxWidth[this.isRightSide ? 'right' : 'left'];
    const isLimited = !this.isHorizontal && typeof limit === 'number' && !Number.isNaN(limit);
    return isLimited ? Math[this.isRTL ? 'max' : 'min'](asked, limit) : asked;
  }
  /** Sizes the pane, and gives the position after its limit. */
  private sizePanes(asked: number, parentHeight: number): number {
    const position = this.limited(asked);
    if (this.isRightSide) this.resizeRight(this.element, position);
    else if (this.isHorizontal) this.resizeTop(this.element, position, parentHeight);
    else this.resizeLeft(this.element, position);
    this.tellPosition(position);
    return position;
  }
  /** The position at which the sized pane is folded away. */
  get foldedPosition(): number {
    return this.limited(this.isHorizontal || this.isRightSide !== this.isRTL ? 0 : this.extent);
  }
  /**
   * The position tells whether the pane is folded: it may have come from the last visit, or from a drag. A border of
   * the pane or its parent keeps it from the very edge.
   */
  isFoldedAt(position: number): boolean {
    return Math.abs(position - this.foldedPosition) < 5;
  }
  private tellPosition(position: number): void {
    const percent = Math.round((100 * position) / (this.extent || 1));
    this.setAttr(this.element, { 'aria-valuenow': clamp(percent, 0, 100) });
    this.splitterCollapseButton?.attr('aria-expanded', String(!this.isFoldedAt(position)));
  }

  private savedPosition(): number | undefined {
    const { save, uniqueId = '' } = this.settings;
    const text = save && canUseLocalStorage() && localStorage.getItem(uniqueId);
    return text ? Number(text) : undefined;
  }
  private savePosition(position: number): void {
    const { save, uniqueId = '' } = this.settings;
    try {
      if (save) localStorage.setItem(uniqueId, String(position));
    } catch {
      // A storage that is full or closed must not stop the bar.
    }
  }
}
