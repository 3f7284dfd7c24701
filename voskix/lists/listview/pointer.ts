import $ from 'jquery';
import '../../page/LongPress';
import { controlAt } from '../../core/controlAt';
import { focusQuietly, ROW } from './keys';
import type { ListView } from './ListView';
import { BOX, recordOf, selectByUser } from './selection';

/** Below this width a list and its details do not stand side by side. */
const DRILLDOWN_WIDTH_PX = 767;

function click(list: ListView, row: JQuery, event: JQuery.TriggeredEvent): void {
  if (row.hasClass('is-disabled')) return;
  const isOnBox = $(event.target).closest(BOX).length > 0;
  focusQuietly(list, row);
  const hasDetails = list.element.closest('.list-detail, .builder').length > 0;
  const isOpening = hasDetails && !isOnBox && window.innerWidth < DRILLDOWN_WIDTH_PX;
  const isActivating = list.settings.selectable === 'mixed' && !isOnBox;
  const isChosen = row.is(isActivating ? '.is-activated' : '.is-selected');
  // An item that is opened a second time stays the chosen one.
  if (!isOpening || !isChosen) {
    if (isActivating) list.toggleItemActivation(row);
    else selectByUser(list, row, event.shiftKey);
  }
  if (isOpening) list.raise('drilldown', row);
}

/** The pointer's own event stops at the row; the list raises one that names the row and its record. */
export function bindPointer(list: ListView): void {
  list.on('click dblclick contextmenu longpress', ROW, (event: JQuery.TriggeredEvent) => {
    if (!list.isSelectable || list.isDisabled) return true;
    const { type } = event;
    if (type === 'click' && $(event.target).closest('.icon-favorite, .hyperlink').length) return true;
    if (controlAt(event.currentTarget, event.target).length) return true;
    const elem = $<HTMLElement>(event.currentTarget);
    const record = { elem, data: recordOf(list, elem), index: elem.index(), originalEvent: event };
    if (type === 'click') click(list, elem, event);
    list.raise(type === 'longpress' ? 'contextmenu' : type, record);
    return false;
  });
  list.on('change', '.listview-checkbox input', ({ target }) => {
    if (list.isMultiple) $(target).closest('.listview-checkbox').parent().trigger('click');
  });
}
