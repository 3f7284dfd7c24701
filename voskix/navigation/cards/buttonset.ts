// Folds the buttons that a card has no room for into a menu.
import $ from 'jquery';
import { controlOf } from '../../core/Control';
import { createIconElement } from '../../core/icons';
import { translate } from '../../locale/translate';
import '../../overlays/button/Button.css';
import '../../overlays/popupmenu/PopupMenu';
import { audibleText } from '../../core/audibleText';
import type { Cards } from './Cards';

const NARROW_PX = 360;
/** The room in a card, of which an icon button takes one unit and any other two. */
const UNITS = 4;
/**
 * A limit besides the units: four icons take just 4 units, yet the fourth is folded.
 */
const MOST_ICONS = 3;

/** How many of the buttons fit, from the first on. */
function fittingCount(buttons: readonly Element[]): number {
  // Two icons and two text buttons add up to 1, 2, 4 and 6 units, so the fourth goes over and 3 is
  // returned. Buttons after the first that does not fit are folded too, even if they are smaller.
  let [units, icons] = [0, 0];
  for (const [index, button] of buttons.entries()) {
    const isIcon = button.matches('.btn-icon');
    units += isIcon ? 1 : 2;
    icons += Number(isIcon);
    if (units > UNITS || icons > MOST_ICONS) return index;
  }
  return buttons.length;
}

export function resizeButtonset(this: Cards): void {
  const set = this.element.find('.card-buttonset').first();
  if (!set.length || !this.element.parent().is('li')) return;
  // Folded buttons count whatever their display is, or they could not come back when the card
  // grows. Others that are not displayed take no room.
  const buttons = set
    .children(':not(.card-content-action)')
    .get()
    .filter((button) => button.matches('.is-folded') || getComputedStyle(button).display !== 'none');
  const isNarrow = (this.element.outerWidth() ?? 0) <= NARROW_PX;
  // At 360 pixels or less every button is folded, however few there are.
  const folded = buttons.slice(isNarrow ? 0 : fittingCount(buttons));
  const before = set.children('.is-folded');
  // The same number and the same members mean that nothing changed, so a resize leaves an open
  // menu as it is.
  if (before.length === folded.length && folded.every((button) => before.is(button))) return;

  // Unfolding comes first, because a button that is in both sets must end up folded.
  this.setClass(before, 'is-folded', false);
  this.setClass($(folded), 'is-folded');
  this.setClass(set, 'is-overflowed', folded.length > 0);
  const area = set.children('.card-content-action');
  if (!folded.length) {
    controlOf(area.children('.btn-actions'), 'popupmenu')?.destroy();
    area.remove();
    return;
  }
  const more = (area.length ? area : this.own(drawMore().appendTo(set))).children('.btn-actions');
  // An existing popupmenu knows its own menu; the list beside the button serves the first run.
  const menu = controlOf(more, 'popupmenu')?.menu ?? more.next('.popupmenu');
  menu.empty().append(folded.map(entryFor));
  this.childControl(more, 'popupmenu', { menu });
}

const drawMore = (): JQuery =>
  $('<div class="card-content-action">').append(
    $('<button type="button" class="btn-actions">')
      .attr('title', translate('More'))
      .append(createIconElement('more'), audibleText(translate('MoreActions'))),
    '<ul class="popupmenu"></ul>',
  );

function entryFor(button: HTMLElement): JQuery {
  // The entry gets copies, and the original stays in the card, so a click on the entry is passed
  // on to it.
  const link = $('<a href="#">').append($(button).contents().clone() as JQuery);
  link.find('.audible').removeClass('audible');
  link.data('originalButton', $(button)).on('click', () => button.click());
  return $('<li>').toggleClass('is-disabled', button.matches(':disabled')).append(link);
}
