// The two handles with which a card is widened and heightened.
import $ from 'jquery';
import { controlOf } from '../../core/Control';
import { isRTL } from '../../core/direction';
import '../../motion/drag/Drag';
import type { Homepage } from './Homepage';
import { CARDS, WIDTH_CLASSES } from './settings';
import { tellChange } from './tellChange';

const HANDLE = '.ui-resizable-handle';

export function removeHandles(page: Homepage): void {
  for (const handle of page.element.find(HANDLE)) {
    controlOf(handle, 'drag')?.destroy();
    $(handle).remove();
  }
}

export function bindResizing(page: Homepage): void {
  // `follow` marks the card for as long as its handle is dragged. Meanwhile no card gets new
  // handles, and leaving a card does not take away the handle in use.
  const isResizing = (): boolean => page.element.find('.ui-resize-passive').length > 0;
  page.on('mouseenter.card', CARDS, ({ currentTarget }) => {
    const card = $<HTMLElement>(currentTarget);
    if (card.children(HANDLE).length || isResizing()) return;
    addHandle(page, card, true);
    addHandle(page, card, false);
    page.setClass(card, 'editable-hover-border');
  });
  page.on('mouseleave.card', CARDS, ({ currentTarget }) => {
    // A quick hand leaves the card before the drag of its handle has started.
    if (!isResizing() && !currentTarget.querySelector(`${HANDLE}:active`)) removeHandles(page);
    page.setClass(currentTarget, 'editable-hover-border', false);
  });
}

function addHandle(page: Homepage, card: JQuery, isEast: boolean): void {
  $(`<div class="ui-resizable-handle ui-resizable-${isEast ? 'e' : 's'}">`)
    .appendTo(card)
    .drag({ axis: isEast ? 'x' : 'y' })
    // The handle stays on the card's edge, and its events are not those of a dragged card.
    .on('drag.handle', false)
    .on('dragstart.handle', ({ currentTarget }) => {
      follow(page, card, $(currentTarget), isEast);
      return false;
    });
}

/**
 * Sizes the card with inline styles while the pointer moves; `finish` rounds the result to whole
 * cells, as classes, and clears the inline size.
 */
function follow(page: Homepage, card: JQuery, handle: JQuery, isEast: boolean): void {
  const { widgetWidth, widgetHeight } = page.settings;
  const { left = 0, top = 0 } = card.offset() ?? {};
  const startWidth = card.outerWidth() ?? 0;
  page.setClass(card, 'ui-resize-passive');
  page.setStyle(card, { opacity: '0.9', 'z-index': '90' });

  page.listen(
    window,
    'mousemove.handle pointermove.handle',
    ({ pageX = 0, pageY = 0 }: JQuery.TriggeredEvent) => {
      const isMirrored = isEast && isRTL();
      // Right to left the right edge stays put: with left at 100, a width of 320 and the pointer
      // at 50, the size is 370, and the card is shifted by -50 px below.
      const size = isMirrored ? left + startWidth - pageX : isEast ? pageX - left : pageY - top;
      const least = isEast ? widgetWidth / 2 : widgetHeight;
      // Below half a cell in width, or a whole one in height, the handle stops at the limit and
      // the card keeps its last size.
      handle.css(isMirrored ? 'right' : isEast ? 'left' : 'top', size < least ? least : '');
      if (size < least) return;
      page.setStyle(card, { [isEast ? 'width' : 'height']: `${size}px` });
      if (isMirrored) page.setStyle(card, { translate: `${startWidth - size}px` });
    },
  );

  const finish = (): void => {
    // Ends this drag's listeners by their shared namespace, so that the mouse and the drag events
    // do not both finish it.
    page.off('.handle');
    if (isEast) {
      // With cells of 320 px, a width of 480 gives 1 column and one of 500 gives 2. A single
      // column has no class: its index, -1, falls outside the list.
      const columns = Math.min(5, Math.ceil((card.outerWidth() ?? 0) / widgetWidth - 0.5));
      card.removeClass(WIDTH_CLASSES).addClass(WIDTH_CLASSES[columns - 2] ?? '');
    } else card.toggleClass('double-height', (card.outerHeight() ?? 0) / widgetHeight > 1.5);
    removeHandles(page);
    page.setClass(card, 'ui-resize-passive', false);
    page.setStyle(card, {
      opacity: '1',
      'z-index': 'auto',
      translate: null,
      [isEast ? 'width' : 'height']: null,
    });
    tellChange(page, 'resizecard', card);
  };
  page.listen(window, 'mouseup.handle', finish);
  // A finger's drag ends without a mouse event.
  page.listen(handle, 'dragend.handle', finish);
}
