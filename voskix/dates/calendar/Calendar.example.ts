/*
 * Describes the calendar for an example page: its markup, its settings with sample jobs, and how
 * to open its form. The class names in the markup and the ids and placeholders in the templates
 * are what the calendar finds its parts and the event's values by, so they have to change
 * together.
 */
import { example } from '../../examples/Example';
import '../datepicker/DatePicker';
import { sampleJobs } from '../events/sampleJobs';
import { CALENDAR_DEFAULTS } from './Calendar';
import './Calendar.example.css';

const template = `
  <div class="accordion-header is-expanded"><a href="#"><span>{{event.subject}}</span></a></div>
  <div class="accordion-pane is-expanded"><div class="accordion-content">
    <p>{{event.startsHoursLong}}</p><p class="note">{{event.comments}}</p>
  </div></div>`;
/**
 * The data-id lets a click on an entry be traced to its event.
 */
const mobileTemplate = `
  <ul><li data-id="{{event.id}}">
    <p class="listview-heading">{{event.startsHourLocale}} {{event.subject}}</p>
    <p class="listview-subheading">{{event.comments}}</p>
  </li></ul>`;
/**
 * Field ids are the names of event properties. The isAllDay section writes "checked" only where
 * the value is true. The list of types marks no option, as the calendar selects the one the event
 * has. Cancel has no data-action and so saves nothing.
 */
const modalTemplate = `
  <div class="field"><label for="subject">Subject</label><input id="subject" value="{{event.subject}}"></div>
  <label class="check"><input type="checkbox" id="isAllDay" {{#event.isAllDay}}checked{{/event.isAllDay}}>All day</label>
  <div class="field">
    <label for="startsHourLocale">From</label><input id="startsHourLocale" value="{{event.startsHourLocale}}">
  </div>
  <div class="field">
    <label for="endsHourLocale">To</label><input id="endsHourLocale" value="{{event.endsHourLocale}}">
  </div>
  <div class="field"><label for="type">Type</label><select id="type" class="dropdown">
    <option value="job">Work order</option><option value="urgent">Breakdown</option><option value="duty">Duty</option>
  </select></div>
  <div class="calendar-example-buttons">
    <button type="button" class="btn-secondary" data-translate="text">Cancel</button>
    <button type="button" class="btn-primary" data-action="submit" data-translate="text">Apply</button>
  </div>`;

export default example({
  about:
    "A technician's jobs by month, week and day. A click on one changes it, a double click on a day adds one.",
  control: 'calendar',
  defaults: CALENDAR_DEFAULTS,
  events: 'selected monthrendered weekrendered eventclick eventdblclick showmodal hidemodal',
  // The sample data is spread first, so the settings below it win. menuId has to equal the id of
  // the list in the markup.
  settings: (data) => ({
    ...sampleJobs(data),
    firstDayOfWeek: 1,
    template,
    mobileTemplate,
    modalTemplate,
    menuId: 'calendar-example-menu',
  }),
  // Opens the form for the first event; with an empty list nothing happens.
  open: (calendar) => {
    const [event] = calendar.settings.events;
    if (event) calendar.showModalWithCallback(event, false);
  },
  // The containers may be left empty, since the calendar fills them. The menu stands outside the
  // calendar's element and is found by its id alone; its data-action values say what each item
  // does to the event.
  draw: () => `
    <div>
      <div class="calendar calendar-example host">
        <div class="calendar-monthview"></div>
        <div class="calendar-weekview"></div>
        <div class="calendar-event-details accordion" data-init="false" data-options="{allowOnePane: false}"></div>
        <div class="calendar-event-details-mobile listview" data-init="false"></div>
        <div class="calendar-event-types"></div>
        <div class="calendar-upcoming-events"></div>
      </div>
      <div hidden><ul id="calendar-example-menu" class="popupmenu">
        <li><a href="#" data-action="show-event">Show</a></li>
        <li><a href="#" data-action="delete-event">Delete</a></li>
      </ul></div>
    </div>`,
});
