/*
 * Marks the present time in the cells of the first hour row, with a timer that each move sets
 * again and each new drawing stops first.
 */
import { clock } from '../../core/dates';
import { ROW_PX } from './events';
import type { WeekView } from './WeekView';

const REFRESH_MS = 30_000;

/** Draws the line of the present time across the table, and keeps it moving. */
export function addTimeLine(this: WeekView): void {
  this.stopTimeLine?.();
  this.timeMarkers.remove();
  if (!this.settings.showTimeLine || this.isStackedView()) return;
  const cells = this.container.find('.week-view-hour-row').first().children();
  this.timeMarkers = cells.prepend('<div class="week-view-time-marker"></div>').children(':first-child');
  const move = (): void => {
    const now = clock.now();
    // An hour is two rows high: at 9:30 with startHour 7, the line stands 2.5 hours, or five rows,
    // down.
    this.timeMarkers.css(
      'top',
      2 * ROW_PX * (now.getHours() - this.settings.startHour + now.getMinutes() / 60),
    );
    this.stopTimeLine = this.after(REFRESH_MS, move);
  };
  move();
}
