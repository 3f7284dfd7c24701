// The form that adds or changes an event, in a popover. Only its submit button keeps what was entered.
import $ from 'jquery';
import { controlOf } from '../../core/Control';
import { dateUtils } from '../../core/dates';
import { escapeHTML } from '../../core/escape';
import { contentOf } from '../../core/fields';
import { equals } from '../../core/objects';
import { callPlugin } from '../../core/plugin';
import type { Given } from '../../core/settings';
import { parseNumber } from '../../locale/parseNumber';
import { parseTime } from '../../locale/parseTime';
import { listenFirst } from '../../overlays/listenFirst';
import { Popover, type TooltipSettings } from '../../overlays/tooltip/Tooltip';
import { addMessage, removeMessage } from '../../validation/messages/messages';
import { setPrimaryBtn } from '../../validation/primaryButton';
import { formatIn, textIn } from '../culture';
import { daysBetween, readDate } from '../days';
import type { CalendarEvent } from '../events/CalendarEvent';
import { calendarShared, completeEvent, readMoment } from '../events/calendarShared';
import type { Calendar } from './Calendar';
import { fitForm, placeOf } from './formPlace';

/** Keeps what was entered. A function that it gives runs once "hidemodal" has told the page of that. */
type Submit = (form: JQuery, event: CalendarEvent) => (() => void) | undefined;
type Field = HTMLInputElement | HTMLTextAreaElement | HTMLSelectElement;

const DAY_FIELDS = '#starts, #ends';
const TIME_FIELDS = '#durationHours, #endsHourLocale, #startsHourLocale';
/** The controls that the form's fields become, by the fields' selectors. */
const FIELD_CONTROLS = {
  '#type': 'dropdown',
  '.datepicker': 'datepicker',
  '.timepicker': 'timepicker',
} as const;

/** What the fields of days, times and lengths must hold, if they hold anything. */
const READABLE: readonly {
  fields: string;
  message: string;
  read(text: string, calendar: Calendar): unknown;
}[] = [
  {
    fields: DAY_FIELDS,
    message: 'InvalidDate',
    read: (text, { locale }) => readMoment(text, locale),
  },
  {
    fields: '#startsHourLocale, #endsHourLocale',
    message: 'InvalidTime',
    read: (text, { locale, language }) => parseTime(text, { locale: locale.name, language }),
  },
  {
    fields: '#durationHours',
    message: 'InvalidTime',
    read: (text, { locale }) => Number(parseNumber(text, { locale: locale.name })) >= 0,
  },
];

/** The calendar whose form is open: a page has one at a time. */
let owner: Calendar | undefined;

export function modalVisible(this: Calendar): boolean {
  return $('.calendar-event-modal').length > 0;
}

/** Opens the form, and at its submit adds the event or changes it. */
export function showModalWithCallback(
  this: Calendar,
  event: CalendarEvent,
  isNew: boolean,
  anchor?: JQuery,
): void {
  const submit: Submit = (form) => {
    const stored = this.settings.events.find((each) => each.id === event.id) ?? event;
    const entries = readForm(this, form, stored, isNew);
    if (isNew) this.addEvent(Object.assign(event, entries));
    else this.changeEvent({ ...entries, id: event.id });
    // Listeners to "hidemodal" get the event as it is stored.
    Object.assign(
      event,
      this.settings.events.find((each) => each.id === event.id),
    );
    // Asked earlier, the page would answer with the event as it was before.
    return isNew ? undefined : () => this.askForMonth();
  };
  this.showEventModal(event, submit, anchor);
}

export function showEventModal(
  this: Calendar,
  event: CalendarEvent,
  submit?: Submit,
  givenAnchor?: JQuery,
): void {
  const { modalTemplate, modalOptions } = this.settings;
  if (!modalTemplate) return;
  const isStored = this.settings.events.some((each) => each.id === event.id);
  owner?.removeModal();
  owner = this;
  const form = $('<div class="calendar-event-modal hidden">').appendTo(document.body);
  const shown = completeEvent(this, event);
  calendarShared.formateTimeString(shown, this.locale, this.language);
  // An event without a length shows no end: the form would take it for a typed one.
  if (readDate(shown.starts).getTime() === readDate(shown.ends).getTime()) shown.endsHourLocale = '';
  this.renderTmpl(shown, modalTemplate, form);
  // A template has no way to choose an option.
  for (const list of form.find('select[id]')) {
    const value = shown[list.id];
    if (value !== undefined) $(list).val([value ?? ''].flat().map(String));
  }
  const { anchor, side } = placeOf(this, givenAnchor);
  this.modalContents = form;
  this.modalMonth = `${this.monthView?.currentYear}-${this.monthView?.currentMonth}`;
  this.activeElem = anchor;

  // The form is the calendar's: what it hangs on may be drawn anew meanwhile.
  const opener = document.activeElement;
  const close = (): void => this.popover?.hide(true);
  this.listen(anchor, 'show.calendar-form', (_event, popup: JQuery) => {
    this.off('show.calendar-form');
    this.raise('showmodal', { elem: form, event });
    startFields(this, form, shown);
    this.translate(popup);
    this.listen(popup, 'tooltipafterplace.calendar-form', () => {
      this.off('tooltipafterplace.calendar-form');
      fitForm(this, popup);
    });
    // The buttons of the form's pickers are not the form's.
    this.listen(form, 'click.calendar-form', 'button:not(.trigger)', ({ currentTarget }) => {
      const isSubmitted = currentTarget.dataset.action === 'submit';
      if (isSubmitted && hasUnreadable(this, form)) return;
      // What was entered stays in sight when the event has gone meanwhile.
      const hasGone = isStored && !this.settings.events.some((each) => each.id === event.id);
      if (isSubmitted && hasGone) return;
      if (isSubmitted) {
        const finish = submit?.(form, event);
        this.raise('hidemodal', { elem: form, event });
        finish?.();
      }
      close();
    });
    listenFirst(this, 'keydown.calendar-form', (key) => {
      if (key.key !== 'Escape' || !popup[0]?.contains(key.target) || form.find('.is-open').length) return;
      key.stopImmediatePropagation();
      close();
    });
  });
  const settings: Given<TooltipSettings> = {
    closebutton: true,
    placementOpts: {
      parent: anchor,
      strategies: ['flip', 'nudge', 'shrink-y'],
      parentXAlignment: 'center',
      parentYAlignment: 'center',
      placement: side,
    },
    title: escapeHTML(event.title || event.subject || ''),
    keepOpen: true,
    extraClass: 'calendar-popup calendar-popup-mobile',
    tooltipElement: '#calendar-popup',
    headerClass: shown.color,
    initializeContent: false,
  };
  const options = modalOptions ?? settings;
  this.popover = new Popover(anchor, {
    content: form,
    trigger: 'immediate',
    ...options,
    onHidden: (hidden) => {
      if (this.modalContents !== form) return;
      options.onHidden?.(hidden);
      this.removeModal();
      if (document.activeElement === document.body) returnFocus(this, opener, event);
    },
  });
}

const wasChanged = (field: Field): boolean => !equals($(field).data('shown'), contentOf(field));
/** A list that does not offer the event's type says nothing of it. */
const saysNothing = (field: Field): boolean => field instanceof HTMLSelectElement && !field.value;

/**
 * What the form says of an event: of a new one everything, of another what was changed. All else may have become
 * newer than the form. The times count together, and an event that is moved behind its last day keeps its length.
 */
function readForm(
  calendar: Calendar,
  form: JQuery,
  event: CalendarEvent,
  isNew: boolean,
): Record<string, unknown> {
  const entries: Record<string, unknown> = {};
  const fields = form.find<Field>('input[id], textarea[id], select[id]').get();
  const times = fields.filter((field) => field.matches(TIME_FIELDS));
  const told = isNew ? fields.filter((field) => !field.matches(DAY_FIELDS) && !saysNothing(field)) : [];
  if (times.some(wasChanged)) told.push(...times);
  // A new event may be one of the whole day, in which hours count for nothing.
  if (!form.find('#isAllDay').length && times.some((field) => field.value && wasChanged(field)))
    entries.isAllDay = false;
  for (const field of [...told, ...fields.filter(wasChanged)]) entries[field.id] = contentOf(field);

  const day = readMoment(String(entries.starts ?? ''), calendar.locale);
  if (!day || entries.ends !== undefined) return entries;
  const [starts, ends] = [readDate(event.starts), readDate(event.ends)];
  const days = daysBetween(starts, day);
  if (!form.find('#ends').length || dateUtils.add(starts, days) > ends)
    entries.ends = dayText(calendar, dateUtils.add(ends, days));
  return entries;
}
const dayText = (calendar: Calendar, date: Date): string =>
  formatIn(calendar, date, calendar.currentCalendar.dateFormat.short);

/** Tells whether the end was changed to a day before the start. */
function endsTooSoon({ locale }: Calendar, form: JQuery): boolean {
  const ends = form.find('#ends');
  const [from, to] = [form.find('#starts'), ends].map((field) =>
    readMoment(String(field.val() ?? ''), locale),
  );
  return Boolean(from && to && ends.val() !== ends.data('shown') && daysBetween(from, to) < 0);
}

/** Marks what cannot be read in the form's fields, and tells whether there is any. */
function hasUnreadable(calendar: Calendar, form: JQuery): boolean {
  const wrong = READABLE.flatMap(({ fields, message, read }) =>
    [...form.find<Field>(fields).filter(':enabled')].filter((field) => {
      const isEarly = field.id === 'ends' && endsTooSoon(calendar, form);
      const text = textIn(calendar, isEarly ? 'rangeDate' : message);
      const error = { id: 'eventForm', type: 'error', message: text };
      removeMessage($(field), error);
      const isReadable = !field.value.trim() || (!isEarly && Boolean(read(field.value, calendar)));
      if (!isReadable) addMessage($(field), error, true);
      return !isReadable;
    }),
  );
  wrong[0]?.focus();
  return wrong.length > 0;
}

/** Gives the focus back to what opened the form; where that was drawn anew, to the event or to its day. */
function returnFocus(calendar: Calendar, opener: Element | null, event: CalendarEvent): void {
  const inWeek = calendar.weekViewContainer.not('.hidden').find('.calendar-event').toArray();
  const places = [
    opener,
    inWeek.find(({ dataset }) => dataset.id === event.id),
    calendar.getDayEvents().elem?.[0],
  ];
  const place = places.find((each) => each?.isConnected && each !== document.body);
  if (place instanceof HTMLElement) place.focus({ preventScroll: true });
}

function startFields(calendar: Calendar, form: JQuery, event: CalendarEvent): void {
  const allDay = form.find('#isAllDay');
  const followAllDay = (): void => void form.find(TIME_FIELDS).prop('disabled', allDay.is(':checked'));
  calendar.listen(allDay, 'click.calendar-form', followAllDay);
  calendar.listen(form, 'change.calendar-form input.calendar-form focusout.calendar-form', () =>
    setPrimaryBtn(form),
  );
  if (allDay.is(':checked')) followAllDay();
  form.find('#type').val(event.type ?? '');
  form.find('#comments').val(event.comments ?? '');
  for (const name of ['starts', 'ends'] as const)
    form.find(`#${name}`).val(dayText(calendar, readDate(event[name])));
  const { locale, language } = calendar.settings;
  for (const [selector, name] of Object.entries(FIELD_CONTROLS))
    callPlugin(form.find(selector), name, name === 'dropdown' ? undefined : { locale, language });
  for (const field of form.find<Field>('input, textarea, select')) $(field).data('shown', contentOf(field));
  form.find('#subject')[0]?.focus({ preventScroll: true });
}

/** Takes the form away, with what was entered. */
export function removeModal(this: Calendar): void {
  const form = this.modalContents;
  if (!form) return;
  this.off('.calendar-form');
  this.modalContents = owner = undefined;
  for (const [selector, name] of Object.entries(FIELD_CONTROLS))
    for (const field of form.find(selector)) controlOf(field, name)?.destroy();
  this.popover?.destroy();
  $('#calendar-popup').add(form).remove();
  $('#timepicker-popup').hide();
}
