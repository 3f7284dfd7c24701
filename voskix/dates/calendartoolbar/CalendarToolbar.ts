/*
 * Draws the bar with its title, today link, step buttons and view changer, and turns clicks on
 * them into events or a callback. What it shows follows from `currentDate`, which
 * `setInternalDate` stores with its year, month and day before the title and names are written.
 * Steps and the today link leave that date as it is, while a pick in the date picker sets it first
 * and then raises "change-date". The culture may finish loading later, and then the calendar is
 * chosen again and the date rewritten. The window's width decides between short and full title and
 * the size of the view changer.
 */
import $ from 'jquery';
import { Control, control, controlOf } from '../../core/Control';
import { clock } from '../../core/dates';
import '../../fields/dropdown/Dropdown';
import { Locale } from '../../locale/Locale';
import type { DateParts } from '../../locale/state';
import { breakpoints } from '../../page/breakpoints';
import { chooseCalendar, formatAs, takeLocale, textIn, whenCultureLoaded } from '../culture';
import { asDate, type DayValue, dayInMonth, partsOf } from '../days';
import { drawParts } from './parts';
import { CALENDARTOOLBAR_DEFAULTS, type CalendarToolbarSettings, type ViewName } from './settings';
import './CalendarToolbar.css';

export { CALENDARTOOLBAR_DEFAULTS, type CalendarToolbarSettings } from './settings';

/** The bar above a month or week view. It names the month and announces the user's wishes; its owner acts on them. */
@control('calendartoolbar', CALENDARTOOLBAR_DEFAULTS, { plugin: false, restarts: true })
export class CalendarToolbar extends Control<CalendarToolbarSettings> {
  locale = Locale.currentLocale.data;
  language = '';
  currentCalendar = Locale.calendar();
  isIslamic = false;
  isRTL = false;

  currentDate = clock.now();
  /**
   * Set only while the culture's calendar is Islamic, and then holds the same parts as the three
   * fields below.
   */
  currentDateIslamic: DateParts | undefined;
  currentYear = 0;
  currentMonth = 0;
  currentDay = 1;

  /** The title. */
  monthPicker = $();
  todayLink = $();
  viewChanger = $();
  /** The title that the owner gave in place of the month's. */
  private ownersTitle: string | undefined;

  /** Whether the title opens a date picker. That control holds a bar itself, so this file cannot import it. */
  get hasPicker(): boolean {
    // Looks for the plugin at the time of asking, so a page without it gets a title that opens
    // nothing.
    return this.settings.isMonthPicker && !this.settings.inPage && 'datepicker' in $.fn;
  }

  override init(): this {
    // Comes before the base class starts, because `build` splits and formats its date by the
    // culture taken here.
    this.setLocale();
    super.init();
    this.handleResize();
    return this;
  }
  setLocale(): void {
    const take = (): void => {
      takeLocale(this);
      this.setCurrentCalendar();
    };
    take();
    // The first `take` works with what is there already. This one repeats it after loading and
    // rewrites the names, which also drops a title set by the owner.
    whenCultureLoaded(this, () => {
      take();
      this.setInternalDate(this.currentDate);
    });
  }
  setCurrentCalendar(): void {
    chooseCalendar(this);
  }

  override build(): void {
    const { year, month, isAlternate, inPage } = this.settings;
    this.setClass(this.element, 'calendar-toolbar');
    this.setClass(this.element, 'is-alternate', isAlternate || inPage);
    for (const part of drawParts(this)) this.own(part.appendTo(this.element));
    if (this.viewChanger.length) this.childControl(this.viewChanger, 'dropdown', { noSearch: true });
    if (this.hasPicker) this.addPicker();
    // The bar stands for a whole month, so it starts from the first day, counted in its own
    // calendar.
    this.setInternalDate(dayInMonth(this, year, month, 1));
  }
  override handleEvents(): void {
    // Removes the handlers of an earlier run first, so that one click does not announce twice.
    this.off('.calendar-toolbar-p .calendar-toolbar-t .calendar-toolbar-b .calendar-toolbar-v');
    // Reads `currentDate` at the time of raising, so a handler that changes the date must do so
    // before calling this.
    const raiseWithDates = (type: string, more = {}): void =>
      void this.raise(type, { selectedDate: this.currentDate, isToday: false, ...more });

    this.listen(this.monthPicker, 'click.calendar-toolbar-p', () => {
      const picker = controlOf(this.monthPicker, 'datepicker');
      if (picker?.isOpen()) picker.closeCalendar();
      else picker?.openCalendar();
    });
    this.listen(this.monthPicker, 'change.calendar-toolbar-p', () => {
      const picker = controlOf(this.monthPicker, 'datepicker');
      const picked: unknown = picker?.currentDate;
      if (!picker || !Locale.isValidDate(picked)) return;
      // The owner moves to the day at once, so the popup would only cover it.
      const wasOpen = picker.isOpen();
      // Whether the popup was open had to be read before this closes it; only then does the focus
      // go back to the field.
      picker.closeCalendar();
      // The picker reads its field at each opening and blur; the owner's date is the one that counts.
      this.monthPicker.val('');
      this.setInternalDate(picked);
      raiseWithDates('change-date');
      if (wasOpen) picker.focusField();
    });
    this.listen(this.todayLink, 'click.calendar-toolbar-t', (event) => {
      event.preventDefault();
      // The link has two roles: `apply` without `today` confirms the bar's date, anything else
      // means today. `selectedDate` is the bar's date in both cases, so a listener must look at
      // `isToday`.
      raiseWithDates(
        'change-date',
        this.todayLink.is('.apply:not(.today)') ? { isApply: true } : { isToday: true },
      );
    });
    this.on('click.calendar-toolbar-b', '.btn-icon.prev', () => raiseWithDates('change-prev'));
    this.on('click.calendar-toolbar-b', '.btn-icon.next', () => raiseWithDates('change-next'));
    this.listen(this.viewChanger, 'change.calendar-toolbar-v', ({ currentTarget: elem }) =>
      this.settings.onChangeView?.({ viewName: $(elem).val() as ViewName, elem, api: this }),
    );
    // Around the bar, "selected" means a day.
    this.listen(this.viewChanger, 'selected.calendar-toolbar-v', (event) => event.stopPropagation());
  }
  handleResize(): void {
    this.resize();
    this.off('resize');
    this.listen(window, 'resize', () => this.resize());
  }

  /** Shows the month of a date. */
  setInternalDate(date: DayValue): this {
    this.currentDate = asDate(date);
    const parts = partsOf(this, this.currentDate);
    // These must be set before `setTitle`, whose short form reads the month and year from them.
    [this.currentYear, this.currentMonth, this.currentDay] = parts;
    this.currentDateIslamic = this.isIslamic ? parts : undefined;
    if (!this.currentCalendar.months) this.setCurrentCalendar();
    this.setTitle(undefined);
    this.writeMonthAndYear();
    return this;
  }
  /** Shows a text in place of the month, until the next `setInternalDate`. */
  setTitle(text: string | undefined): void {
    // Kept so that `resize` can write the same title again instead of the month's.
    this.ownersTitle = text;
    // Below "slim" the title is short, such as "Jan 2024". Without abbreviated names it falls back
    // to the full format, and an owner's text, even an empty one, wins over both.
    const short = breakpoints.isBelow('slim') && this.currentCalendar.months?.abbreviated[this.currentMonth];
    const title = text ?? (short ? `${short} ${this.currentYear}` : formatAs(this, this.currentDate, 'year'));
    // Screen readers tell each writing.
    if (this.monthPicker.text() !== title) this.monthPicker.text(title);
  }
  setViewChangerValue(name: ViewName): void {
    this.settings.viewChangerValue = name;
    // Triggers "updated" and not "change", so a value set by the owner does not come back through
    // `onChangeView`.
    if (this.viewChanger.val() !== name) this.viewChanger.val(name).trigger('updated');
    this.fitViewChanger();
  }
  resize(): void {
    this.fitViewChanger();
    this.setTitle(this.ownersTitle);
  }

  private addPicker(): void {
    const { locale, language, calendarName, onOpenCalendar, showToday } = this.settings;
    this.monthPicker.attr('aria-label', textIn(this, 'Calendar'));
    this.childControl(this.monthPicker, 'datepicker', {
      locale,
      language,
      calendarName,
      showToday,
      // The owner may answer with the date to open at; null or undefined means the bar's own date.
      onOpenCalendar: () => onOpenCalendar?.() ?? this.currentDate,
      firstDayOfWeek: this.settings.firstDayOfWeek ?? this.currentCalendar.firstDayofWeek,
      isMonthPicker: true,
      useMask: false,
      tabbable: false,
    });
  }
  private writeMonthAndYear(): void {
    const { months, dateFormat } = this.currentCalendar;
    const month = this.element.find('.month').attr('data-month', this.currentMonth);
    const year = this.element.find('.year').text(` ${this.currentYear}`);
    month.text(months?.wide[this.currentMonth] ?? '');
    // A year pattern beginning with "yyyy" has "y" as its second character and goes on to put the
    // year first; "MMMM yyyy" stops here.
    if (dateFormat.year[1] !== 'y') return;
    const [first, ...rest] = formatAs(this, this.currentDate, 'year').split(' ');
    year.text(`${first} `).insertBefore(month);
    // A formatted text of three words gives its last two to the month; with two words, the wide
    // name written above stays.
    if (rest.length === 2) month.text(rest.join(' '));
  }
  private fitViewChanger(): void {
    if (!this.viewChanger.length) return;
    const isSmall = breakpoints.isBelow('phablet');
    const width = breakpoints.isBelow('phone') ? '60px' : '90px';
    const wrapper = this.viewChanger.next().toggleClass('dropdown-wrapper-small', isSmall);
    wrapper.find('.dropdown').css('width', isSmall ? width : '');
    const today = this.element.find('.today');
    // Between "slim" and "phablet" the link keeps its last state: widening from 300 to 500 leaves
    // it hidden, narrowing from 700 to 500 leaves it shown.
    if (breakpoints.isBelow('slim')) today.css('display', 'none');
    else if (!isSmall) today.css('display', '');
  }
}
