// The sizes of a dialog's parts in the present window.
import { tabStopsOf } from './focus';
import type { Modal } from './Modal';

/** The least width of a window in which the header leaves room for a close button. */
const CLOSE_ROOM_WIDTH = 400;
/** The heights that the parts around a lookup's grid take. */
const LOOKUP = { withToolbar: 130, withoutToolbar: 67, pagerAfter: 35, pager: 15 };
/** The height up to which the column chooser's list is cut, and that of its search field. */
const CHOOSER = { shortHeight: 220, search: 41 };

export function showCloseRoom({ element }: Modal): void {
  element.toggleClass('has-close-btn', innerWidth >= CLOSE_ROOM_WIDTH);
}

function gridHeight(dialog: JQuery, height: number): number {
  const grid = dialog.find('.datagrid-container');
  return (
    height -
    (grid.prev().is('.toolbar') ? LOOKUP.withToolbar : LOOKUP.withoutToolbar) -
    (grid.next().is('.pager-toolbar') ? LOOKUP.pagerAfter : 0) -
    (dialog.find('.pager-toolbar').length ? LOOKUP.pager : 0)
  );
}

function sizeColumnChooser(dialog: JQuery, height: number, isFull: boolean): void {
  const list = dialog.find('.listview.alternate-bg');
  dialog.find('.modal-body-wrapper').css('overflow', 'hidden');
  if (isFull) {
    list.css('min-height', 0);
    return;
  }
  const isShort = height <= CHOOSER.shortHeight;
  const listHeight = isShort ? `${height - CHOOSER.search}px` : '';
  dialog.find('.modal-body').css({ height: isShort ? `${height}px` : '', maxHeight: '', minHeight: '' });
  list.css({ height: listHeight, maxHeight: listHeight, minHeight: isShort ? 0 : '' });
}

export function resize(this: Modal): void {
  const { element, settings, currentlyNeedsFullsize: isFull } = this;
  const [height, width] = [0.9 * innerHeight - settings.frameHeight, innerWidth - settings.frameWidth];
  const limits = (maxHeight: number) => ({
    maxHeight: isFull ? '' : `${maxHeight}px`,
    maxWidth: isFull ? '' : `${width}px`,
  });
  const wrapper = element
    .toggleClass('display-fullsize', isFull)
    .find('.modal-body-wrapper')
    .css(limits(height));

  if (element.is('.lookup-modal')) element.find('.datagrid-wrapper').css(limits(gridHeight(element, height)));
  if (element.is('.datagrid-columns-dialog')) sizeColumnChooser(element, height, isFull);
  if (settings.showCloseBtn && !this.isCAP) showCloseRoom(this);
  if (height < (element.find('.modal-body').height() ?? 0)) {
    wrapper.css('overflow', 'auto');
    // A long text without a field could not be scrolled by keys.
    if (!tabStopsOf(wrapper).length) this.setAttr(wrapper, { tabindex: 0 });
  }
  element.find('.toolbar').first().triggerHandler('recalculate-buttons');
}

/** Lets the details of a message scroll. */
export function sizeInner(this: Modal): void {
  const details = this.element.find('.detailed-message');
  const frame = this.element[0]?.getBoundingClientRect();
  // A dialog that stands on the window's lower edge grows upward, so the room above it counts too.
  const roomAbove = frame && frame.bottom >= innerHeight - 1 ? frame.top : 0;
  const top = (details[0]?.getBoundingClientRect().top ?? 0) - roomAbove;
  details.css({
    maxHeight: `${innerHeight - top - 150}px`,
    overflow: 'auto',
    width: `${details.outerWidth()}px`,
  });
}
