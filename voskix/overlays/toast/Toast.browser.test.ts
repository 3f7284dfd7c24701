import $ from 'jquery';
import { expect, test } from 'vitest';
import { userEvent } from 'vitest/browser';
import '../../css/index.css';
import '../../locale/english';
import { Toast } from './Toast';

test('the place that the toasts were dragged to is kept for the next ones', async () => {
  const settings = { uniqueId: 'dragged', draggable: true, savePosition: true, timeout: 600_000 };
  const goal = $('<p style="position: fixed; top: 300px; left: 50%">here</p>').appendTo('body');
  const first = new Toast($('body'), settings);
  await userEvent.dragAndDrop($('.toast-title')[0] as HTMLElement, goal[0] as HTMLElement);
  const { top } = $('.toast-container').position();
  expect([top > 200, $('[aria-grabbed], [aria-dropeffect]').length]).toEqual([true, 0]);
  first.destroy();
  const second = new Toast($('body'), settings);
  expect($('.toast-container').position().top).toBeCloseTo(top);
  second.destroy();
  localStorage.removeItem('toast-dragged-usersettings-position');
});
