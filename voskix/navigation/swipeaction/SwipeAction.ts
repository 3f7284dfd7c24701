import $ from 'jquery';
import { Control, control, controlOf } from '../../core/Control';
import { whenShown } from '../../core/whenShown';
import './SwipeAction.css';

export interface SwipeActionSettings {
  /** What a swipe does: "continuous" presses the action; "reveal", like any other text, shows its button. */
  swipeType: string;
}
export const SWIPE_CONTAINER_DEFAULTS: SwipeActionSettings = { swipeType: 'reveal' };

type Side = 'left' | 'right';
type Point = { x: number; y: number };
const BUTTONS = '.btn-swipe-action-left, .btn-swipe-action-right';
/** The width of an action area, as in the style sheet. */
const ACTION_WIDTH_PX = 85;
/** A swipe is over when the finger is up and the container has rested this long. */
const REST_MS = 200;

/** No finger comes up exactly where it came down: browsers call up to 15 px a tap. */
const TAP_PX = 16;

/** The side whose action a touch asks for. A tap asks for none, nor does a finger that drifts sideways as it scrolls the page. */
function sideOf(start: Point, end: Point): Side | undefined {
  if (Math.abs(end.x - start.x) < TAP_PX || Math.abs(end.y - start.y) > Math.abs(end.x - start.x))
    return undefined;
  return end.x < start.x ? 'right' : 'left';
}

/** A row or card with an action at each side, which a swipe reaches. */
@control('swipeaction', SWIPE_CONTAINER_DEFAULTS, { key: 'swipe-container', selector: '.swipe-action' })
export class SwipeAction extends Control<SwipeActionSettings> {
  container = $();

  get swipeType(): string {
    return this.settings.swipeType;
  }
  set swipeType(type: string) {
    this.settings.swipeType = type === 'continuous' ? type : 'reveal';
    this.container.toggleClass('continuous', type === 'continuous');
  }

  override build(): void {
    this.render();
  }
  render(): void {
    this.container = this.element.find('.swipe-container').first();
    this.swipeType = this.settings.swipeType;
    // Browsers make what scrolls a tab stop: one for each row of a list.
    this.setAttr(this.container, { tabindex: -1 });
    const left = this.element.find('.btn-swipe-action-left').first();
    if (this.swipeType === 'reveal') {
      const right = this.element.find('.btn-swipe-action-right').first();
      left.add(right).attr({ tabindex: -1, 'aria-hidden': 'true' });
      if (!this.element.is('[tabindex]')) this.setAttr(this.element, { tabindex: -1 });
    }
    // A browser need not snap to the content by itself.
    if (!left.length) return;
    const rest = (): unknown => this.container.scrollLeft(ACTION_WIDTH_PX);
    rest();
    whenShown(this, this.container, rest);
  }
  override handleEvents(): void {
    this.listen(this.container, 'scroll.swipe-action', () => this.closeMenu());
    if (this.swipeType === 'continuous') this.handleSwipes();
    else
      this.listen(this.element.find(BUTTONS), 'click.swipe-action', () => {
        this.container.scrollLeft(this.element.find('.swipe-action-left').length ? ACTION_WIDTH_PX : 0);
        this.element[0]?.focus();
      });
  }

  private handleSwipes(): void {
    // A finger both scrolls the container to its end and lifts; its action must still run only once.
    let swipe: { start: Point; isLifted: boolean; pressed: Set<Side> } | undefined;
    const endSoon = this.debounced(REST_MS, () => {
      if (swipe?.isLifted) swipe = undefined;
    });
    const press = (side: Side): void => {
      if (swipe?.pressed.has(side)) return;
      swipe?.pressed.add(side);
      for (const button of this.element.find(`.swipe-action-${side} button`)) button.click();
    };

    this.onTouch('touchstart', (start) => {
      swipe = { start, isLifted: false, pressed: new Set() };
    });
    this.onTouch('touchend', (end) => {
      const side = swipe && sideOf(swipe.start, end);
      if (side) press(side);
      if (swipe) swipe.isLifted = true;
      this.closeMenu();
      endSoon();
    });
    this.onTouch('touchcancel', () => {
      swipe = undefined;
    });

    let handled = 0;
    this.listen(this.container, 'scroll.swipe-action', ({ currentTarget: box }) => {
      if (swipe) endSoon();
      const percent = (box.scrollLeft / (box.scrollWidth - box.clientWidth)) * 100;
      if (!Number.isFinite(percent) || Math.abs(percent - handled) < 1) return;
      handled = percent;
      if (percent === 0) press('left');
      else if (percent > 98) press('right');
    });
  }
  /** Binds a passive listener, which jQuery cannot. */
  private onTouch(type: 'touchstart' | 'touchend' | 'touchcancel', handle: (onScreen: Point) => void): void {
    const [host] = this.element;
    const listener = ({ changedTouches }: TouchEvent): void =>
      handle({ x: changedTouches[0]?.screenX ?? 0, y: changedTouches[0]?.screenY ?? 0 });
    host?.addEventListener(type, listener, { passive: true });
    this.undo(() => host?.removeEventListener(type, listener));
  }
  private closeMenu(): void {
    controlOf(this.element.find('.btn-actions'), 'popupmenu')?.close();
  }
}
