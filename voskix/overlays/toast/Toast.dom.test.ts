/*
 * Drives toasts through `body.toast()` and runs the frames by hand, so that life, pauses and
 * closing can be checked almost to the frame. Repeated calls on the body reach one control, which
 * `afterEach` ends if its last toast has not done so.
 */
import $ from 'jquery';
import { afterEach, expect, test } from 'vitest';
import { controlOf } from '../../core/Control';
import '../../locale/english';
import { runFrames } from '../../testing/frames';
import './Toast';

const body = $('body');
const titles = () => [...$('.toast:not(.effect-scale-hide) .toast-title')].map((each) => each.textContent);
const key = (type: string, init: object) => $(document).trigger($.Event(type, init));
afterEach(() => controlOf(body, 'toast')?.destroy());

test('a toast runs down, waits while it is held, and takes container and control with it', () => {
  body.toast({ title: 'Sent', timeout: 1000 });
  // 1000 ms are 60 frames. 30 run here and the next 200 fall into the two pauses, so the bar still
  // stands at 50%.
  runFrames(30);
  $('.toast').trigger('mousedown');
  runFrames(100);
  body.trigger('mouseup');
  key('keydown', { key: 'p', ctrlKey: true });
  runFrames(100);
  expect($('.toast-progress')[0]?.style.width).toBe('50%');
  key('keyup', { key: 'Control' });
  // This uses up the other 30 frames. The toast is then closing, but stays in the page for 20
  // more.
  runFrames(31);
  expect([titles(), $('.toast').length]).toEqual([[], 1]);
  runFrames(21);
  expect([$('.toast-container').length, controlOf(body, 'toast')]).toEqual([0, undefined]);
});

test('Escape closes the oldest toast only, and one that is read out leaves the others as they are', () => {
  body.toast({ title: 'A', position: 'bottom left' }).toast({ title: 'B', position: 'bottom left' });
  key('keydown', { key: 'Escape' });
  runFrames(21);
  // Its life is cut to 100 ms, or 6 frames, so it is gone after 7.
  body.toast({ title: 'heard', audibleOnly: true });
  runFrames(7);
  expect([titles(), $('.toast-container').attr('class')]).toEqual([
    ['B'],
    'toast-container toast-bottom-left',
  ]);
  key('keydown', { key: 'Escape' });
  expect(titles()).toEqual([]);
});

test.each([
  [false, 'See the order'],
  [true, 'See <a href="#o">the order</a>'],
])('markup in a message, with allowLink %s', (allowLink, expected) => {
  // The `<b>` goes either way; with `allowLink` the link stays, but loses its `onclick`.
  body.toast({ message: '<b>See</b> <a href="#o" onclick="run()">the order</a>', allowLink });
  expect($('.toast-message').html()).toBe(expected);
});

test('a number is a text too', () => {
  body.toast({ title: 'Parts', message: 5 as never });
  expect($('.toast-message').text()).toBe('5');
});

// A stored place must parse and fit the window. A left of -5 does not, so the measured place is
// used, which is 0 here.
test.each([
  ['{"left":30,"top":40}', '30px'],
  ['{"left":-5,"top":40}', '0px'],
  ['broken', '0px'],
])('the stored place %s', (stored, left) => {
  localStorage.setItem('toast-jobs-usersettings-position', stored);
  body.toast({ uniqueId: 'jobs', draggable: true, savePosition: true });
  expect($('#toast-containertoast-jobs-usersettings-position')[0]?.style.left).toBe(left);
});
