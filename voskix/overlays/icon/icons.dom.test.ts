/*
 * Tests two controls that work inside given markup. An icon keeps the symbol it shows while its
 * address follows the base of the page; a badge takes its place in a button and, once destroyed,
 * leaves the markup as it was.
 */
import $ from 'jquery';
import { afterEach, expect, test } from 'vitest';
import { controlOf } from '../../core/Control';
import './Icon';
import '../notificationbadge/NotificationBadge';

const svg = (use = '<use href="#icon-close"></use>') => `<svg>${use}</svg>`;
// A base left behind would change the addresses that a later test expects.
afterEach(() => void $('base').remove());

test('an icon keeps the symbol that its markup shows, with the full address on a page with a base', () => {
  const icon = $(svg()).icon();
  expect(icon.attr('class')).toBe('icon');
  expect(controlOf(icon, 'icon')?.settings.use).toBe('close');
  expect(icon.children().attr('href')).toBe('#icon-close');

  $('<base href="/app/">').appendTo('head');
  // The second update meets the full address that the first has written. The name must still come
  // out as `close`, without the address in front.
  icon.trigger('updated').trigger('updated');
  expect(icon.children().attr('href')).toBe(`${location.href}#icon-close`);
  expect(controlOf(icon, 'icon')?.settings.use).toBe('close');

  expect(icon.icon({ use: 'add' }).children().attr('href')).toBe(`${location.href}#icon-add`);
  expect($(svg('<use></use>')).icon({ use: 'menu' }).children().attr('href')).toBe(
    `${location.href}#icon-menu`,
  );
});

// The number is the container's index among the button's children: 1 is between icon and text, 2
// is behind both.
test.each([
  ['btn-icon', `${svg()}<span>Text</span>`, 1],
  ['btn-secondary', `${svg()}<span>Text</span>`, 2],
  ['btn-icon application-menu-trigger', `${svg()}<span>Text</span>`, 2],
])('the badge of a %s button', (classes, markup, position) => {
  const host = $('<button>', { class: classes, html: markup }).notificationbadge({
    attributes: { name: 'data-automation-id', value: 'inbox' },
  });
  const container = host.find('.notification-badge-container');
  expect(container.index()).toBe(position);
  expect(container.attr('data-automation-id')).toBe('inbox-container');

  host.notificationbadge({ color: 'warning' });
  const dot = host.find('.notification-dot');
  expect(dot).toHaveLength(1);
  expect(dot.attr('class')).toBe('notification-dot notification-dot-upper-right notification-dot-warning');
  controlOf(host, 'notificationbadge')?.hide();
  expect(dot.hasClass('is-disabled')).toBe(true);
  controlOf(host, 'notificationbadge')?.destroy();
  expect(host.html()).toBe(markup);
});
