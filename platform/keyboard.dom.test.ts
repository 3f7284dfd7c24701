/*
 * Drives `watchKeyboard` with a made-up viewport on a page 800 px high and gathers the events in
 * the order they come.
 */
import { expect, test, vi } from 'vitest';
import { watchKeyboard } from './keyboard';

test('the keyboard is told once, with its height, and only while a text is typed', () => {
  const viewport = Object.assign(new EventTarget(), { height: 800, scale: 1 });
  vi.stubGlobal('visualViewport', viewport);
  vi.spyOn(document.documentElement, 'clientHeight', 'get').mockReturnValue(800);
  const told: unknown[] = [];
  addEventListener('platformkeyboardshow', ({ detail }) => told.push(detail.height));
  addEventListener('platformkeyboardhide', () => told.push('hidden'));
  // Reads `visualViewport` once, so the stub must already stand.
  watchKeyboard();
  const resize = (height: number, scale = 1) => {
    Object.assign(viewport, { height, scale }).dispatchEvent(new Event('resize'));
  };

  resize(500); // nothing has the focus: no keyboard
  document.body.innerHTML = '<input>';
  document.querySelector('input')?.focus();
  // 800 − 400 × 2 leaves 0; the next step leaves 60, still under 100.
  resize(400, 2); // zoomed in
  resize(740); // the address bar
  expect(told).toEqual([]);
  resize(500);
  // Now 320 high, but already shown, so nothing is told again.
  resize(480);
  resize(800);
  expect(told).toEqual([300, 'hidden']);
});
