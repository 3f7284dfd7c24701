// How the month-year pane answers the user, and what its opening does to the view around it.
import $ from 'jquery';
import { controlOf } from '../../core/Control';
import { Locale } from '../../locale/Locale';
import { textIn } from '../culture';
import { dayInMonth } from '../days';
import type { MonthView } from './MonthView';
import { scrollList, selectItem, unitOf } from './picklists';

const REPEAT_MS = 200;
/** The room that the pane leaves for the buttons of a date picker. */
const FOOTER_PX = 55;

export function handleMonthYearPane(this: MonthView): void {
  const pane = this.monthYearPane;
  // Both groups of listeners are dropped first, so that another call does not make a click count
  // twice.
  this.off('.monthviewpane .monthview-ripple');
  this.on('click.monthview-ripple', '.is-ripple', (event) => this.setRipple(event.currentTarget, event));
  for (const unit of ['month', 'year']) {
    const item = `.picklist.is-${unit} > li`;
    this.listen(pane, `click.monthviewpane.picklist-${unit}-a`, `${item} > a`, (event) =>
      event.preventDefault(),
    );
    this.listen(pane, `click.monthviewpane.picklist-${unit}`, item, (event) => {
      // In an in-page view a click on the list item itself, beside its link, does nothing;
      // elsewhere the whole item answers.
      if (!isBesideLink(this, event)) activate(this, $(event.currentTarget));
    });
  }
  this.listen(pane, 'keydown.monthviewpane', 'a', (event) => handleKey(this, event));
  this.listen(pane, 'expand.monthviewpane', () => {
    setCovered(this, true);
    const unit = pane.parent().hasClass('is-yearonly') ? 'year' : 'month';
    // The focus waits for a later turn of the event loop, and `preventScroll` keeps the page from
    // jumping to the pane.
    this.after(0, () => pane.find(`.is-${unit} .is-selected a`)[0]?.focus({ preventScroll: true }));
  });
  this.listen(pane, 'collapse.monthviewpane', () => {
    setCovered(this, false);
    // The grid still shows the month from before the picks that were not applied.
    if (this.dateBeforePick) this.setCurrentDate(this.dateBeforePick);
    this.dateBeforePick = undefined;
  });
  this.listen(pane, 'aftercollapse.monthviewpane', () => {
    this.header.find('.today').addClass('is-ripple');
    // The lists are built anew for the shown month once the pane has closed, which also drops a
    // choice that was not applied.
    this.appendMonthYearPicker(this.currentMonth, this.currentYear);
  });
  handleHolding(this);
}

/** Shows the month that is selected in the pane, and closes the pane. */
export function setMonthYearFromPane(this: MonthView): void {
  // The month is shown before the pane closes: the collapse handler goes back to `dateBeforePick`,
  // which the filling of the grid has cleared by then.
  const { month, year } = this.getPaneSelection();
  this.showMonth(month, year);
  if (!this.settings.hideDays) controlOf(this.monthYearPane, 'expandablearea')?.close();
}

const isBesideLink = (view: MonthView, event: JQuery.TriggeredEvent): boolean =>
  view.settings.inPage && event.target === event.currentTarget;

function activate(view: MonthView, item: JQuery): void {
  if (item.is('.up, .down')) {
    scrollList(view, item);
    return;
  }
  // The item must be selected first, because `getPaneSelection` reads the month and year from the
  // lists.
  selectItem(item.parent(), item);
  const { month, year } = view.getPaneSelection();
  const date = dayInMonth(view, year, month, view.currentDay);
  if (!view.settings.range.useRange && Locale.isValidDate(date)) {
    // `??=` keeps the date from before the first pick: after picking May and then June from a day
    // in March, closing without applying still returns to March.
    view.dateBeforePick ??= view.currentDate;
    view.setCurrentDate(date);
  }
  // Where the view chooses just a month or just a year, one pick is the whole choice, so the
  // select button is pressed at once.
  if (view.element.hasClass(`is-${unitOf(item)}only`))
    view.monthYearPane.parent().find('button.is-select-month')[0]?.click();
}

function handleKey(view: MonthView, event: JQuery.TriggeredEvent): void {
  const link: HTMLElement = event.currentTarget;
  const item = $(link).parent();
  // Up and down give a step, Enter and Space give 0 for choosing, and other keys give undefined
  // and keep their usual effect.
  const step = { ArrowUp: -1, ArrowDown: 1, Enter: 0, ' ': 0 }[event.key ?? ''];
  if (step === undefined) return;
  event.preventDefault();
  view.setRipple(link, event);
  if (step === 0) {
    activate(view, item);
    return;
  }
  const items = item.parent().children();
  // The ends join: from index 0 a step up gives -1, which `eq` counts from the end, and from index
  // 11 of 12 a step down gives 12 % 12 = 0.
  const next = items.eq((item.index() + step) % items.length);
  link.tabIndex = -1;
  selectItem(item.parent(), next);
  next.children('a')[0]?.focus();
}

/** Lets the years run while an arrow is held. */
function handleHolding(view: MonthView): void {
  const pane = view.monthYearPane;
  let stop = (): void => {};
  const repeat = (arrow: JQuery): void => {
    // Each timer starts the next, so `stop` is replaced every time and cancels the one now
    // waiting.
    stop = view.after(REPEAT_MS, () => {
      scrollList(view, arrow);
      repeat(arrow);
    });
  };
  view.listen(
    pane,
    'mousedown.monthviewpane touchstart.monthviewpane',
    '.is-year .up, .is-year .down',
    (event) => {
      // A touch can send both `touchstart` and `mousedown`; stopping first keeps a second chain of
      // timers from running on with nothing to end it.
      stop();
      if (!isBesideLink(view, event)) repeat($(event.currentTarget));
    },
  );
  for (const end of ['mouseup', 'mouseout', 'touchend', 'touchcancel'])
    view.listen(pane, `${end}.monthviewpane`, () => stop());
}

/** Turns the toolbar and a date picker's buttons to the pane while it covers the days, and back. */
function setCovered(view: MonthView, isCovered: boolean): void {
  const { element, header, settings } = view;
  // Without days the pane covers nothing, so the buttons keep their state.
  if (settings.hideDays) return;
  const steps = header.find('.btn-icon.prev, .btn-icon.next').prop('disabled', isCovered);
  const day = view.cells.filter('.is-selected').first();
  if (isCovered) day.attr('disabled', 'true').removeAttr('tabindex');
  else {
    // The mark is taken off all cells, since another day may have become the selected one while
    // the pane was open.
    view.cells.removeAttr('disabled');
    view.activeTabindex(day);
    // The arrows were all enabled above, so those at the first or last allowed month must be
    // disabled again here.
    view.validatePrevNext();
  }

  const link = header.find('.hyperlink');
  if (settings.inPage) steps.toggleClass('hidden', isCovered);
  // A link made for applying shows while the pane is open, and another kind of link hides then. In
  // an in-page view one link serves both purposes and changes its class and text.
  if (link.hasClass('is-apply')) link.toggleClass('hidden', !isCovered);
  else if (!settings.inPage) link.toggleClass('hidden', isCovered);
  else {
    link.toggleClass('apply', isCovered).toggleClass('today', !isCovered).removeClass('is-ripple');
    link.text(textIn(view, isCovered ? 'Apply' : 'Today'));
  }
  // The content fills the view between header and footer: 400 pixels with a header of 45 leave 400
  // - 45 - 55 = 300.
  if (isCovered && !settings.inPage)
    view.monthYearPane
      .find('.content')
      .css('height', (element.height() ?? 0) - (header.height() ?? 0) - FOOTER_PX);

  // Looks for the buttons under both names, so that it finds them whichever way they were turned
  // last, and a repeated call changes nothing.
  const turn = (name: string): JQuery =>
    element
      .find(`.${name}, .${name}-month-pane`)
      .toggleClass(name, !isCovered)
      .toggleClass(`${name}-month-pane`, isCovered);
  turn('is-select');
  turn('is-cancel').text(textIn(view, isCovered ? 'Cancel' : 'Clear'));
}
