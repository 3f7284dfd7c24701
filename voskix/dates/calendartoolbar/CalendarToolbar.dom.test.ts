/*
 * Checks the bar in a real DOM: how its parts follow the window's width, what it announces, and
 * how it orders year and month. Each test builds its own bar for January 2024 and reads the drawn
 * elements or the events that bubble up to the body.
 */
import $ from 'jquery';
import { expect, test, vi } from 'vitest';
import { inCulture } from '../../testing/cultures';
import { heard, onWinterDayInBerlin } from '../testing/clock';
import { CalendarToolbar } from './CalendarToolbar';

onWinterDayInBerlin();
const create = (settings = {}) =>
  new CalendarToolbar($('<div>').appendTo('body'), { year: 2024, month: 0, ...settings });
/**
 * The bar measures again only on a resize event, so changing the width alone would not reach it.
 */
const resizeTo = (width: number) => {
  vi.stubGlobal('innerWidth', width);
  window.dispatchEvent(new Event('resize'));
};

test("title, view changer and today link follow the window's width, and the page's own `today` stays", () => {
  // This paragraph shares the class of the bar's link but stands outside the bar, so an undefined
  // style proves that the search stays inside.
  const other = $('<p class="today">').appendTo('body');
  const bar = create({ showViewChanger: true });
  // The order of widths matters: at 500 the link is still hidden because 300 hid it, and only 700
  // shows it again.
  const seen = [300, 500, 700].map((width) => {
    resizeTo(width);
    const field = bar.element.find('div.dropdown')[0];
    return [bar.monthPicker.text(), field?.style.width, bar.todayLink[0]?.style.display, other.attr('style')];
  });
  expect(seen).toEqual([
    ['Jan 2024', '60px', 'none', undefined],
    ['January 2024', '90px', 'none', undefined],
    ['January 2024', '', '', undefined],
  ]);
});

test('announces today, apply, a step and another view', () => {
  const onChangeView = vi.fn();
  const bar = create({ showViewChanger: true, onChangeView });
  const [dates, steps] = [heard($('body'), 'change-date'), heard($('body'), 'change-next')];
  bar.todayLink.trigger('click').removeClass('today').addClass('apply').trigger('click');
  bar.element.find('.next').trigger('click');
  bar.viewChanger.val('day').trigger('change');
  expect(dates).toMatchObject([{ isToday: true }, { isToday: false, isApply: true }]);
  // The step still carries January 1, since the bar does not move itself.
  expect(steps).toEqual([{ selectedDate: new Date(2024, 0, 1), isToday: false }]);
  expect(onChangeView).toHaveBeenCalledExactlyOnceWith({
    viewName: 'day',
    elem: bar.viewChanger[0],
    api: bar,
  });
});

test('the year stands first where the culture writes it so', async () => {
  await inCulture('ja-JP');
  expect(create().element.find('.year').next().is('.month[data-month="0"]')).toBe(true);
});
