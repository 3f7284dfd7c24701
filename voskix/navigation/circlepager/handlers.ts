// The handlers of one layout, bound as ".layout".
import $ from 'jquery';
import { isRTL } from '../../core/direction';
import '../../core/hidefocus/HideFocus';
import '../../page/breakpoints';
import type { PagerState } from '../pager/Pager';
import type { CirclePager } from './CirclePager';
import { stepFrom } from './views';

/**
 * Reads the controls once, so it must run after `createControls` and again after each new layout.
 * Dropping the old handlers first keeps a repeated call from stepping twice for one click.
 */
export function bindLayout(self: CirclePager): void {
  const { element, controls, controlButtons: bullets, pagerAPI } = self;
  self.off('.layout');
  const steps = {
    '.btn-previous, .btn-controls-previous': 'prev',
    '.btn-next, .btn-controls-next': 'next',
  } as const;
  // The controls may have moved to a card's footer, outside the element, so both places are
  // searched.
  for (const [selector, step] of Object.entries(steps))
    self.listen(element.add(controls).find(selector), 'click.layout', (event) => {
      event.stopImmediatePropagation();
      self[step]();
    });
  self.listen(bullets, 'click.layout', (event) => {
    // Comes before the check for a disabled view, so that such a bullet does not follow its link
    // either.
    event.preventDefault();
    const index = bullets.index(event.currentTarget);
    if (self.views[index]?.isDisabled) return;
    self.setRipple(event.currentTarget, event);
    self.show(index);
  });
  self.listen(bullets, 'keydown.layout', (event) => pressArrow(self, event));
  self.on('focus.layout', '*', (event) => keepFocusInView(self, event));
  self.on('keydown.layout', (event) => {
    if (event.key === 'Tab') pressTab(self, event);
  });
  if (pagerAPI)
    self.listen(pagerAPI.element, 'page.layout', (_event, { activePage }: PagerState) => {
      const { views, activeIndex, settings } = self;
      const index = activePage - 1;
      const way = index < activeIndex ? -1 : 1;
      // Starting one step short makes the requested page the first candidate: from index 1 to page
      // 4, the search begins at 2 and tries 3, then 4. If nothing enabled is found it returns 2,
      // and should that be disabled as well, the present view stays.
      const found = stepFrom(views, index - way, way, settings.loop);
      self.setPagerButtonsState();
      self.show(views[found]?.isDisabled ? activeIndex : found);
    });

  const width = element.width();
  self.listen(document.body, 'resize.layout', () => {
    // The keyboard of a phone resizes the page, and must not take the page number's input from under the finger.
    if (element.width() !== width || !pagerAPI?.pagerBar.has(':focus').length) self.responsiveSlidesToShow();
  });
}

function pressArrow(self: CirclePager, event: JQuery.KeyDownEvent): void {
  if (event.key !== 'ArrowLeft' && event.key !== 'ArrowRight') return;
  // Left goes back when reading left to right, and forward when reading right to left.
  const goesBack = (event.key === 'ArrowLeft') !== isRTL();
  // `show` uses this up to move the focus along to the new bullet.
  self.isFocus = true;
  if (event.altKey) {
    self[goesBack ? 'first' : 'last']();
    return;
  }
  event.preventDefault();
  event.stopPropagation();
  self[goesBack ? 'prev' : 'next']();
  self.setRipple(event.currentTarget, event);
}

const isReachable = (self: CirclePager, each: HTMLElement): boolean =>
  !self.element.has(each).length || self.isVisibleInContainer(each);

function moveFocus(event: JQuery.TriggeredEvent, to: HTMLElement | undefined): void {
  if (!to) return;
  event.preventDefault();
  to.focus();
}

/**
 * Focus that lands in a hidden slide goes to the first focusable element in view. That focus event
 * passes the check, so it ends there.
 */
function keepFocusInView(self: CirclePager, event: JQuery.TriggeredEvent): void {
  event.stopPropagation();
  if (self.isVisibleInContainer(event.target)) return;
  const focusables = self.element.find(':focusable').get();
  moveFocus(
    event,
    focusables.find((each) => self.isVisibleInContainer(each)),
  );
}

/** Makes Tab pass over what lies in the slides that are out of view. */
function pressTab(self: CirclePager, event: JQuery.KeyDownEvent): void {
  event.stopPropagation();
  // The target stays in the list even with a negative `tabIndex`, or its place could not be found.
  const all = $(':focusable')
    .get()
    .filter((each) => each.tabIndex >= 0 || each === event.target);
  const at = all.indexOf(event.target);
  // Reversed for Shift+Tab, so that the nearest element comes first either way.
  const ahead = event.shiftKey ? all.slice(0, at).reverse() : all.slice(at + 1);
  const [next] = ahead;
  if (!next || isReachable(self, next)) return;
  const found = ahead.find((each) => isReachable(self, each));
  // Forward, the bullets come before whatever else is reachable; the pager layout has none, so
  // `found` serves there.
  moveFocus(
    event,
    event.shiftKey ? found : (self.controlButtons.filter(':focusable:not([disabled])')[0] ?? found),
  );
}
