// The resizable menu: it stands in one row with a handle and the page, which takes what the menu leaves.
import $ from 'jquery';
import { isRTL } from '../../core/direction';
import { translate } from '../../locale/translate';
import { followPointer } from '../../motion/followPointer';
import { rememberPlace } from '../../overlays/places';
import type { ApplicationMenu } from './ApplicationMenu';

/**
 * The minimum wins over the page's share because `setWidth` applies it last: in a wrapper of 320
 * pixels the greatest width is 272, yet the menu stays at 300.
 */
const LEAST_WIDTH = 300;
/** The pixels that the widest menu leaves to the page. */
const LEAST_PAGE_WIDTH = 48;
/**
 * The signs hold for left-to-right pages; the key handler flips them for right-to-left ones.
 */
const KEY_STEPS: Readonly<Record<string, number>> = { ArrowLeft: -16, ArrowRight: 16 };
const STORAGE_KEY = 'navMenuWidth';

/** The markup around a resizable menu. It outlives `updated`: a page that is moved loses its scroll position. */
export interface ResizeFrame {
  readonly wrapper: JQuery;
  readonly handle: JQuery;
  readonly pages: JQuery;
  readonly putPagesBack: readonly (() => unknown)[];
}

/**
 * Gives NaN when nothing is stored or storage throws. NaN is falsy, so the caller then sets no
 * width. `parseFloat` ignores the stored "px".
 */
function storedWidth(): number {
  try {
    return Number.parseFloat(localStorage.getItem(STORAGE_KEY) ?? '');
  } catch {
    return Number.NaN;
  }
}
function storeWidth(self: ApplicationMenu): void {
  try {
    localStorage.setItem(STORAGE_KEY, `${widthOf(self)}px`);
  } catch {
    // Without storage the width lasts as long as the page.
  }
}

/**
 * The menu's `flex-basis` is the only record of its width. A basis without a number, such as
 * `auto`, counts as 0 and so yields the minimum.
 */
const widthOf = ({ menu }: ApplicationMenu): number =>
  Math.max(LEAST_WIDTH, Number.parseInt(menu.css('flex-basis'), 10) || 0);

const greatestWidth = ({ resizeFrame }: ApplicationMenu): number =>
  Math.round(resizeFrame?.wrapper.width() || innerWidth) - LEAST_PAGE_WIDTH;

/**
 * In a wrapper 1000 pixels wide, a request for 1200 is cut to 1000 - 48 = 952.
 */
function setWidth(self: ApplicationMenu, width: number): void {
  const fitting = Math.min(Math.round(width), greatestWidth(self));
  self.menu.css('flex-basis', `${Math.max(LEAST_WIDTH, fitting)}px`);
  fitPages(self, true);
}

export function fitPages(self: ApplicationMenu, isOpen: boolean): void {
  const width = widthOf(self);
  self.setStyle(self.resizeFrame?.pages, { width: isOpen ? `calc(100% - ${width}px)` : '100%' });
  // The maximum is raised to the current width, so the reported value stays in range even where
  // the minimum exceeds what the wrapper allows.
  self.resizeFrame?.handle.attr({
    'aria-valuenow': width,
    'aria-valuemax': Math.max(width, greatestWidth(self)),
  });
}

function buildFrame({ menu }: ApplicationMenu): ResizeFrame {
  // A nested container moves along with its outer one. Ancestors of the menu are left out because
  // the wrapper is inserted inside them, and an element can't be moved into its own descendant.
  const pages = $('.page-container').not('.page-container *').not(menu.parents());
  const wrapper = $('<div class="resize-app-menu-container">').css('display', 'flex').insertBefore(menu);
  const handle = $('<div class="resizer" role="separator" aria-orientation="vertical" tabindex="0">').attr({
    'aria-label': translate('ResizeMenu'),
    'aria-valuemin': LEAST_WIDTH,
  });
  wrapper.append(menu, handle);
  // The places must be noted before the next statement moves the pages away.
  const putPagesBack = pages.get().map((page) => rememberPlace(page));
  $('<div class="resize-page-container">').append(pages).insertAfter(handle);
  return { wrapper, handle, pages, putPagesBack };
}

export function removeFrame(self: ApplicationMenu): void {
  if (!self.resizeFrame) return;
  const { wrapper, putPagesBack } = self.resizeFrame;
  self.resizeFrame = undefined;
  for (const putBack of putPagesBack) putBack();
  // The menu has to leave the wrapper first: `remove` would take it out of the document too and
  // strip its jQuery data and handlers.
  wrapper.before(self.menu).remove();
}

export function renderResizableAppMenu(this: ApplicationMenu): void {
  if (!this.settings.resizable) {
    removeFrame(this);
    return;
  }
  this.resizeFrame ??= buildFrame(this);
  const width = this.settings.savePosition && storedWidth();
  if (width) setWidth(this, width);
  // The frame and width come first, since opening sizes the pages from them. A restart leaves the
  // menu open or closed as it was.
  if (!this.isStartedAgain) this.openMenu();
  bindHandle(this, this.resizeFrame.handle);
}

function bindHandle(self: ApplicationMenu, handle: JQuery): void {
  let stop = (): void => {};
  // The closure reads `stop` when it runs, so it ends the latest drag and not the empty function
  // assigned above.
  self.undo(() => stop());
  self.off('.resizer');
  const settle = (): void => {
    storeWidth(self);
    // Runs the handlers bound on the body, `testWidth` among them, once per finished drag or key
    // step and not on every move.
    $(document.body).triggerHandler('resize');
  };
  self.listen(handle, 'mousedown.resizer', (event) => event.preventDefault());
  self.listen(handle, 'pointerdown.resizer', ({ originalEvent: press }: JQuery.TriggeredEvent) => {
    // The edge away from the handle stays put during a drag, so one measurement is enough. With
    // left edge 0, a pointer at 420 gives 420; right-to-left with right edge 1000, a pointer at
    // 580 gives the same.
    const box = self.menu[0]?.getBoundingClientRect();
    if (!box || !(press instanceof PointerEvent) || press.button) return;
    stop();
    stop = followPointer(press, {
      start: () => true,
      move: (_x, _y, { clientX }) => setWidth(self, isRTL() ? box.right - clientX : clientX - box.left),
      end: settle,
    });
  });
  self.listen(handle, 'keydown.resizer', (event) => {
    const step = KEY_STEPS[event.key];
    if (!step) return;
    event.preventDefault();
    setWidth(self, widthOf(self) + (isRTL() ? -step : step));
    settle();
  });
}
