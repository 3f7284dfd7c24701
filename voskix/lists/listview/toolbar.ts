// The toolbar that shows while rows are selected, and the header that folds the list away.
import $ from 'jquery';
import '../../core/animation';
import { controlOf } from '../../core/Control';
import { raise } from '../../core/raise';
import { translate } from '../../locale/translate';
import { triggerAPIMethod } from '../../page/findComponents';
import type { ListView } from './ListView';

const TOOLBAR_HEIGHT_PX = 40;

/**
 * The search covers the whole card or widget around the list, or just the parent where there is
 * none, and takes the first toolbar found.
 */
function toolbarOf({ element }: ListView): JQuery {
  const card = element.closest('.card, .widget');
  return (card.length ? card : element.parent()).find('.listview-toolbar, .contextual-toolbar').first();
}

export function refreshMoreButton(toolbar: JQuery): void {
  triggerAPIMethod(controlOf(toolbar, 'toolbar'), 'toggleMoreMenu');
}

export function syncToolbar(list: ListView): void {
  const toolbar = toolbarOf(list);
  const count = list.selectedRecords.length;
  if (!toolbar.length) return;
  const wasOpen = list.showsToolbar;
  // Set at once, before any slide ends, because the listener in bindToolbar reads it to settle the
  // final state.
  list.showsToolbar = count > 0;
  if (!count) {
    if (wasOpen) toolbar.addClass('is-hidden').animateClosed();
    return;
  }
  const isContextual = toolbar.hasClass('contextual-toolbar');
  // The count is added once and then reused; a title that the toolbar already has is used instead.
  if (!toolbar.find('.title, .selection-count').length)
    list.own(
      $('<div class="title selection-count">')
        .toggleClass('toolbar-section', isContextual)
        .prependTo(toolbar),
    );
  // Three records take the plural text with {0} replaced by 3; exactly one takes the singular.
  const words = translate(count === 1 ? 'RecordSelected' : 'RecordsSelected').replace('{0}', String(count));
  toolbar.find('.title, .selection-count').first().text(`(${words})`);
  refreshMoreButton(toolbar);
  if (wasOpen) return;
  // Height zero is set before is-hidden goes, so the toolbar does not flash at full size before it
  // slides open.
  list.setStyle(toolbar, { display: isContextual ? 'block' : null, height: '0px' });
  list.setClass(toolbar, 'is-hidden', false);
  toolbar.animateOpen({ distance: TOOLBAR_HEIGHT_PX });
}

/** Ends a slide that is under way, which would otherwise write to the toolbar after the list has gone. */
export function stopToolbar(list: ListView): void {
  const toolbar = toolbarOf(list);
  if (toolbar.isAnimating()) toolbar.data('ignore-animation-once', true).animateClosed();
}

/**
 * The toolbar must be in the page by now, as the listener is bound to the element found here.
 */
export function bindToolbar(list: ListView): void {
  const { element } = list;
  const toolbar = toolbarOf(list);
  list.listen(toolbar, 'animateopencomplete animateclosedcomplete', (event) => {
    // Animations of elements inside the toolbar can bubble up to it and must not count as its own.
    if (!toolbar.is(event.target)) return;
    list.setClass(element, 'is-toolbar-open', list.showsToolbar);
    // Its buttons may be higher than the slide.
    list.setStyle(toolbar, list.showsToolbar ? { height: 'auto' } : { display: 'none' });
    // The buttons are measured again only now that the toolbar has its full height.
    if (list.showsToolbar) raise(toolbar, 'recalculate-buttons');
  });

  const header = element.prev('.listview-header');
  list.listen(header, 'click', () => {
    const opens = header.find('.plus-minus').toggleClass('active').hasClass('active');
    // inert changes at once, so a list that is folding away can no longer take focus or clicks.
    element.prop('inert', !opens)[opens ? 'animateOpen' : 'animateClosed']();
  });
}
