/*
 * Checks that header and trigger work on one shared state, that markup can start an area open, and
 * that a slide under way still ends closed after `updated` or `destroy`. State and `aria-expanded`
 * change at once, but the class goes and the after-events come only when a slide ends, hence the
 * waiting.
 */
import $ from 'jquery';
import { expect, test, vi } from 'vitest';
import { controlOf } from '../../core/Control';
import '../../page/findComponents';
import './ExpandableArea';

const area = () =>
  $(`<div class="expandable-area">
    <div class="expandable-header"><span class="title">More</span></div>
    <div class="expandable-pane">Text</div>
  </div>`).appendTo('body');

test('opens and closes by its header and its trigger, and says so', async () => {
  const button = $('<button class="more">').appendTo('body');
  const element = area();
  const heard: string[] = [];
  element.on(
    'beforeexpand expand afterexpand collapse aftercollapse',
    (event) => void heard.push(event.type),
  );
  // A string is looked up as an id or a class, so `more` finds the button outside the area.
  element.expandablearea({ trigger: 'more', animationSpeed: 1 });
  const header = element.find('.expandable-header');
  const states = () => [button, header].map((each) => each.attr('aria-expanded'));
  expect(header.attr('aria-controls')).toBe(element.find('.expandable-pane').attr('id'));

  button.trigger('click');
  expect(states()).toEqual(['true', 'true']);
  await vi.waitFor(() => expect(heard).toEqual(['beforeexpand', 'expand', 'afterexpand']));
  element.parent().closeChildren();
  expect(controlOf(element, 'expandablearea')?.isExpanded()).toBe(true);

  header.trigger($.Event('keydown', { key: 'Enter' }));
  expect(states()).toEqual(['false', 'false']);
  // The first three entries are from the opening; `slice(3)` leaves those of the closing.
  await vi.waitFor(() => expect(heard.slice(3)).toEqual(['collapse', 'aftercollapse']));
  expect(element.hasClass('is-expanded')).toBe(false);

  // A handler that returns false refuses the opening, so the state stays `false`.
  element.one('beforeexpand', () => false);
  button.trigger('click');
  expect(states()).toEqual(['false', 'false']);
});

test('an area that is open in its markup stays open', () => {
  const element = area().addClass('is-expanded').expandablearea();
  expect(controlOf(element, 'expandablearea')?.isExpanded()).toBe(true);
  // With the control its click listener goes, while the class from the markup stays.
  controlOf(element, 'expandablearea')?.destroy();
  element.find('.expandable-header').trigger('click');
  expect(element.hasClass('is-expanded')).toBe(true);
});

test.each(['updated', 'destroy'] as const)(
  'an area that is closing still closes after %s',
  async (operation) => {
    vi.stubGlobal('matchMedia', () => ({ matches: false }));
    const element = area().addClass('is-expanded').expandablearea({ animationSpeed: 20 });
    // Without layout the pane counts as hidden, and would not slide.
    const isShown = vi.spyOn(HTMLElement.prototype, 'offsetWidth', 'get').mockReturnValue(100);
    const control = controlOf(element, 'expandablearea');
    control?.close();
    // `close` has already set the state to closed; the class waits for the end of the slide.
    expect(element.hasClass('is-expanded')).toBe(true);
    // `updated` must not read the state from the class, which still says open here; `destroy` ends
    // the slide at once.
    control?.[operation]();
    expect(control?.isExpanded()).toBe(false);
    await vi.waitFor(() => expect(element.hasClass('is-expanded')).toBe(false));
    isShown.mockRestore();
  },
);
