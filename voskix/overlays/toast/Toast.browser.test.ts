/*
 * Checks in a real browser what needs layout, pointer and focus: where toasts stand, where they
 * can be dragged to, and that closing one leaves the focus alone. The first two tests end their
 * controls themselves, so that no container of theirs is left to the next.
 */
import $ from 'jquery';
import { expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import '../../css/index.css';
import { editors } from '../../datagrid/editors';
import { makeGrid } from '../../datagrid/testing/grids';
import { Notification } from '../notification/Notification';
import { Toast } from './Toast';

test('the place that the toasts were dragged to is kept for the next ones', async () => {
  // Ten minutes of life, so that the toast cannot run out during the drag.
  const settings = { uniqueId: 'dragged', draggable: true, savePosition: true, timeout: 600_000 };
  const goal = $('<p style="position: fixed; top: 300px; left: 50%">here</p>').appendTo('body');
  const first = new Toast($('body'), settings);
  await userEvent.dragAndDrop($('.toast-title')[0] as HTMLElement, goal[0] as HTMLElement);
  const { top } = $('.toast-container').position();
  expect([top > 200, $('[aria-grabbed], [aria-dropeffect]').length]).toEqual([true, 0]);
  // The container goes with its last toast, so the second control can know the place from local
  // storage alone.
  first.destroy();
  const second = new Toast($('body'), settings);
  expect($('.toast-container').position().top).toBeCloseTo(top);
  second.destroy();
  localStorage.removeItem('toast-dragged-usersettings-position');
});

test("leaves the header's buttons free; on a phone, where it cannot, the latest lies on the others", async () => {
  const header = $('<div class="header">').prependTo('body');
  const toast = new Toast($('body'));
  // Building has shown one toast already; this adds the second to the same container.
  toast.show();
  const tops = async (width: number) => {
    await page.viewport(width, 800);
    return [...$('.toast')].map((each) => each.getBoundingClientRect().top);
  };
  const [first, second] = await tops(1024);
  expect(first).toBeGreaterThan(header.outerHeight() ?? 0);
  expect(second).toBeGreaterThan(first ?? 0);
  // One distinct top for two toasts means that they lie on each other.
  expect(new Set(await tops(390)).size).toBe(1);
  header.remove();
  expect(new Set(await tops(390)).size).toBe(2);
  toast.destroy();
});

test.each([
  ['toast', () => new Toast($('body')), '.toast .btn-close'],
  ['notification', () => new Notification(document.body), '.notification-close'],
])('closing a %s by its button leaves who types in a cell where he is', async (_kind, show, close) => {
  const columns = [{ id: 'name', field: 'name', editor: editors.Input }];
  const grid = makeGrid({ dataset: [{ name: '' }], columns, editable: true });
  grid.makeCellEditable(0, 0);
  show();
  await userEvent.keyboard('ab');
  // The press must not move the focus, or `cd` would not reach the editor after `ab`.
  await userEvent.click($(close)[0] as HTMLElement);
  await userEvent.keyboard('cd');
  expect(grid.editor?.input.val()).toBe('abcd');
});
