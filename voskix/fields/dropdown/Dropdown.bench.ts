import $ from 'jquery';
import { afterEach, test } from 'vitest';
import { page } from 'vitest/browser';
import { compare } from '../../../tools/compare';
import '../../css/index.css';
import '../../locale/english';
import { Dropdown } from './Dropdown';
import { finishTyping } from './typeAhead';

const KINDS = ['Ball valve', 'Gasket', 'Copper pipe', 'Pressure gauge', 'Pump seal', 'Filter', 'Thermostat'];
const PARTS = Array.from({ length: 2000 }, (_, index) => `${KINDS[index % KINDS.length]}, M-${1000 + index}`);
const OPTIONS = PARTS.map((part, index) => `<option value="${index}">${part}</option>`).join('');

/** A dropdown that has been built and opened. */
interface Opened {
  /** Draws what still comes behind the first rows. It is there when a search begins. */
  complete(): void;
  search(term: string): void;
  end(): void;
}
type Way = (select: HTMLSelectElement) => Opened;

const ours: Way = (select) => {
  const dropdown = new Dropdown(select);
  dropdown.open();
  return {
    complete: () => dropdown.undrawn?.draw(),
    // What a letter costs once the typing pauses.
    search(term) {
      dropdown.searchInput?.val(term).trigger('input');
      finishTyping(dropdown);
    },
    end: () => dropdown.destroy(),
  };
};

/** The least hand-written page that shows the same, in the same styles. A search writes only the matches anew. */
const plain: Way = (select) => {
  const texts = Array.from(select.options, (option) => option.text);
  const rowOf = (markup: string) => `<li><a href="#">${markup}</a></li>`;
  select.hidden = true;
  select.insertAdjacentHTML(
    'afterend',
    `<div class="dropdown-wrapper"><div class="dropdown"><span>${texts[0]}</span></div></div>
     <div class="dropdown-popup" style="top: 24px; min-width: 100%"><input class="dropdown-search">
     <ul>${texts.map(rowOf).join('')}</ul></div>`,
  );
  const [input, list] = [$('.dropdown-search')[0], $('.dropdown-popup ul')[0]] as [HTMLElement, HTMLElement];
  input.focus();
  return {
    complete: () => undefined,
    search(term) {
      const pattern = new RegExp(term, 'gi');
      list.innerHTML = texts
        .filter((text) => text.toLowerCase().includes(term))
        .map((text) => rowOf(text.replace(pattern, '<span class="dropdown-highlight">$&</span>')))
        .join('');
    },
    end: () => undefined,
  };
};

function timed(work: () => void): number {
  const start = performance.now();
  work();
  $('.dropdown-popup')[0]?.getBoundingClientRect();
  return performance.now() - start;
}

/** Opens a dropdown and types the terms one after another. Only the last step counts. */
const run =
  (way: Way, terms: readonly string[] = []) =>
  () => {
    const field = $(`<div class="field"><label for="part">Part</label><select id="part" hidden>${OPTIONS}`);
    const select = field.appendTo('body').find('select')[0] as HTMLSelectElement;
    select.getBoundingClientRect();
    let opened: Opened | undefined;
    let ms = timed(() => {
      opened = way(select);
    });
    if (terms.length) timed(() => opened?.complete());
    for (const term of terms) ms = timed(() => opened?.search(term));
    opened?.end();
    field.remove();
    return { ms };
  };

afterEach(() => void $('body').empty());

test('built and opened', async () => {
  await page.viewport(820, 900);
  await compare('a dropdown of 2,000 options built and opened, beside a hand-written one', {
    bare: run(plain),
    ours: run(ours),
    rounds: 31,
    limit: 1.5,
  });
});

test.each([
  ['a first letter that all 2,000 options hold', ['m']],
  ['a first letter that 860 of 2,000 options hold', ['p']],
  ['a second letter that leaves 290 of 860 options', ['p', 'pu']],
])('%s', async (what, terms) => {
  await compare(`${what}, beside a hand-written dropdown`, {
    bare: run(plain, terms),
    ours: run(ours, terms),
    rounds: 31,
    limit: 1.25, // nobody notices the few milliseconds that runs differ by
  });
});

/** Gives what opens a dropdown of so many options and times that with the layout. */
function opener(count: number) {
  const options = Array.from(
    { length: count },
    (_, index) => `<option>${KINDS[index % KINDS.length]}, M-${index}`,
  );
  const select = $(`<select>${options.join('')}</select>`).appendTo(
    $('<div class="field">').appendTo('body'),
  );
  const dropdown = new Dropdown(select);
  return () => {
    const ms = timed(() => dropdown.open());
    dropdown.close();
    return { ms };
  };
}

test('a list of 10,000 options until it shows', async () => {
  await page.viewport(820, 900);
  await compare('a dropdown of 10,000 options opened', {
    bare: opener(200),
    ours: opener(10_000),
    beside: 'one of 200',
    limit: 8,
  });
});
