// The markup of the bar.
import $ from 'jquery';
import { addAttributes, attributeValues } from '../../core/attributes';
import { audibleText } from '../../core/audibleText';
import { createIcon } from '../../core/icons';
import { freeId } from '../../core/uniqueId';
import { textIn } from '../culture';
import type { CalendarToolbar } from './CalendarToolbar';

/**
 * The keys become the values of the options, and the words are text keys that textIn turns into
 * the view's language. Their order here is the order in the select.
 */
const VIEWS = { month: 'Month', week: 'Week', day: 'Day' } as const;

const button = (classes: string): JQuery => $('<button type="button">').addClass(classes);
/** Gives a button the class and the id by which owners find it. */
const named = (part: JQuery, name: string): JQuery => part.addClass(name).attr('id', freeId(name));

/**
 * The attributes are looked up under a name that starts with the current view: the suffix
 * "btn-prev" gives "month-view-btn-prev" in a month view. The part itself comes back, so that the
 * call can stand inside an expression.
 */
function marked(bar: CalendarToolbar, part: JQuery, suffix: string): JQuery {
  addAttributes(part, bar, bar.settings.attributes, `${bar.settings.viewChangerValue}-view-${suffix}`);
  return part;
}

function iconButton(bar: CalendarToolbar, icon: string, textKey: string): JQuery {
  return button('btn-icon').append(createIcon(icon), audibleText(textIn(bar, textKey)));
}

function stepButton(bar: CalendarToolbar, step: 'prev' | 'next'): JQuery {
  // An empty set can be appended like a button and adds nothing, so drawParts places both steps
  // without asking whether they are shown.
  if (!bar.settings.showNextPrevious) return $();
  const [icon, word] = step === 'prev' ? ['caret-left', 'Previous'] : ['caret-right', 'Next'];
  // A month view asks for "PreviousMonth" or "NextMonth", while week and day share the plain
  // "Previous" and "Next".
  const textKey = bar.settings.viewChangerValue === 'month' ? `${word}Month` : word;
  return marked(bar, iconButton(bar, icon, textKey).addClass(step), `btn-${step}`);
}

function todayLink(bar: CalendarToolbar): JQuery {
  const { showToday, inPage, isMenuButton } = bar.settings;
  if (showToday) {
    const link = button('hyperlink today').toggleClass('is-ripple', inPage).text(textIn(bar, 'Today'));
    return marked(bar, link, 'today');
  }
  // The pane of an in-page view needs its link also where there is none for today.
  return inPage && isMenuButton ? button('hyperlink apply is-apply hidden').text(textIn(bar, 'Apply')) : $();
}

function viewChanger(bar: CalendarToolbar): JQuery {
  const id = freeId('calendar-view-changer');
  const options = Object.entries(VIEWS).map(([value, key]) =>
    $('<option>', { value, text: textIn(bar, key) }),
  );
  // The options go in before `val`, because a select can take on only a value for which it already
  // has an option.
  bar.viewChanger = $('<select class="dropdown view-changer" data-init="false">')
    .attr('id', id)
    .append(options)
    .val(bar.settings.viewChangerValue);
  const label = $('<label class="audible">').attr('for', id).text(textIn(bar, 'ChangeView'));
  return $('<div class="calendar-toolbar-views">').append(label, bar.viewChanger);
}

/** The title, with the button that it is or stands beside. */
function heading(bar: CalendarToolbar): JQuery {
  const { inPage, inPageTitleAsButton, isMenuButton, attributes, viewChangerValue } = bar.settings;
  // The first value that the attributes give for this name becomes the title's id, and a free id
  // is made where there is none.
  const [first] = Object.values(attributeValues(bar, attributes, `${viewChangerValue}-view-datepicker`));
  const title = bar.hasPicker ? button('calendar-toolbar-button') : $('<span aria-live="polite">');
  bar.monthPicker = marked(bar, title.addClass('calendar-toolbar-title'), 'datepicker');
  title.attr('id', first ?? freeId('monthview-datepicker-field'));

  const box = $('<div class="calendar-toolbar-heading">');
  // With the default settings this is "btn-monthyear-pane", so the title ends up inside a button
  // of that class. It is false for a bar that is neither in-page nor a menu button, and the title
  // then stands alone.
  const opens = isMenuButton ? 'btn-monthyear-pane' : inPage && 'btn-cal-month-year';
  if ((bar.settings.isMonthPicker && !inPage) || !opens) box.append(title);
  else if (inPage && !inPageTitleAsButton)
    box.append(title, named(iconButton(bar, 'caret-down', isMenuButton ? 'Month' : 'Calendar'), opens));
  else box.append(named(button('calendar-toolbar-button'), opens).append(title));
  if (inPage && isMenuButton) box.prepend(named(iconButton(bar, 'calendar', 'Calendar'), 'btn-inpage-cal'));
  return box.append('<span class="month hidden"></span><span class="year hidden"></span>');
}

/** Draws the parts of the bar, in the order in which they are seen. */
export function drawParts(bar: CalendarToolbar): JQuery[] {
  const { isAlternate, inPage, showViewChanger } = bar.settings;
  const group = (...parts: JQuery[]): JQuery => $('<div class="calendar-toolbar-group">').append(parts);
  // Set first, so that the bar holds a jQuery set even when no changer is drawn; viewChanger
  // replaces it when one is.
  bar.viewChanger = $();
  bar.todayLink = todayLink(bar);
  const changer = showViewChanger ? viewChanger(bar) : $();
  const [previous, next] = [stepButton(bar, 'prev'), stepButton(bar, 'next')];
  return isAlternate || inPage
    ? [heading(bar), group(bar.todayLink, changer, previous, next)]
    : [group(previous, bar.todayLink), heading(bar), group(changer, next)];
}
