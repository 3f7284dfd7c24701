/*
 * Checks the bookkeeping of the trail with truncation off: its entries, their records in the
 * settings, clicks and links. The helper builds a trail, over given markup if there is some, and
 * destroys it before the body is emptied. Some tests change the trail and then call `updated` to
 * see what the settings alone bring back.
 */
import $ from 'jquery';
import { expect, onTestFinished, test, vi } from 'vitest';
import '../../locale/english';
import { Breadcrumb, type BreadcrumbEntry } from './Breadcrumb';

function create(breadcrumbs: BreadcrumbEntry[], markup = ''): Breadcrumb {
  const trail = new Breadcrumb($(`<nav>${markup}</nav>`).appendTo('body')[0], {
    breadcrumbs,
    truncate: false,
  });
  onTestFinished(() => {
    trail.destroy();
    $('body').empty();
  });
  return trail;
}
const texts = () => [...$('li')].map((item) => item.textContent);

test('entries of the markup stay, and added ones come back only when they are kept', () => {
  const trail = create(
    [{ content: 'Hall' }],
    '<ol><li><a href="#" id="plant">R&amp;D</a></li><li class="current">Site<span class="audible">Current</span></li></ol>',
  );
  expect(trail.current?.textContent).toBe('Site');
  // Not rendered yet: Pump appears with the render that adding Seal asks for.
  trail.add({ content: 'Pump' }, false, true);
  trail.add({ content: 'Seal', current: true }, true);
  expect(texts()).toEqual(['R&D', 'Site', 'Hall', 'Pump', 'Seal']);
  expect($('.current').text()).toBe('Seal');
  // Position 2 is Hall, since the two markup entries come first. The rebuild then drops Seal too,
  // which was not kept in the settings.
  trail.remove('2', true, true);
  trail.updated();
  expect(texts()).toEqual(['R&D', 'Site', 'Pump']);
  expect(() => trail.add({ id: 'plant' })).toThrow('New breadcrumbs must have a unique ID attribute.');
  expect(() => trail.remove(3)).toThrow('No matching Breadcrumb was found by at index  "3"');
  trail.removeAll();
  expect(texts()).toEqual([]);
});

test('an entry takes only its own record out of the settings', () => {
  const trail = create([]);
  trail.add({ content: 'Passing' });
  for (const content of ['Pump', 'Seal']) trail.add({ content }, true, true);
  // Pump is at position 1 of the trail but at 0 of the settings, as Passing has no record there.
  // Removing Passing next must leave the record of Seal alone.
  trail.remove(1, true, true);
  trail.remove(0, true, true);
  trail.updated();
  expect(texts()).toEqual(['Seal']);
});

test('a click runs the entry itself, not its twin, and none that is disabled', () => {
  const [first, second] = [vi.fn(), vi.fn(() => true)];
  // Both items have equal markup, so a search by likeness alone would find the first for either
  // click.
  const trail = create([first, second].map((callback) => ({ content: 'Pump', href: '#', callback })));
  const isFollowed = (index: number): boolean => {
    const click = $.Event('click');
    $('a').eq(index).trigger(click);
    return !click.isDefaultPrevented();
  };
  expect([isFollowed(0), isFollowed(1)]).toEqual([false, true]);
  trail.disable();
  trail.updated();
  expect(isFollowed(1)).toBe(false);
  expect([first.mock.calls.length, second.mock.calls.length]).toEqual([1, 1]);
});

test('an address that runs code makes no link', () => {
  // The refused address leaves the entry without an href, so it renders as a span, and the tags of
  // its text are dropped.
  create([{ content: '<b>Pump</b>', href: ' java\nscript:alert(1)' }]);
  expect($('li').html()).toBe('<span class="breadcrumb-text">Pump</span>');
});
