/*
 * Runs the layout in a real browser with the library's styles, where widths, visibility and
 * focusable buttons are genuine. One test starts list and layout from markup, opens a detail on a
 * narrow screen, turns the screen and goes back; the other checks the mirrored arrow.
 */
import $ from 'jquery';
import { afterEach, expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import '../../css/index.css';
import '../../locale/english';
import '../../page/findComponents';
import { Initialize } from '../../page/Initialize';
import './ListDetail';

const { innerWidth, innerHeight } = window;
afterEach(async () => {
  $('.list-detail').destroy().remove();
  await page.viewport(innerWidth, innerHeight);
});

test.each([
  ['listview', '<ul><li>Pump</li></ul>'],
  ['accordion', '<div class="accordion-header"><a href="#"><span>Pump</span></a></div>'],
])('the %s from the markup drills down, and is not left disabled on a turned phone', async (type, items) => {
  await page.viewport(390, 844);
  const layout = $(`<div class="list-detail" data-options='{"listElement": "#list", "backElement": "#back"}'>
    <div class="sidebar"><div id="list" class="${type}">${items}</div></div>
    <div class="main"><button id="back">Back</button></div>
  </div>`).appendTo('body');
  const state = () => [layout.hasClass('show-detail'), $('#list').hasClass('is-disabled')];
  new Initialize(layout);
  // This class is set while the layout builds, so its presence tells that the click below will be
  // heard.
  await expect.poll(() => $('#back').hasClass('list-detail-back-button')).toBe(true);
  await userEvent.click(page.getByText('Pump'));
  expect(state()).toEqual([true, true]);

  await page.viewport(844, 390);
  // The layout listens for this event on the body. At 844 the detail is still open without edge
  // bleed, so the list stays disabled and the back button must remain visible.
  $('body').triggerHandler('resize');
  expect([...state(), $('#back').is(':visible')]).toEqual([true, true, true]);
  await userEvent.click(page.getByText('Back'));
  expect(state()).toEqual([false, false]);
});

test('the arrow that leads back points out of the text, also from right to left', () => {
  document.dir = 'rtl';
  const layout = $('<div class="list-detail"><button id="back"><svg class="icon"></svg></button></div>');
  layout.appendTo('body').listdetail({ backElement: '#back' });
  // A horizontal scale of -1 mirrors the arrow.
  expect(layout.find('.icon').css('scale')).toBe('-1 1');
  document.dir = '';
});
