// The parts of a month view that stay while its months change.
import $ from 'jquery';
import { addAttributes } from '../../core/attributes';
import '../../navigation/expandablearea/ExpandableArea';
import { CalendarToolbar } from '../calendartoolbar/CalendarToolbar';
import { textIn } from '../culture';
import type { MonthView } from './MonthView';

const SLIDE_MS = 150;
/**
 * The controls of this area and the next are made in `addAreas`, once the toolbar has put their
 * triggers in the header.
 */
const PANE = `<div class="monthview-monthyear-pane expandable-area" data-init="false"><div class="expandable-pane">
  <div class="content"><div class="picklist-section is-month"></div><div class="picklist-section is-year"></div></div>
</div></div>`;
const IN_PAGE_AREA =
  '<div class="monthview-inpage-calendar expandable-area" data-init="false"><div class="expandable-pane"></div></div>';
/** The automation suffix of each button of an in-page view. */
const IN_PAGE_SUFFIXES = {
  '.btn-inpage-cal': 'btn-inpage-cal',
  '.btn-cal-month-year': 'btn-cal-month-year',
  '.btn-monthyear-pane': 'btn-monthyear',
  '.apply': 'btn-apply',
};

/** Builds header, pane, table and legend around the first filling of the grid. */
export function buildFrame(view: MonthView, fill: () => void): void {
  // The classes are set before the first filling because `showMonth` reads `is-fullsize` to choose
  // the number of rows.
  const { element, settings } = view;
  const { isPopup, inPage, inPageToggleable, hideDays, showMonthYearPicker } = settings;
  view.setClass(element, 'monthview');
  view.setClass(element, 'is-fullsize', !isPopup && !inPage);
  view.setClass(element, 'is-inpage', inPage);
  view.setClass(element, 'not-toggleable', inPage && !inPageToggleable);
  view.setClass(element, 'is-selectable', settings.selectable);
  view.mark(element);

  view.calendarToolbarEl = $('<div class="calendar-toolbar">');
  view.header = $('<div class="monthview-header">').append(view.calendarToolbarEl);
  // A run of weeks hides the header but still builds it, so code that looks for buttons there
  // needs no separate case.
  view.header.toggleClass('hidden', view.hasDisplayRange);
  // Without a pane, `monthYearPane` is an empty jQuery set, on which later calls do nothing.
  // `addToolbar` also tests its length to decide on a menu button.
  const hasPane = showMonthYearPicker && (isPopup || inPage || hideDays);
  view.monthYearPane = hasPane ? $(PANE).toggleClass('is-expanded', hideDays) : $();
  const days = drawTable(view);
  // With `hideDays` the table is made but not put in the page, so `view.days` and `view.table`
  // exist for the filling all the same.
  const parts = [view.header, view.monthYearPane, hideDays ? $() : days];
  // Before what the element holds: a date picker keeps its time and its buttons there.
  element.prepend(parts.map((part) => view.own(part)));
  // `addLegend` replaces the legend each time, so the element is looked up when the view is taken
  // down and not remembered from now.
  view.undo(() => void view.legend.remove());

  // The order counts: the areas need the toolbar's buttons as triggers, and filling the grid
  // passes the shown date to the toolbar and updates its arrows. The legend comes last and goes in
  // after the table.
  addToolbar(view);
  // Where `drawTable` gave the bare table, this filter leaves an empty set, and the days cannot be
  // folded.
  addAreas(view, days.filter('.expandable-area'));
  fill();
  view.addLegend();
}

/** Makes the table, and gives it or the area that holds it. */
function drawTable(view: MonthView): JQuery {
  const { inPage, inPageToggleable, inPageExpanded, showWeekNumber, range } = view.settings;
  // These names are placeholders in Sunday-first order; `writeDayNames` puts in the calendar's
  // own, turned to the first weekday, at each filling.
  const heads = ['SU', 'MO', 'TU', 'WE', 'TH', 'FR', 'SA'].map((name) => `<th scope="col">${name}</th>`);
  view.dayNames = $(`<thead><tr>${heads.join('')}</tr></thead>`);
  view.days = $('<tbody>');
  // A null value makes jQuery leave `aria-multiselectable` out, so it appears just where ranges
  // are in use.
  view.table = $('<table class="monthview-table" role="grid">')
    .attr({ 'aria-label': textIn(view, 'Calendar'), 'aria-multiselectable': range.useRange ? 'true' : null })
    .toggleClass('has-week-numbers', showWeekNumber)
    .append(view.dayNames, view.days);
  if (!inPage || !inPageToggleable) return view.table;
  const area = $(IN_PAGE_AREA).toggleClass('is-expanded', inPageExpanded);
  area.children().append(view.table);
  return area;
}

function addToolbar(view: MonthView): void {
  const { settings } = view;
  const { inPage, attributes } = settings;
  // The header style picks one of two opposite toolbar forms: `isMonthPicker` and `isAlternate`
  // are never both set. A full header gets a menu button in an in-page view alone.
  const isFull = settings.headerStyle === 'full';
  // Without days the pane is all there is, and stays open.
  const isMenuButton = view.monthYearPane.length > 0 && !settings.hideDays && (!isFull || inPage);
  view.calendarToolbarAPI = view.own(
    new CalendarToolbar(view.calendarToolbarEl, {
      // A function, so that the toolbar gets the date current when it asks, not the one from when
      // it was built.
      onOpenCalendar: () => view.currentDate,
      locale: settings.locale,
      language: settings.language,
      calendarName: settings.calendarName,
      firstDayOfWeek: view.firstWeekday,
      year: view.currentYear,
      month: view.currentMonth,
      showToday: settings.showToday,
      showNextPrevious: settings.showNextPrevious,
      isMonthPicker: isFull,
      isAlternate: !isFull,
      isMenuButton,
      showViewChanger: settings.showViewChanger,
      onChangeView: settings.onChangeView,
      attributes,
      inPage,
      inPageTitleAsButton: settings.inPageTitleAsButton && (isMenuButton || settings.inPageToggleable),
    }),
  );
  if (inPage)
    for (const [selector, suffix] of Object.entries(IN_PAGE_SUFFIXES))
      addAttributes(view.header.find(selector), view, attributes, suffix);
}

/** Lets the toolbar's buttons open the pane, and the days of an in-page view. */
function addAreas(view: MonthView, daysArea: JQuery): void {
  const { header, monthYearPane: pane } = view;
  const slide = (area: JQuery, trigger: string) =>
    view.childControl(area, 'expandablearea', { animationSpeed: SLIDE_MS, trigger: header.find(trigger) });
  slide(pane, '.btn-monthyear-pane');
  // Two kinds of button fold the days, whichever of them the toolbar has drawn.
  const days = slide(daysArea, '.btn-inpage-cal, .btn-cal-month-year');
  view.listen(daysArea, 'afterexpand', () => void view.raise('monthviewexpanded'));
  view.listen(daysArea, 'aftercollapse', () => void view.raise('monthviewcollapsed'));
  // If the days are folded when the pane is about to open, the pane becomes static and takes up
  // room of its own in the page. With the days open, the inline value is dropped and the style
  // sheet decides.
  view.listen(
    pane,
    'beforeexpand',
    () => void pane.css('position', days && !days.isExpanded() ? 'static' : ''),
  );
}
