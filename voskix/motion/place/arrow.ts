/*
 * Centres a popup's arrow on its parent, or on the icon or trigger found within it. It measures
 * boxes on the screen, so the popup must already stand in its place.
 */
import $ from 'jquery';
import type { PlacementObject } from './PlacementObject';

/** The part at which the arrow points inside a parent that is larger than its own button. */
function targetOf(parent: JQuery): JQuery {
  let target = parent;
  if (target.is('.colorpicker, .datepicker, .timepicker')) target = target.next('.trigger');
  if (target.is('.btn-split-menu, .btn-menu, .btn-actions, .btn-filter, .tab, .tab-more'))
    target = target.find('.icon').last();
  if (target.is('.searchfield-category-button, .fontpicker')) target = target.find('.icon.icon-dropdown');
  if (target.is('.colorpicker-editor-button')) target = target.find('.trigger .icon');
  // A search that finds nothing matches none of the later checks and ends here with the whole
  // parent.
  return target.length ? target : parent;
}

/** Points a popup's arrow at the parent; no arrow where it would leave the popup. */
export function setArrowPosition(_event: unknown, placement: PlacementObject, popup: JQuery): void {
  const { parent, placement: side } = placement;
  // Drops the margin and hiding left by an earlier call, which would distort the measurement.
  const arrow = popup.find('div.arrow').first().removeAttr('style');
  const [tip] = arrow;
  const [target] = parent ? targetOf(parent) : $();
  const [frame] = popup;
  if (!tip || !target || !frame) return;
  popup.removeClass('top right bottom left').addClass(side);
  if (side === 'center') {
    arrow.css('margin-left', 0);
    return;
  }
  const isBeside = side === 'left' || side === 'right';
  const [start, end] = isBeside ? (['top', 'bottom'] as const) : (['left', 'right'] as const);
  const [own, goal, outer] = [tip, target, frame].map((each) => each.getBoundingClientRect()) as [
    DOMRect,
    DOMRect,
    DOMRect,
  ];
  // Half the difference of the sums is the distance between middles: a target at 100–140 and an
  // arrow at 50–60 give 65.
  const shift = (goal[start] + goal[end] - own[start] - own[end]) / 2;
  arrow.css(isBeside ? 'margin-top' : 'margin-left', shift);
  // The arrow was measured before its margin changed, hence the added shift.
  if (own[start] + shift <= outer[start] || own[end] + shift >= outer[end]) arrow.css('display', 'none');
}
