/*
 * Checks the Caps Lock icon of a sign-in form with two password fields, by sending key presses
 * whose modifier is set or not. Time is faked so that the delayed reaction to a change event can
 * be played through at once.
 */
import $ from 'jquery';
import { afterEach, expect, test, vi } from 'vitest';
import '../../locale/english';
import { SignIn } from './SignIn';

afterEach(() => void vi.useRealTimers());

test('the icon follows Caps Lock, is announced once each time, and yields to an error', () => {
  vi.useFakeTimers();
  const toast = vi.spyOn($.fn, 'toast').mockReturnThis();
  const field = '<div class="field"><input type="password"></div>';
  const { element } = new SignIn($('<form>').html(field + field));
  const input = element.find('input').first();
  const icons = () => element.find('.field > .icon-capslock').length;
  const type = (modifierCapsLock: boolean) => {
    input[0]?.dispatchEvent(new KeyboardEvent('keypress', { modifierCapsLock, bubbles: true }));
    return icons();
  };
  // The second press finds the icon present and the third removes it, so only the first and fourth
  // announce anything: two toasts.
  expect([true, true, false, true].map(type)).toEqual([1, 1, 0, 1]);
  expect(toast.mock.calls).toEqual(Array(2).fill([{ audibleOnly: true, message: 'Caps Lock is on' }]));

  input.trigger('change');
  vi.advanceTimersByTime(150);
  expect(icons()).toBe(1);
  input.trigger('change').addClass('error');
  vi.advanceTimersByTime(150);
  // The icon is counted before the next press, which must not bring it back during the error.
  expect([icons(), type(true)]).toEqual([0, 0]);

  input.removeClass('error');
  type(true);
  input.trigger('change');
  // The first field's change is still pending when the second gets its icon, which must survive
  // it.
  const next = element.find('input').last();
  next[0]?.dispatchEvent(new KeyboardEvent('keypress', { modifierCapsLock: true, bubbles: true }));
  vi.advanceTimersByTime(150);
  expect(next.parent().find('.icon-capslock').length).toBe(1);
});
