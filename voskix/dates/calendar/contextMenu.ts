// The context menu of an event.
import $ from 'jquery';
import { controlOf } from '../../core/Control';
import { utils } from '../../core/utils';
import { PopupMenu } from '../../overlays/popupmenu/PopupMenu';
import { eventOf } from '../events/calendarShared';
import type { Calendar } from './Calendar';

/**
 * Each open trigger is closed through its own popup menu control. An open element without that
 * control is passed over.
 */
export function closePrevPopupmenu(this: Calendar): void {
  for (const trigger of this.element.find('.is-open').not('.popupmenu'))
    controlOf(trigger, 'popupmenu')?.close();
}

/**
 * The listener is delegated to `.calendar-event`, so events drawn later need no binding of their
 * own.
 */
export function handleContextMenu(calendar: Calendar): void {
  let menu: PopupMenu | undefined;
  // The menu hangs on an element that stays when the events are drawn anew.
  const trigger = calendar.own($('<span hidden>').appendTo(calendar.element));
  // Runs before each new menu and when the calendar is undone. The choice listener holds the event
  // of its opening; left bound, a later choice would act on that earlier event too.
  const endMenu = (): void => {
    calendar.off('.calendar-choice');
    // A menu that has closed has destroyed itself.
    if (menu && controlOf(menu.element, 'popupmenu') === menu) menu.destroy();
  };
  calendar.undo(endMenu);
  calendar.off('.calendar-menu');
  calendar.on('contextmenu.calendar-menu', '.calendar-event', (originalEvent) => {
    const { menuId } = calendar.settings;
    const element = $(originalEvent.currentTarget);
    const event = eventOf(calendar, element[0]);
    originalEvent.stopPropagation();
    if (!event) return;
    // Listeners hear of the click even where there is no menu to open.
    calendar.ask('contextmenu', { originalEvent, ...calendar.argsOf(event) });
    const hasMenu = Boolean(menuId && document.getElementById(menuId));
    const isHeard = utils.isSubscribedTo(
      originalEvent.delegateTarget,
      originalEvent,
      'contextmenu',
      'calendar',
    );
    // With neither a menu nor a listener, the browser's own menu appears. A listener alone
    // suppresses it, and nothing opens here.
    if (!hasMenu && !isHeard) return;
    originalEvent.preventDefault();
    calendar.closePrevPopupmenu();
    if (!hasMenu) return;

    endMenu();
    // `menuSelected` runs before the action, so a deleted event is still in the list at that time.
    calendar.listen(trigger, 'selected.calendar-choice', (selected, item: JQuery) => {
      calendar.settings.menuSelected?.(selected, item, event.id);
      const action = item.attr('data-action');
      if (action === 'delete-event') calendar.deleteEvent({ id: event.id });
      if (action === 'show-event' && event.startKey) calendar.monthView?.selectDay(event.startKey);
    });
    menu = new PopupMenu(trigger, {
      attachToBody: true,
      menuId,
      eventObj: originalEvent,
      trigger: 'immediate',
      offset: { y: 5 },
      // The trigger is hidden and cannot take the focus, so the clicked event gets it.
      returnFocus: () => element[0]?.focus(),
    });
  });
}
