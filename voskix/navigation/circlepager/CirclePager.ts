import $ from 'jquery';
import { addAttributes } from '../../core/attributes';
import { Control, control } from '../../core/Control';
import { isRTL } from '../../core/direction';
import { elementOf, type Target } from '../../core/elementOf';
import { UndoStack } from '../../core/UndoStack';
import { whenShown } from '../../core/whenShown';
import { playRipple } from '../../motion/ripple';
import type { Pager } from '../pager/Pager';
import { createControls, SetFooterContainment, setPagerButtonsState } from './controls';
import { bindLayout } from './handlers';
import { CIRCLEPAGER_DEFAULTS, type CirclePagerSettings } from './settings';
import { type Layout, stepFrom, type View, viewsOf } from './views';
import './CirclePager.css';

export { CIRCLEPAGER_DEFAULTS, type CirclePagerSettings } from './settings';

/** Below this width a view is one slide. */
const NARROW_PX = 300;

/** A row of slides as a carousel that shows one view at a time, with a bullet for each view. */
@control('circlepager', CIRCLEPAGER_DEFAULTS, { selector: '.circlepager', restarts: true })
export class CirclePager extends Control<CirclePagerSettings> {
  container = $();
  slides: HTMLElement[] = [];
  views: readonly View[] = [];
  /** The number of slides in a view, as far as there is room for the configured one. */
  slidesToShow = 1;
  /** The view that is shown. */
  activeIndex = 0;
  /** The slide that the views were last counted from. */
  private firstSlide = 0;
  /** Whether the slides are shown as a carousel. */
  isActive = false;
  /** Whether the bullets fit. */
  isBulletsNav = false;
  /** Makes the next `show` focus the active bullet. */
  isFocus = false;
  layout: Layout = 'bullets';
  /** The block of controls, in the element or in a card's footer. */
  controls = $();
  /** The bullets. */
  controlButtons = $();
  pagerAPI: Pager | undefined;
  /** Takes the present layout's controls away. */
  readonly drawn = new UndoStack();

  createControls = createControls;
  SetFooterContainment = SetFooterContainment;
  setPagerButtonsState = setPagerButtonsState;
  setRipple = playRipple;

  override init(): this {
    super.init();
    if (this.slides.length) this.start();
    return this;
  }
  override build(): void {
    this.setElements();
    if (this.slides.length) this.createControls();
    whenShown(this, this.element, () => this.responsiveSlidesToShow());
  }
  override handleEvents(): void {
    if (this.slides.length) bindLayout(this);
  }

  setElements(): void {
    const { startingSlide } = this.settings;
    this.divide(this.setResponsiveSlidesToShow());
    this.container = this.element.find('.slides').first();
    this.slides = this.element.find('.slide').get();
    this.mark(this.element);
    if (this.isStartedAgain && this.activeIndex < this.slides.length) return;
    const start =
      startingSlide ?? viewsOf(this.slides, this.slidesToShow).findLastIndex((view) => view.isMarked);
    this.activeIndex = start >= 0 && start < this.slides.length ? start : 0;
  }
  /** The number of slides in a view that the element's width allows. */
  setResponsiveSlidesToShow(): number {
    return (this.element.width() ?? 0) < NARROW_PX ? 1 : Math.max(1, this.settings.slidesToShow);
  }
  updateSlidesToShow(count?: number): this | undefined {
    if (!this.isActive) return undefined;
    this.settings.slidesToShow = count || 1;
    return this.updated();
  }
  /** Lays the carousel out anew for the element's width, or with that number of slides in a view. */
  responsiveSlidesToShow(count?: number): void {
    if (!this.isActive) return;
    this.unbind();
    this.drawn.push(
      this.after(0, () => {
        this.divide(count || this.setResponsiveSlidesToShow());
        this.createControls();
        this.handleEvents();
        this.start();
        this.removeOverflowedControls();
      }),
    );
  }

  /** Whether the element's upper left corner lies inside the carousel, where slides begin at fractions of a pixel. */
  isVisibleInContainer(target: Target): boolean {
    const [own, box] = [elementOf(target), this.element[0]].map((each) => each?.getBoundingClientRect());
    if (!own || !box) return true;
    const [x, y] = [own.left - box.left + 0.5, own.top - box.top + 0.5];
    return x >= 0 && x < box.width && y >= 0 && y < box.height;
  }

  show(index = this.activeIndex): void {
    if (!this.isActive) return;
    this.activeIndex = index;
    const offset = isRTL() ? this.slides.length - index - 1 : -index;
    this.setStyle(this.container, { left: `${index < 0 ? 0 : 100 * offset}%` });

    const showsText = this.layout === 'text';
    const active = this.controlButtons.filter((at) => at === index);
    this.controlButtons
      .removeClass('is-active')
      .removeAttr('aria-current')
      .children('span')
      .addClass('audible');
    active
      .addClass('is-active')
      .attr('aria-current', 'true')
      .children('span')
      .toggleClass('audible', !showsText);
    this.setClass(this.element, 'is-bullets-nav-hidden', showsText);
    if (this.pagerAPI && this.pagerAPI.activePage !== index + 1) this.setPagerButtonsState(index + 1);
    if (this.isFocus) active[0]?.focus();
    this.isFocus = false;
  }
  first(): void {
    this.show(0);
  }
  last(): void {
    this.show(this.views.length - 1);
  }
  prev(): void {
    this.show(stepFrom(this.views, this.activeIndex, -1, this.settings.loop));
  }
  next(): void {
    this.show(stepFrom(this.views, this.activeIndex, 1, this.settings.loop));
  }

  showCollapsedView(): void {
    const { element, slides, slidesToShow } = this;
    this.isActive = true;
    this.setClass(element, 'circlepager is-active');
    this.setStyle(this.container, { width: `${100 * slides.length}%` });
    if (slidesToShow > 1 && (slides[0]?.offsetWidth ?? 0) * slidesToShow > (element.width() ?? 0)) {
      this.responsiveSlidesToShow(slidesToShow - 1);
      return;
    }
    this.setStyle($(slides), { width: `${100 / slidesToShow / slides.length}%` });
    this.show();
  }
  showExpandedView(): void {
    this.isActive = false;
    this.setClass(this.element, 'is-active is-bullets-nav-hidden', false);
    this.setStyle(this.container.add(this.slides), { width: null });
    this.setStyle(this.container, { left: null });
  }
  /** Removes the blocks of controls that are not this layout's. */
  removeOverflowedControls(): void {
    this.element.children('.circlepager-controls').not(this.controls).remove();
  }
  addAttributes(): void {
    for (const [index, bullet] of this.controlButtons.get().entries())
      addAttributes(bullet, this, this.settings.attributes, `control-${index + 1}`);
  }
  initActiveSlide(): void {
    if (this.views[this.activeIndex]?.isDisabled)
      this.activeIndex = stepFrom(this.views, this.activeIndex, 1, this.settings.loop);
    this.setClass($(this.slides), 'is-visible');
    this.show();
  }

  /** Takes the controls and their handlers away, and shows the slides plainly. */
  unbind(): this {
    this.off('.layout');
    this.drawn.unwind();
    this.pagerAPI = undefined;
    this.controls = this.controlButtons = $();
    if (this.slides.length) this.showExpandedView();
    return this;
  }
  override teardown(): this {
    this.unbind();
    return super.teardown();
  }

  /** Makes views of that many slides, and shows the one with the slide that came first until now. */
  private divide(perView: number): void {
    const { firstSlide, activeIndex, slidesToShow } = this;
    // A view that was reached since begins with its own slide.
    if (Math.floor(firstSlide / slidesToShow) !== activeIndex) this.firstSlide = activeIndex * slidesToShow;
    this.slidesToShow = perView;
    this.activeIndex = Math.floor(this.firstSlide / perView);
  }
  private start(): void {
    this.initActiveSlide();
    this.showCollapsedView();
    this.addAttributes();
  }
}
