/*
 * Builds calendars in a real document while the clock is held, and checks what a page would
 * notice: the events drawn, the selected day, the events raised on the element and the form for
 * one event. A test usually calls create with jobs or with an onRenderMonth handler, acts by
 * clicks or method calls, moves the fake timers on where the calendar waits, then reads the DOM or
 * calendar.settings.events. Where the order of answers matters, the handler stores its respond
 * callbacks and the test calls them later. Body and culture are shared state: selectors such as
 * $('.calendar-event') search the whole document, so calendars left over from an earlier test
 * would spoil the counts.
 */
import $ from 'jquery';
import { describe, expect, test, vi } from 'vitest';
import type { Given } from '../../core/settings';
import { Locale } from '../../locale/Locale';
import { cultureNames, inCulture, loadCulture } from '../../testing/cultures';
import type { CalendarEvent } from '../events/CalendarEvent';
import { calendarShared } from '../events/calendarShared';
import { heard, keysOf, onWinterDayInBerlin } from '../testing/clock';
import { Calendar, type CalendarSettings } from './Calendar';

// Runs before any test is defined. The calls of vi.advanceTimersByTime below need the fake timers,
// and several results rest on today being 17 January 2024.
onWinterDayInBerlin();
/**
 * Each entry follows "calendar-" in a class attribute, so one with a space yields two classes:
 * "event-details accordion" becomes calendar-event-details and accordion.
 */
const PARTS = [
  'monthview',
  'weekview',
  'event-types',
  'upcoming-events',
  'event-details accordion',
  'event-details-mobile listview',
];
/**
 * The settings are spread last, so a test can replace year, month or day. Months count from 0. The
 * element is in the body before the constructor runs, which lets document-wide selectors find what
 * is drawn.
 */
function create(settings: Given<CalendarSettings> = {}): Calendar {
  const element = $('<div class="calendar">').append(
    PARTS.map((name) => $(`<div class="calendar-${name}">`)),
  );
  return new Calendar(element.appendTo('body'), { year: 2024, month: 0, day: 17, ...settings });
}
/**
 * Days are written as MM-DD in 2024, and a job without a second day lasts from 9:00 to 11:00 on
 * one day. The times name no zone and so are local. The id doubles as subject, which lets the
 * drawn text tell which events are there; anything in more overrides these values.
 */
const job = (id: string, from: string, to = from, more = {}): CalendarEvent => ({
  id,
  subject: id,
  starts: `2024-${from}T09:00`,
  ends: `2024-${to}T11:00`,
  ...more,
});
/**
 * Searches the month container alone, because the week view draws the same events and would double
 * the counts.
 */
const inMonth = (calendar: Calendar, selector = '.calendar-event') =>
  calendar.monthViewContainer.find(selector);
/**
 * Gives one key in the day view and seven in the week view, since both are drawn by weekView.
 */
const weekKeys = (calendar: Calendar) => calendar.weekView?.dayMap.map(({ key }) => key);
const types = ['x', 'y'].map((id) => ({ id, label: id, color: 'ruby', checked: true }));

describe('events in the month', () => {
  test('a day shows three and counts the rest, which lead to its day view', () => {
    // Five jobs on one day: three are drawn and 5 - 3 = 2 are counted in the "more" line, while
    // getDayEvents still returns five.
    const calendar = create({ events: [...'abcde'].map((id) => job(id, '01-10')) });
    expect([inMonth(calendar).length, calendar.getDayEvents('20240110').events?.length]).toEqual([3, 5]);
    // trigger returns the same set, so the text is read from the span that was found before the
    // click changed the view.
    expect(inMonth(calendar, '.calendar-event-more span').trigger('click').text()).toBe('+ 2 More');
    expect([calendar.activeView, weekKeys(calendar)]).toEqual(['day', ['20240110']]);
  });

  // The triple braces put the comments in as markup, not as text. The b elements must therefore
  // survive, one for each event, while the onclick attribute and the javascript: address are gone
  // from the panel.
  test.each([1, 2])('the details of a day with %i of them hold nothing that could run', (count) => {
    const more = { link: 'javascript:steal()', comments: '<b onclick="steal()">Leak</b>' };
    const { eventDetailsContainer: panel } = create({
      events: [job('a', '01-17', '01-17', more), job('b', '01-17', '01-17', more)].slice(0, count),
      template: '<p><a href="{{event.link}}">Plan</a>{{{event.comments}}}</p>',
    });
    expect(panel.find('b')).toHaveLength(count);
    expect(panel.html()).not.toContain('steal');
  });

  test('a month whose events have not come yet shows no details of the last one', () => {
    const template = '<p>{{event.subject}}</p>';
    // Answers for January alone. The request for February stays open, so the panel has to be
    // emptied by the change of month and not by the next answer.
    const onRenderMonth: CalendarSettings['onRenderMonth'] = (_element, respond, { month }) => {
      if (month === 0) respond([job('a', '01-17')], []);
    };
    const calendar = create({ template, onRenderMonth });
    expect(calendar.eventDetailsContainer.text()).toBe('a');
    inMonth(calendar, '.next').trigger('click');
    expect(calendar.eventDetailsContainer.text()).toBe('');
  });

  // Both events cover the 12th, but "long" goes on alone until the 15th. It must still be the
  // child with index 2 on the later days, so something has to hold the line above it there.
  test('a long event keeps its line from day to day', () => {
    const calendar = create({ events: [job('a', '01-12'), job('long', '01-12', '01-15')] });
    const pieces = inMonth(calendar, '[data-id="long"]').toArray();
    // Reads the second class of each piece, so the order of the classes in the drawn markup
    // matters here.
    expect(pieces.map((piece) => [piece.classList[1], $(piece).index()])).toEqual(
      ['start', 'span', 'span', 'end'].map((place) => [`event-day-${place}`, 2]),
    );
  });

  // 1 February is also drawn in the grid of January, and the event heard must name month 1, the
  // month of the job, not the month on show.
  test('a click is heard once, also on a day of the next month; a double click cancels it', () => {
    const calendar = create({ events: [job('a', '02-01')] });
    const [clicks, doubles, days] = ['eventclick', 'eventdblclick', 'dblclick'].map((type) =>
      heard(calendar.element, type),
    );
    inMonth(calendar)[0]?.click();
    // A single click can be cancelled by a double click only if it is held back for a while.
    // Without this wait the double click below would take the first click away too.
    vi.advanceTimersByTime(600);
    inMonth(calendar).trigger('click').trigger('click').trigger('dblclick');
    vi.advanceTimersByTime(600);
    // toMatchObject also compares the length of an array, so this proves that the two clicks of
    // the double click added nothing. A plain dblclick that bubbles up carries no data;
    // filter(Boolean) drops it and leaves those that the calendar raised for a day.
    expect(clicks).toMatchObject([{ month: 1, year: 2024, event: { id: 'a' } }]);
    expect([doubles?.length, days?.filter(Boolean)]).toEqual([1, []]);
  });

  // Keys follow the calendar of the culture, while settings and jobs stay Gregorian: 12 March 2024
  // is 2 Ramadan 1445, hence 14450902, and the clicked 14450905 is 15 March.
  test('in ar-SA they lie on their Umm al-Qura days, and a new one on the day that was clicked', async () => {
    await inCulture('ar-SA');
    const calendar = create({ month: 2, day: 11, events: [job('a', '03-12')] });
    const created = heard<{ eventData: CalendarEvent }>(calendar.element, 'dblclick');
    calendar.updated({});
    // A double click on a day does not count just after the month was drawn, so this time has to
    // pass first.
    vi.advanceTimersByTime(500);
    expect(keysOf(inMonth(calendar).closest('td'))).toEqual(['14450902']);
    inMonth(calendar, 'td[data-key="14450905"]').trigger('dblclick');
    expect(created[0]?.eventData.starts).toEqual(new Date(2024, 2, 15));
  });

  test('in ar-SA, one with a date that was read there lies on its day', async () => {
    await inCulture('ar-SA');
    const calendar = create({ month: 2, day: 11 });
    // Day comes before month here: 5 Ramadan, the ninth month. The cast gets the parsed date past
    // the type of the event's fields.
    const day = Locale.parseDate('5/9/1445') as never;
    calendar.addEvent({ id: 'a', starts: day, ends: day });
    expect(keysOf(inMonth(calendar).closest('td'))).toEqual(['14450905']);
  });
});

// Both weeks contain a clock change. Counting 7 x 24 hours from midnight on Saturday 26 October
// would end at 23:00 on 1 November, a day short of the expected 2 November; the other row covers
// the hour lost on 31 March.
test.each([
  [1, 2, 27, '20240325', '20240401'],
  [6, 9, 29, '20241026', '20241102'],
])(
  'with first day %i, the week view takes the selected day over a clock change and back',
  (firstDayOfWeek, month, day, first, next) => {
    const calendar = create({ firstDayOfWeek, month, day });
    calendar.monthView?.calendarToolbarAPI?.viewChanger.val('week').trigger('change');
    // Changing the view must leave the selected day alone: the week starts on the 25th, yet the
    // 27th stays current, and exactly one column head is marked.
    expect([weekKeys(calendar)?.[0], calendar.currentDate().getDate(), $('th.is-selected').length]).toEqual([
      first,
      day,
      1,
    ]);
    calendar.weekViewContainer.find('.next').trigger('click');
    expect([weekKeys(calendar)?.[0], weekKeys(calendar)?.length]).toEqual([next, 7]);
    // Going on by a week has selected the first day of the new week, and the month takes that day
    // over. The view chooser in its bar has to follow although changeView was called directly.
    calendar.changeView('month');
    expect([keysOf(inMonth(calendar, 'td.is-selected')), inMonth(calendar, 'select').val()]).toEqual([
      [next],
      'month',
    ]);
  },
);

// Starts on the 3rd, two weeks before the clock's day. If the button merely moved the week without
// selecting the day, the day view would show some other date.
test('"Today" in the bar of a week is the day that the day view then shows', () => {
  const calendar = create({ day: 3 });
  calendar.changeView('week');
  calendar.weekViewContainer.find('.today').trigger('click');
  calendar.changeView('day');
  expect(weekKeys(calendar)).toEqual(['20240117']);
});

// 17 January 2024 is a Wednesday. A 0 leaves the choice to the culture: Monday the 15th in de-DE,
// Sunday the 14th in en-US. Any real wish such as 6 wins over the culture and gives Saturday the
// 13th.
test.each([
  ['de-DE', 0, '20240115'],
  ['de-DE', 6, '20240113'],
  ['en-US', 0, '20240114'],
])('in %s, with %i chosen for its weeks, a week begins on %s', async (culture, firstDayOfWeek, first) => {
  await inCulture(culture);
  const calendar = create({ weekViewSettings: { firstDayOfWeek } });
  calendar.changeView('week');
  expect(weekKeys(calendar)?.[0]).toBe(first);
});

test('a filter hides its type in both views without asking again, and only in its own calendar', () => {
  // A function, so that each calendar gets event objects of its own and neither can change the
  // other's.
  const events = () => [job('a', '01-17', '01-17', { type: 'x' }), job('b', '01-17', '01-17', { type: 'y' })];
  const onRenderMonth = vi.fn((_element, respond) => respond(events(), types));
  const [other, calendar] = [create({ events: events(), eventTypes: types }), create({ onRenderMonth })];
  calendar.eventTypeContainer.find('label')[0]?.click();
  // Each visible event is drawn once in the month and once in the week. With x hidden, "b" remains
  // twice; the other calendar still shows both twice.
  expect([calendar, other].map(({ element }) => element.find('.calendar-event').text())).toEqual([
    'bb',
    'abab',
  ]);
  // One call means that the filter worked on events already at hand. The legend has two types in
  // each of two calendars, hence 4.
  expect([onRenderMonth.mock.calls.length, $('.calendar-event-legend-item').length]).toEqual([1, 4]);
});

test.each(['first', 'later'])('the %s settings that a page gives to its calendar count', (time) => {
  const element = create().element; // with settings
  if (time === 'first') new Calendar(element);
  const heardOf = heard(element, 'monthrendered');
  // Two checkboxes and two legend items make the 4 below. In the "later" case the && yields false,
  // and spreading false adds no property, so no day is disabled.
  element.calendar({ eventTypes: types, ...(time === 'first' && { disable: { dayOfWeek: [0] } }) });
  expect(element.find('.calendar-event-types input, .calendar-event-legend-item')).toHaveLength(4);
  expect(element.find('td.is-disabled').length > 0).toBe(time === 'first');
  expect(heardOf.length).toBeGreaterThan(0);
});

test('a type that was unchecked stays so in the next month and in another language', async () => {
  await loadCulture('de-DE');
  // Each answer hands over the types again, so what the user unchecked has to outlast both a new
  // month and a new language.
  const calendar = create({ onRenderMonth: (_element, respond) => respond([], types) });
  const checked = () => calendar.eventTypeContainer.find('input:checked').length;
  calendar.eventTypeContainer.find('label')[0]?.click();
  inMonth(calendar, '.next').trigger('click');
  expect(checked()).toBe(1);
  calendar.updated({ locale: 'de-DE' });
  expect(checked()).toBe(1);
});

test('an answer without events takes those away that were there, and one without a list none', () => {
  const answers: ((events?: CalendarEvent[]) => void)[] = [];
  // The cast allows a call with no argument, which stands for an answer without a list.
  create({ onRenderMonth: (_element, respond) => void answers.push(respond as () => void) });
  // The counts are document-wide: one job gives 2, once in the month and once in the week. An
  // undefined list keeps them, an empty one clears them.
  for (const [answer, left] of [
    [[job('a', '01-17')], 2],
    [undefined, 2],
    [[], 0],
  ] as const) {
    // Takes the latest callback, since an answer to an older request may be dropped. The copy
    // turns the readonly tuple into a plain array, and undefined passes through as it is.
    answers.at(-1)?.(answer && [...answer]);
    expect($('.calendar-event').length).toBe(left);
  }
});

test('an event that was added while the month was asked for joins those of the answer, once', () => {
  const answers: ((events: CalendarEvent[]) => void)[] = [];
  const calendar = create({ onRenderMonth: (_element, respond) => void answers.push(respond) });
  for (const id of ['new', 'known']) calendar.addEvent(job(id, '01-18'));
  // This request was made before the two were added. The answer's order comes first, "known" is
  // matched by its id and not doubled, and "new" is put at the end because the answer lacks it.
  answers[0]?.([job('old', '01-17'), job('known', '01-18')]);
  expect(calendar.settings.events.map(({ id }) => id)).toEqual(['old', 'known', 'new']);
});

test('changes and deletions outlast the answers that do not know them yet, and no later ones', () => {
  // Gives the old state afresh on each call, like a server that has not yet stored the change.
  const stored = () => ['a', 'b', 'c'].map((id) => job(id, '01-17'));
  const answers: ((events: CalendarEvent[]) => void)[] = [];
  const calendar = create({ onRenderMonth: (_element, respond) => void answers.push(respond) });
  const subjects = () => calendar.settings.events.map(({ subject }) => subject);
  answers[0]?.(stored());
  calendar.updateEvent({ id: 'b', subject: 'Typed' });
  answers.at(-1)?.(stored());
  calendar.deleteEvent({ id: 'c' });
  answers.at(-1)?.(stored());
  expect(subjects()).toEqual(['a', 'Typed']);
  // After this time the answer counts as up to date again, so the next one brings back the old
  // subject of "b" and the deleted "c".
  vi.advanceTimersByTime(11_000);
  calendar.askForMonth();
  answers.at(-1)?.(stored());
  expect(subjects()).toEqual(['a', 'b', 'c']);
});

test('an added event stands once in the calendar, also where it is stored under another id', () => {
  const stored = [job('a', '01-17')];
  const calendar = create({ onRenderMonth: (_element, respond) => respond([...stored]) });
  const ids = () => calendar.settings.events.map(({ id }) => id);
  // Alike in subject and times to the stored "a", which was known before. That one must not be
  // taken for the stored form of the new event, so both stay.
  calendar.addEvent({ ...job('new', '01-17'), subject: 'a' });
  calendar.askForMonth();
  expect(ids()).toEqual(['a', 'new']);
  // Now the page has stored the added event under its own id. The answer's copy takes the place of
  // "new", and asking twice shows that "new" does not come back.
  stored.push({ ...job('4711', '01-17'), subject: 'a' });
  for (let times = 0; times < 2; times++) {
    calendar.askForMonth();
    expect(ids()).toEqual(['a', '4711']);
  }
  calendar.deleteEvent({ id: '4711' });
  // The page has deleted it as well. What was added as "new" must not reappear just because no
  // answer holds it any more.
  stored.pop();
  calendar.askForMonth();
  expect(ids()).toEqual(['a']);
});

test('the answer for a month that is shown no longer is dropped', () => {
  const answers: ((events: CalendarEvent[]) => void)[] = [];
  const calendar = create({ onRenderMonth: (_element, respond) => void answers.push(respond) });
  inMonth(calendar, '.next').trigger('click');
  answers[1]?.([job('new', '02-14')]);
  // The late answer carries a job on 1 February, a day that is on show. It would be seen if the
  // calendar took the answer for January.
  answers[0]?.([job('old', '02-01')]);
  expect(inMonth(calendar).text()).toBe('new');
});

test("new events keep month and day; a new locale keeps the page's handlers", async () => {
  await loadCulture('de-DE');
  const calendar = create({ events: [job('a', '01-17')] });
  // Attached after the first drawing, which is therefore not among the three that are counted.
  const months = heard(calendar.element, 'monthrendered');
  calendar.monthView?.selectDay('20240305');
  calendar.clearEvents();
  expect($('.calendar-event').length).toBe(0);
  calendar.updated({ events: [job('b', '03-05')] });
  // Without a key, getDayEvents uses the selected day. It finds the job on 5 March only if the new
  // list has not reset the selection to 17 January.
  expect(calendar.getDayEvents().events).toMatchObject([{ id: 'b' }]);
  calendar.updated({ locale: 'de-DE' });
  expect([inMonth(calendar, '.calendar-toolbar-title').text(), months.length]).toEqual(['März 2024', 3]);
});

test("it goes with the page's culture, and keeps its day and its view; a language that the page has named stays", async () => {
  // The second calendar names its language itself, so starting again in another culture must
  // change the first one but not this one.
  const [calendar, spanish] = [create(), create({ language: 'es' })];
  calendar.monthView?.selectDay('20240306');
  calendar.changeView('day');
  await inCulture('de-DE');
  for (const each of [calendar, spanish]) each.startAgain();
  expect([calendar.activeView, weekKeys(calendar)]).toEqual(['day', ['20240306']]);
  expect(inMonth(calendar, '.calendar-toolbar-title').text()).toBe('März 2024');
  expect(spanish.settings.language).toBe('es');
});

test('a week that is drawn anew out of sight selects no day', () => {
  const calendar = create();
  // The month is the active view here. Were the hidden week to select its first day while drawing,
  // the current date would leave the 17th.
  calendar.weekView?.updated();
  expect(calendar.currentDate()).toEqual(new Date(2024, 0, 17));
});

// Counted from 17 January, the list reaches the 31st (17 + 14), so "b" is in while "far" on 1
// February and "past" on the 16th are out. Entries are ordered by start, not as given.
test('the upcoming list holds the next 14 days, and leads to them', () => {
  const calendar = create({
    events: [job('past', '01-16'), job('far', '02-01'), job('b', '01-31', '02-02'), job('a', '01-17')],
  });
  const entries = $('.calendar-upcoming-event');
  // Each entry has five children, the second and fourth empty, which gives the double bars. "3
  // Days" counts both ends: 31 January, 1 and 2 February.
  expect(
    entries.toArray().map((each) =>
      $(each)
        .children()
        .toArray()
        .map((part) => part.textContent)
        .join('|'),
    ),
  ).toEqual(['January 17, 2024||a||2 Hours', 'January 31 - February 2, 2024||b||3 Days']);
  entries.last().trigger('click');
  expect(calendar.currentDate()).toEqual(new Date(2024, 0, 31));
});

test('the details follow the selected day, and an only pane stays open', () => {
  const calendar = create({
    events: [job('a', '01-17'), job('b', '01-17'), job('c', '01-18')],
    template:
      '<div class="accordion-header is-expanded"><a href="#"><span>{{event.subject}}</span></a></div><div class="accordion-pane is-expanded"></div>',
    mobileTemplate: '<ul><li data-id="{{event.id}}">{{event.startsHourLocale}}</li></ul>',
  });
  const panel = calendar.eventDetailsContainer;
  const clicks = heard(calendar.element, 'eventclick');
  expect([panel.find('a').text(), panel.hasClass('has-only-one')]).toEqual(['ab', false]);
  calendar.renderDay('20240118');
  // A click and then the space key on the header would each close a pane. With a single event
  // neither may, so nothing is left with aria-expanded="false".
  panel.find('a')[0]?.click();
  panel.find('a').trigger($.Event('keydown', { key: ' ' }));
  expect([panel.find('a').text(), panel.find('[aria-expanded="false"]').length]).toEqual(['c', 0]);
  // The data-id in the mobile template tells the calendar which event was meant. The list of
  // clicks has one entry, so using the accordion header raised no eventclick.
  expect($('.listview li').trigger('click').text()).toBe('9:00 AM');
  expect(clicks).toMatchObject([{ event: { id: 'c' } }]);
});

describe('the event form', () => {
  // The id of each field is the name of the event property it edits. data-action="submit" marks
  // the button that saves; the other one just closes.
  const modalTemplate = `<input id="subject" value="{{event.subject}}"><input id="durationHours" value="{{event.durationHours}}">
    <input id="startsHourLocale" value="{{event.startsHourLocale}}"><input id="endsHourLocale" value="{{event.endsHourLocale}}">
    <button class="no">No</button><button class="yes" data-action="submit">Yes</button>`;

  // The job runs from 9 to 11. An end of 2:00 AM lies before the start and so falls on the next
  // day; a duration of 3.5 gives 9 + 3.5 = 12.5; a start at 13 is behind the end, so the two hours
  // are kept and it ends at 15.
  test.each([
    ['.no', 'endsHourLocale', '1:30 PM', 9, 11],
    ['.yes', 'endsHourLocale', '1:30 PM', 9, 13.5],
    ['.yes', 'endsHourLocale', '2:00 AM', 9, 2],
    ['.yes', 'durationHours', '3.5', 9, 12.5],
    ['.yes', 'startsHourLocale', '8:00 AM', 8, 11],
    ['.yes', 'startsHourLocale', '1:00 PM', 13, 15], // moved behind its end, it lasts as long as before
  ])('%s after writing %s "%s": from %d to %d', (button, field, value, startsHour, endsHour) => {
    const calendar = create({ events: [job('a', '01-17')], modalTemplate });
    const hidden = heard($('body'), 'hidemodal');
    inMonth(calendar).trigger('click');
    // The form opens with a delay after the click, so its fields do not exist until the timers
    // have moved on.
    vi.advanceTimersByTime(150);
    $(`#calendar-popup #${field}`).val(value);
    $(button).trigger('click');
    expect(calendar.getDayEvents().events).toMatchObject([
      { startsHour, endsHour, endKey: endsHour > startsHour ? '20240117' : '20240118' },
    ]);
    expect([calendar.modalVisible(), hidden.length]).toEqual([false, button === '.yes' ? 1 : 0]);
  });

  test('it saves also when the events were drawn anew meanwhile, which leaves it open', () => {
    const calendar = create({ events: [job('a', '01-17')], modalTemplate });
    inMonth(calendar).trigger('click');
    vi.advanceTimersByTime(150);
    $('#subject').val('Typed');
    // Replaces the event objects while the form is open. Saving must find the event again by its
    // id, since the object it was opened with is no longer in the list.
    calendar.updated({ events: [job('a', '01-17'), job('b', '01-18')] });
    calendar.renderAllEvents();
    expect(calendar.modalVisible()).toBe(true);
    $('.yes').trigger('click');
    expect([calendar.modalVisible(), inMonth(calendar).text()]).toEqual([false, 'Typedb']);
  });

  test('it saves a new event that is stored under another id while the form is open', () => {
    let stored: CalendarEvent[] = [];
    const calendar = create({ modalTemplate, onRenderMonth: (_e, respond) => respond([...stored]) });
    calendar.addEvent(job('new', '01-17'));
    inMonth(calendar).trigger('click');
    vi.advanceTimersByTime(150);
    // Same times and subject, another id. The open form was made for "new", so saving has to be
    // led on to 4711 and must not add a second event.
    stored = [{ ...job('4711', '01-17'), subject: 'new' }];
    calendar.askForMonth();
    $('#subject').val('Typed');
    $('.yes').trigger('click');
    expect([calendar.modalVisible(), calendar.settings.events]).toMatchObject([
      false,
      [{ id: '4711', subject: 'Typed' }],
    ]);
  });

  test('it changes only what was changed in it', () => {
    const newer = { comments: 'gate 2', starts: '2024-01-17T14:00', ends: '2024-01-17T15:00' };
    const calendar = create({
      events: [job('a', '01-17')],
      modalTemplate: `${modalTemplate}<textarea id="comments"></textarea>`,
    });
    inMonth(calendar).trigger('click');
    vi.advanceTimersByTime(150);
    // Newer times and comments arrive while the form still shows 9 to 11 and an empty comment.
    // Writing back all fields would undo them, so only those that differ from what the form first
    // showed may count.
    calendar.updated({ events: [{ ...job('a', '01-17'), ...newer }] });
    $('#subject').val('Typed');
    $('.yes').trigger('click');
    expect(calendar.settings.events).toMatchObject([{ subject: 'Typed', ...newer }]);
  });

  test('the page hears of a change before it is asked for the month again', () => {
    let stored = job('a', '01-17');
    const calendar = create({ modalTemplate, onRenderMonth: (_e, respond) => respond([{ ...stored }]) });
    // Plays the page's store. It has to be changed before the calendar asks again, because the
    // answer is a copy of whatever is stored at that moment.
    calendar.element.on('hidemodal', (_event, { event }) => {
      stored = { ...event };
    });
    inMonth(calendar).trigger('click');
    vi.advanceTimersByTime(150);
    $('#subject').val('Typed');
    $('.yes').trigger('click');
    expect([stored.subject, inMonth(calendar).text()]).toEqual(['Typed', 'Typed']);
  });

  test('it stays open with what was typed when its event has gone meanwhile', () => {
    const calendar = create({ events: [job('a', '01-17')], modalTemplate });
    inMonth(calendar).trigger('click');
    vi.advanceTimersByTime(150);
    $('#subject').val('Typed');
    // Takes "a" away, so saving has no event to write to. Closing the form would lose what was
    // typed.
    calendar.updated({ events: [job('b', '01-18')] });
    $('.yes').trigger('click');
    expect([calendar.modalVisible(), $('#subject').val()]).toEqual([true, 'Typed']);
  });

  test('it stays open while a time in it cannot be read, and reads what people type', () => {
    const calendar = create({ events: [job('a', '01-17')], modalTemplate });
    inMonth(calendar).trigger('click');
    vi.advanceTimersByTime(150);
    $('#startsHourLocale').val('25:00');
    $('.yes').trigger('click');
    // The field had no class of its own, so the whole attribute is just "error".
    expect([calendar.modalVisible(), $('#startsHourLocale').attr('class')]).toEqual([true, 'error']);
    $('#startsHourLocale').val('8 AM');
    $('.yes').trigger('click');
    expect(calendar.getDayEvents().events).toMatchObject([{ startsHour: 8, endsHour: 11 }]);
  });

  // The event runs from the 17th to the 18th. A start on the 20th lies behind its end and moves
  // the end along to the 21st, but an end on the 10th lies before the start and is refused: the
  // event stays as it was and the form stays open with a message.
  test.each([
    ['#starts', '1/16/2024', '20240116', '20240118', false],
    ['#starts', '1/20/2024', '20240120', '20240121', false],
    ['#ends', '1/19/2024', '20240117', '20240119', false],
    ['#ends', '1/10/2024', '20240117', '20240118', true],
    ['#subject', 'Renamed', '20240117', '20240118', false],
  ])(
    'in the form %s, set to %s, leaves an event from %s to %s',
    (field, value, startKey, endKey, staysOpen) => {
      const days = ['starts', 'ends'].map(
        (id) => `<p class="field"><input class="datepicker" id="${id}" value="{{event.${id}}}"></p>`,
      );
      // The list does not offer the event's type "y". Saving must leave that type alone instead of
      // taking over the "x" that the list can show.
      const type = '<select id="type"><option value="x">X</option></select>';
      const calendar = create({
        events: [job('a', '01-17', '01-18', { type: 'y' })],
        modalTemplate: `${days.join('')}<input id="subject" value="{{event.subject}}">${type}<button data-action="submit">Yes</button>`,
      });
      // An event over two days has two pieces in the month, and one click is enough.
      inMonth(calendar).first().trigger('click');
      vi.advanceTimersByTime(150);
      const form = $('#calendar-popup');
      expect([form.find('#starts').val(), form.find('#ends').val()]).toEqual(['1/17/2024', '1/18/2024']);
      form.find(field).val(value);
      form.find('[data-action]').trigger('click');
      expect(calendar.settings.events).toMatchObject([{ startKey, endKey, type: 'y' }]);
      const [{ starts = '', ends = '' } = {}] = calendar.settings.events;
      // The date fields hold no time of day, so 9:00 and 11:00 have to come from the event itself.
      expect([starts, ends].map((time) => new Date(time).getHours())).toEqual([9, 11]);
      expect(calendar.modalVisible()).toBe(staysOpen);
      expect(form.find('.message-text').text()).toBe(staysOpen ? 'This is not a range of dates' : '');
    },
  );

  test('it keeps each choice, and none that was taken back', () => {
    const calendar = create({
      events: [{ ...job('a', '01-17'), crew: ['ann', 'bob'], isUrgent: true }],
      modalTemplate: `<select id="crew" multiple><option selected>ann<option selected>bob<option>cem</select>
        <input type="radio" name="kind" id="isUrgent" checked><input type="radio" name="kind" id="isPlanned">
        <button data-action="submit">Yes</button>`,
    });
    const choose = (crew: string[]) => {
      inMonth(calendar).trigger('click');
      vi.advanceTimersByTime(150);
      $('#crew').val(crew);
      // A browser raises change for the radio button that gets checked, not for the one that loses
      // its mark. isUrgent must become false all the same.
      $('#isPlanned')[0]?.click();
      $('[data-action]').trigger('click');
      return calendar.settings.events[0];
    };
    expect(choose(['ann', 'bob', 'cem'])).toMatchObject({ crew: ['ann', 'bob', 'cem'] });
    // The second choice replaces the three names. Arrays are compared with their length, so a name
    // that was merged back in would fail here.
    expect(choose(['cem'])).toMatchObject({ crew: ['cem'], isUrgent: false, isPlanned: true });
  });

  test('without fields for the times, an event keeps them', () => {
    const calendar = create({ events: [job('a', '01-17')] });
    // Dates without times, and no form involved: the event moves to the 18th and keeps its hours.
    calendar.updateEvent({ id: 'a', subject: 'Renamed', starts: '1/18/2024', ends: '1/18/2024' });
    expect(calendar.getDayEvents('20240118').events).toMatchObject([
      { subject: 'Renamed', startsHour: 9, endsHour: 11 },
    ]);
  });

  test('a double click on a day adds an event, but not just after the month has changed', () => {
    const calendar = create({ modalTemplate });
    inMonth(calendar, '.next').trigger('click');
    const doubleClick = () =>
      inMonth(calendar, 'td[data-key="20240220"]').trigger('click').trigger('dblclick');
    // Comes right after the change of month, when the second click may have been meant for the
    // button. It must not open a form; half a second later the same gesture does.
    doubleClick();
    expect(calendar.modalVisible()).toBe(false);
    vi.advanceTimersByTime(500);
    doubleClick();
    vi.advanceTimersByTime(50);
    $('#subject').val('Course');
    $('.yes').trigger('click');
    expect([inMonth(calendar).text(), keysOf(inMonth(calendar))]).toEqual(['Course', ['20240220']]);
  });

  // The mousedown with detail 1 falls on the 18th; the later events of the same gesture land on a
  // job of the 11th, as when the page shifts under the pointer. The first press decides, so a new
  // event is made and the job hears nothing.
  test('a double click means the day of its first click, though the page has moved since', () => {
    const calendar = create({ events: [job('a', '01-11')] });
    const created = heard<{ eventData: CalendarEvent }>(calendar.element, 'dblclick');
    const opened = heard(calendar.element, 'eventdblclick');
    vi.advanceTimersByTime(500);
    const press = (type: string, detail: number, target: JQuery | undefined) =>
      target?.[0]?.dispatchEvent(new MouseEvent(type, { detail, bubbles: true }));
    press('mousedown', 1, calendar.monthView?.cellOf('20240118'));
    press('click', 2, inMonth(calendar));
    press('dblclick', 2, inMonth(calendar));
    expect([created.find(Boolean)?.eventData.startKey, calendar.currentDate(), opened]).toEqual([
      '20240118',
      new Date(2024, 0, 18),
      [],
    ]);
  });

  test('a new event with a start and no end does not run until midnight', () => {
    // Not an all-day event from the outset, so a missing end must not be read as the end of the
    // day. It takes the start's hour instead, 9 to 9.
    const calendar = create({ modalTemplate, newEventDefaults: { isAllDay: false } });
    vi.advanceTimersByTime(500);
    inMonth(calendar, 'td[data-key="20240118"]').trigger('dblclick');
    vi.advanceTimersByTime(50);
    $('#startsHourLocale').val('9:00 AM');
    $('.yes').trigger('click');
    expect(calendar.getDayEvents('20240118').events).toMatchObject([{ startsHour: 9, endsHour: 9 }]);
  });

  // A new event lasts the whole day by default. Writing a start ends that, while an empty start
  // leaves it so.
  test.each([
    ['9:00 AM', false],
    ['', true],
  ])('a new event that gets the start "%s" lasts the whole day: %s', (start, isAllDay) => {
    const calendar = create({ modalTemplate });
    vi.advanceTimersByTime(500);
    inMonth(calendar, 'td[data-key="20240118"]').trigger('dblclick');
    vi.advanceTimersByTime(50);
    $('#startsHourLocale').val(start);
    $('.yes').trigger('click');
    expect(calendar.settings.events).toMatchObject([{ isAllDay }]);
  });

  test("a list of the page's own shows what the event has", () => {
    const events = [{ ...job('a', '01-17'), hall: 2 }];
    // The template marks no option as selected, so the calendar has to choose it. The event holds
    // the number 2 and the option the text "2", which must still match.
    const calendar = create({ events, modalTemplate: '<select id="hall"><option>1<option>2</select>' });
    inMonth(calendar).trigger('click');
    vi.advanceTimersByTime(150);
    expect($('#hall').val()).toBe('2');
  });

  test('a new event from 10 PM to midnight ends on the next day', () => {
    const calendar = create();
    const day = new Date(2024, 0, 17);
    const times = { startsHourLocale: '10:00 PM', endsHourLocale: '12:00 AM' };
    // Both dates name the 17th. 12:00 AM is hour 0, before 22, so the end moves on to midnight at
    // the start of the 18th.
    calendar.addEvent({ id: 'new', starts: day, ends: day, ...times });
    const [{ starts = '', ends = '' } = {}] = calendar.settings.events;
    expect([starts, ends].map((time) => new Date(time))).toEqual([
      new Date(2024, 0, 17, 22),
      new Date(2024, 0, 18),
    ]);
  });

  test('the times that it shows are read back in every culture', async () => {
    for (const name of cultureNames) {
      await loadCulture(name);
      const culture = Locale.cultures[name] ?? {};
      // 0 and 12 are where a clock of twelve hours is easily misread, and the 5 minutes need a
      // leading zero.
      for (const hour of [0, 9, 12, 23]) {
        const times = { starts: new Date(2024, 0, 17, hour, 5), ends: new Date(2024, 0, 17, hour, 45) };
        const event: CalendarEvent = { id: 'a', ...times };
        calendarShared.formateTimeString(event, culture, culture.language ?? '');
        // Overwrites both times with 3:00, so the right ones can come back only from the texts
        // that were written into the event just before.
        event.starts = event.ends = new Date(2024, 0, 17, 3);
        calendarShared.cleanEventData(event, true, new Date(), culture, culture.language ?? '', [], []);
        // The culture's name is the message, so a failure tells which one it was.
        expect({ starts: new Date(event.starts), ends: new Date(event.ends) }, name).toEqual(times);
      }
    }
  });
});

test("the context menu is the browser's until there is one, whose item deletes the event", () => {
  const calendar = create({ events: [job('a', '01-17')], menuId: 'menu' });
  // dispatchEvent returns false once a listener has called preventDefault, which works only on a
  // cancelable event. True thus means that the browser's own menu would open.
  const open = () =>
    inMonth(calendar)[0]?.dispatchEvent(new MouseEvent('contextmenu', { bubbles: true, cancelable: true }));
  expect(open()).toBe(true);
  $('body').append(
    '<ul id="menu" class="popupmenu"><li><a href="#" data-action="delete-event">Delete</a></li></ul>',
  );
  expect(open()).toBe(false);
  vi.advanceTimersByTime(500);
  // Draws the events anew while the menu is open. Its item must still know which event it was
  // opened for, and the menu itself must stay in the document once.
  calendar.renderAllEvents();
  $('#menu a')[0]?.click();
  expect([calendar.settings.events, $('.calendar-event').length, $('#menu').length]).toEqual([[], 0, 1]);
});
