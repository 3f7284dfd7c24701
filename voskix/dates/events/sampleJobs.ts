/*
 * Builds ten translated jobs as calendar events, together with the three event types they refer to
 * by id. Days are counted from the Monday of the current week, so the examples have something to
 * show whenever they are opened.
 */
import { dateUtils } from '../../core/dates';
import type { Data } from '../../examples/Example';
import type { CalendarEvent, CalendarEventType } from './CalendarEvent';

/** A technician's week around today, for the examples of the calendars. */
export function sampleJobs(data: Data): { events: CalendarEvent[]; eventTypes: CalendarEventType[] } {
  const monday = dateUtils.firstDayOfWeek(new Date(), 1);
  // Hours go in as minutes, so fractions and overlong values work: 9.25 becomes 555 minutes, or
  // 9:15, and 65 on day 4 rolls over from Friday to Sunday 17:00. setHours returns a number, hence
  // the outer Date.
  const at = (day: number, hour: number): Date =>
    new Date(dateUtils.add(monday, day).setHours(0, hour * 60, 0, 0));
  const jobs = [
    ['Exchange pressure switch', 0, 9, 12, 'job'],
    ['Check coupling alignment', 1, 8, 9.25, 'job'],
    ['Replace shaft seal', 1, 9.5, 11, 'job'],
    ['Yearly service of pump P-7', 1, 11, 13, 'job'],
    ['Boiler B-2 loses pressure', 1, 13.5, 14.5, 'urgent'],
    ['Clean burner of boiler B-2', 1, 14.5, 17, 'job'],
    ['Door D-4', 2, 10, 11, 'job'],
    ['Exchange hoist', 2, 10, 12, 'job'],
    ['On call', 4, 8, 65, 'duty'],
    ['Boiler B-2', 5, 13, 15, 'urgent'],
  ] as const;
  return {
    events: jobs.map(([subject, day, from, to, type], index) => ({
      id: `job-${index}`,
      subject: data.text(subject),
      status: data.text('Assigned'),
      comments: data.text('Northgate Dairy, 4 Mill Lane, Leeds'),
      icon: type === 'urgent' ? 'icon-alert' : undefined,
      starts: at(day, from),
      ends: at(day, to),
      type,
    })),
    eventTypes: [
      { id: 'job', label: data.text('Work order'), color: 'slate', checked: true },
      { id: 'urgent', label: data.text('Breakdown'), color: 'ruby', checked: true },
      { id: 'duty', label: data.text('Duty'), color: 'amber', checked: true },
    ],
  };
}
