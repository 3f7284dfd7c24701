// Keys, clicks and answers of a source in any order: only a choice changes the value, and it is told.
import $ from 'jquery';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import '../../locale/english';
import { chanceOf, seedsUpTo } from '../../testing/seeded';
import { Dropdown } from './Dropdown';
import type { OptionRecord, SourceAnswer } from './settings';

const PARTS = ['Gasket', 'Pipe', 'Pump', 'Seal', 'Valve', 'Val seat'];

beforeEach(() => void vi.useFakeTimers());
afterEach(() => {
  $('body').empty();
  vi.useRealTimers();
});

test.each(seedsUpTo(30))('seed %i', (seed) => {
  const { below, oneOf } = chanceOf(seed);
  const answers: SourceAnswer[] = [];
  const isMultiple = below(4) === 0;
  const markup = oneOf([
    '',
    '<option>Gasket',
    '<option>Gasket<option selected>Pump',
    '<option value=""><option>Pipe',
  ]);
  const select = $(`<select ${isMultiple ? 'multiple' : ''}>${markup}</select>`).appendTo('body');
  const dropdown = new Dropdown(select, {
    reload: oneOf(['none', 'open', 'typeahead'] as const),
    noSearch: below(4) === 0,
    empty: below(2) === 0,
    source: (answer) => void answers.push(answer),
  });
  const value = (): string => JSON.stringify([select.val() ?? ''].flat().sort());
  let changes = 0;
  let hasChosen = false;
  let clicked: string | undefined;
  select.on('change', () => {
    changes++;
    hasChosen = true;
    // What the keys have chosen is what they stood on.
    if (clicked === undefined && !isMultiple && dropdown.isOpen())
      expect(dropdown.highlighted?.option.value).toBe(select.val());
    else if (clicked !== undefined) expect([select.val()].flat().includes(clicked) || isMultiple).toBe(true);
  });

  const press = (key: string): void => {
    const target = dropdown.searchInput ?? dropdown.pseudoElem;
    const event = $.Event('keydown', { key });
    target.trigger(event);
    if (key.length === 1 && dropdown.searchInput && !event.isDefaultPrevented())
      dropdown.searchInput.val(`${dropdown.searchInput.val()}${key}`).trigger('input');
  };
  const steps: Record<string, () => void> = {
    open: () => dropdown.open(),
    letter: () => press(oneOf([...'gpvs'])),
    erase: () => dropdown.searchInput?.val('').trigger('input'),
    key: () => press(oneOf(['ArrowDown', 'ArrowUp', 'Home', 'End'])),
    enter: () => press('Enter'),
    leave: () => press(oneOf(['Tab', 'Escape'])),
    wait: () => vi.advanceTimersByTime(300),
    click: () => {
      const item = oneOf($('#listbox .dropdown-option:not(.hidden)').get());
      clicked = item?.dataset.val;
      item?.click();
      clicked = undefined;
    },
  };
  const answer = (): boolean => {
    const entries = PARTS.filter(() => below(3) > 0);
    const marked = below(4) ? undefined : oneOf(entries);
    answers.shift()?.(entries.map((each): OptionRecord => ({ value: each, selected: each === marked })));
    return marked !== undefined;
  };

  const trail: string[] = [];
  for (let step = 0; step < 60; step++) {
    const before = { value: value(), changes, hasChosen };
    const name = oneOf(['answer', ...Object.keys(steps)]);
    const isMarked = name === 'answer' && answer();
    steps[name]?.();
    trail.push(`${name} ${value()}${dropdown.isSourcePending ? ' …' : ''}`);
    if (value() === before.value || (isMarked && !before.hasChosen)) continue;
    expect(changes, trail.join('\n')).toBeGreaterThan(before.changes);
  }
  dropdown.destroy();
});
