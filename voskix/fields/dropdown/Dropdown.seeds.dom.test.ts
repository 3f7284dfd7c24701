// Keys, clicks and answers of a source in any order: only a choice changes the value, and it is told.
import $ from 'jquery';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { controlOf } from '../../core/Control';
import type { Datagrid } from '../../datagrid/Datagrid';
import '../../locale/english';
import { editors } from '../../datagrid/editors';
import { editable } from '../../datagrid/testing/edits';
import { type Chance, chanceOf, seedsUpTo } from '../../testing/seeded';
import { Dropdown } from './Dropdown';
import type { OptionRecord, SourceAnswer } from './settings';

/**
 * Each letter that the steps type begins an entry: `p` fits Pipe and Pump, `v` fits Valve and Val
 * seat.
 */
const PARTS = ['Gasket', 'Pipe', 'Pump', 'Seal', 'Valve', 'Val seat'];

// Time moves only by the `wait` step, so a delayed search can stay pending across several other
// steps.
beforeEach(() => void vi.useFakeTimers());
// Also clears the page after a failed seed, whose `destroy` is not reached.
afterEach(() => {
  $('body').empty();
  vi.useRealTimers();
});

/** What a user can do with a dropdown, and its source's answers: late, shorter, with a mark or none. */
function stepsOn(dropdownOf: () => Dropdown | undefined, { below, oneOf }: Chance) {
  // Questions wait here until an `answer` step takes the oldest, so other steps can come between.
  const answers: SourceAnswer[] = [];
  let clicked: string | undefined;
  const press = (key: string): void => {
    const dropdown = dropdownOf();
    const target = dropdown?.searchInput ?? dropdown?.pseudoElem;
    const event = $.Event('keydown', { key });
    target?.trigger(event);
    // Read again, because the key may have opened the list and brought a search input.
    const search = dropdown?.searchInput;
    // A triggered keydown types nothing, so a single character is appended by hand unless a
    // handler has prevented it.
    if (key.length === 1 && search && !event.isDefaultPrevented())
      search.val(`${search.val()}${key}`).trigger('input');
  };
  const steps: Record<string, () => void> = {
    open: () => dropdownOf()?.open(),
    letter: () => press(oneOf([...'gpvs'])),
    erase: () => dropdownOf()?.searchInput?.val('').trigger('input'),
    key: () => press(oneOf(['ArrowDown', 'ArrowUp', 'Home', 'End'])),
    enter: () => press('Enter'),
    tab: () => press('Tab'),
    escape: () => press('Escape'),
    wait: () => vi.advanceTimersByTime(300),
    click() {
      const item = oneOf($('#listbox .dropdown-option:not(.hidden)').get());
      // Set only while the click runs: the change handler is called within it and reads this
      // through `pointedAt`.
      clicked = item?.dataset.val;
      item?.click();
      clicked = undefined;
    },
  };
  /** Answers the oldest question, and tells whether an entry is marked as selected. */
  const answer = (canMark = true): boolean => {
    // An entry is left out when `below(3)` gives 0, so answers differ in length.
    const entries = PARTS.filter(() => below(3) > 0);
    const marked = canMark && below(4) === 0 ? oneOf(entries) : undefined;
    answers.shift()?.(entries.map((each): OptionRecord => ({ value: each, selected: each === marked })));
    return marked !== undefined;
  };
  /** The row that the running step has clicked, or else the one that is highlighted. */
  const pointedAt = () => clicked ?? dropdownOf()?.highlighted?.option.value;
  return { steps, answer, pointedAt, source: (given: SourceAnswer) => void answers.push(given) };
}

test.each(seedsUpTo(30))('seed %i', (seed) => {
  const chance = chanceOf(seed);
  const { below, oneOf } = chance;
  const isMultiple = below(4) === 0;
  const markup = oneOf([
    '',
    '<option>Gasket',
    '<option>Gasket<option selected>Pump',
    '<option value=""><option>Pipe',
  ]);
  const select = $(`<select ${isMultiple ? 'multiple' : ''}>${markup}</select>`).appendTo('body');
  // The dropdown is passed as a function because it is created afterwards: its constructor already
  // needs `source`.
  const { steps, answer, pointedAt, source } = stepsOn(() => dropdown, chance);
  const dropdown: Dropdown = new Dropdown(select, {
    reload: oneOf(['none', 'open', 'typeahead'] as const),
    noSearch: below(4) === 0,
    empty: below(2) === 0,
    source,
  });
  // One value and a list compare alike, whatever their order: Pump and Gasket give
  // `["Gasket","Pump"]`, and null gives `[""]`.
  const value = (): string => JSON.stringify([select.val() ?? ''].flat().sort());
  let changes = 0;
  let hasChosen = false;
  select.on('change', () => {
    changes++;
    hasChosen = true;
    // What was chosen in the list is the row that was highlighted or clicked.
    if (!isMultiple && dropdown.isOpen()) expect(pointedAt()).toBe(select.val());
  });

  const trail: string[] = [];
  for (let step = 0; step < 60; step++) {
    // Taken before the step, so that a change raised within it does not count as an earlier
    // choice.
    const before = { value: value(), changes, hasChosen };
    const name = oneOf(['answer', ...Object.keys(steps)]);
    const isMarked = name === 'answer' && answer();
    steps[name]?.();
    trail.push(`${name} ${value()}${dropdown.isSourcePending ? ' …' : ''}`);
    // A marked entry may set the value silently as long as no change was raised before. Any other
    // new value needs an event.
    if (value() === before.value || (isMarked && !before.hasChosen)) continue;
    expect(changes, trail.join('\n')).toBeGreaterThan(before.changes);
  }
  dropdown.destroy();
});

test.each(seedsUpTo(30))('in a cell, seed %i', (seed) => {
  const chance = chanceOf(seed);
  const { below, oneOf } = chance;
  // Rivet is not among the parts, so a cell can start with a value that no option offers.
  const rows = [{ value: oneOf(['', 'Pump', 'Rivet']) }];
  // The select is looked up at each step, since it comes and goes with the cell's editor.
  const { steps, answer, source } = stepsOn(() => controlOf(grid.element.find('select'), 'dropdown'), chance);
  const options = oneOf([undefined, PARTS.map((each) => ({ value: each }))]);
  const grid: Datagrid = editable(
    {
      editor: editors.Dropdown,
      editorOptions: { source, reload: oneOf(['none', 'open', 'typeahead']), noSearch: below(4) === 0 },
      options,
    },
    rows,
  );
  // Added to the same record, so the loop below draws these steps too. An open editor is kept.
  steps.edit = () => void (grid.editor ?? grid.makeCellEditable(0, 0));
  steps.commit = () => void grid.commitCellEdit();

  // `stored` is the row's value when no editor was last open, `chosen` what a change event told
  // last.
  let stored = rows[0]?.value;
  let chosen = stored;
  grid.element.on('change', 'select', ({ target }) => {
    chosen = String($(target).val());
  });
  const trail: string[] = [];
  for (let step = 0; step < 60; step++) {
    const name = oneOf(['answer', 'edit', ...Object.keys(steps)]);
    // In an empty cell the entry that a source marks would count.
    if (name === 'answer') answer(Boolean(chosen));
    steps[name]?.();
    trail.push(`${name} ${rows[0]?.value}, chosen ${chosen}`);
    // Escape also takes back what was chosen in this edit.
    if (name === 'escape' && rows[0]?.value === stored) chosen = stored;
    // Follows the Escape check, which needs the value from before the edit: with Pump stored and
    // Valve chosen, a row still at Pump sets `chosen` back to Pump.
    if (!grid.editor) stored = rows[0]?.value;
    // While an editor is open the row may lag behind the choice, so they are compared only without
    // one.
    if (!grid.editor) expect(rows[0]?.value, trail.join('\n')).toBe(chosen);
  }
  grid.destroy();
});
