// Records are searched, paged, sorted, sent again and removed in a random order. After each step the ticks are compared
// by the records' ids: those of the rows that are shown, and those that events tell.
import $ from 'jquery';
import { afterEach, expect, test } from 'vitest';
import type { Given } from '../../core/settings';
import '../../locale/english';
import type { PagingInfo } from '../../navigation/pager/Pager';
import { chanceOf, seedsUpTo } from '../../testing/seeded';
import { insert } from '../../testing/typing';
import { ListView } from './ListView';
import type { ListResponse, ListViewSettings } from './settings';

interface Part {
  id: number;
  name: string;
}
const PAGE = 4;
afterEach(() => void $('body').destroy().empty());

const runs = ['held', 'sent as a whole', 'sent by page'].flatMap((kind) =>
  seedsUpTo(4).map((seed) => [kind, seed] as const),
);
test.each(runs)('ticks stay at their records: %s, seed %i', (kind, seed) => {
  const { below, oneOf } = chanceOf(seed);
  const byPage = kind === 'sent by page';
  // Fourteen records share three names, so sorting and searching meet many equal ones, and only
  // the id tells them apart. In pages of four they fill four pages.
  const parts = Array.from(
    { length: 14 },
    (_each, id): Part => ({ id, name: oneOf(['pump', 'seal', 'fan']) }),
  );
  let answers: (() => void)[] = [];
  const source = ({ activePage = 1, pagesize = PAGE }: PagingInfo, respond: ListResponse): void => {
    const first = byPage ? (activePage - 1) * pagesize : 0;
    // The clone gives the list new objects with each answer, so it cannot know a record again by
    // identity. Page 2 by page is the slice from 4 to 8.
    const sent = structuredClone(byPage ? parts.slice(first, first + pagesize) : parts);
    const total = parts.length;
    answers.push(() => respond(sent, { activePage, pagesize, total }));
  };
  /** The server answers late, and mostly out of turn. */
  const answer = (): void => {
    // The newest question is answered first. One that is asked during the loop joins the same
    // array, and so is answered before the array is replaced.
    for (const each of answers.reverse()) each();
    answers = [];
  };
  const page = $(
    '<div><input class="searchfield"><div class="listview-toolbar"></div><div class="listview">',
  ).appendTo('body');
  const list = new ListView(page.find('.listview'), {
    template: '<ul>{{#dataset}}<li data-id="{{id}}">{{name}}</li>{{/dataset}}</ul>',
    selectable: oneOf(['multiple', 'mixed']),
    paging: true,
    pagesize: PAGE,
    searchable: true,
    ...(kind === 'held' ? { dataset: structuredClone(parts) } : { source }),
  });
  answer();

  // The expected state, kept apart from the list: the ids that should be ticked, on whatever page
  // they are. `told` holds what the last event reported, and undefined means that none came.
  const ticked = new Set<number>();
  let told: number[] | undefined;
  list.element.on('selected deselected', (_event, { selectedData }: { selectedData: Part[] }) => {
    told = selectedData.map(({ id }) => id).toSorted();
  });
  const reload = (): void => {
    if (kind === 'held') list.loadData(structuredClone(parts));
    else list.loadData();
    answer();
  };
  const steps = {
    tick() {
      const row = oneOf(list.rows.get());
      if (!row) return;
      const id = Number(row.dataset.id);
      // `delete` returns false when the id was not in the set, so this line toggles it just as the
      // click toggles the row.
      if (!ticked.delete(id)) ticked.add(id);
      $(row).find('.listview-selection-checkbox')[0]?.click();
    },
    search() {
      list.searchfield.val(oneOf(['', 'pump', 'seal', 'nothing'])).trigger('input');
      // Questions may stay open here, and are then answered out of turn in a later step.
      if (below(2)) answer();
    },
    page() {
      $('.pager-toolbar button').get(below(5))?.click();
      answer();
    },
    size() {
      list.pagerAPI?.changePageSize($('<a>').text(oneOf([PAGE, 2 * PAGE])));
      answer();
    },
    sort: () => list.setSortColumn({ orderBy: 'name' }),
    /** Somebody types while the page works. */
    type() {
      const [field] = list.searchfield;
      if (!(field instanceof HTMLInputElement)) return;
      field.value = '';
      field.focus();
      for (const letter of 'seal') {
        insert(field, letter);
        // Each letter is followed by a random change of the list. The search field must keep its
        // focus and its text through all of them.
        steps[oneOf(['reload', 'add', 'remove', 'sort', 'update'] as const)]();
      }
      expect([document.activeElement === field, field.value], done.join()).toEqual([true, 'seal']);
      field.value = '';
      $(field).trigger('input');
      answer();
      // An event heard between two letters may name a record that a later letter's step removed,
      // so it is not compared.
      told = undefined;
    },
    /** Goes through all pages while some questions get no answer. */
    walk() {
      if (!byPage || list.searchTerm) return;
      const press = (way: string): void => $(`.pager-toolbar .pager-${way} button`)[0]?.click();
      const seen: number[] = [];
      while (Number(list.pagerAPI?.activePage) > 1) {
        press('prev');
        answer();
      }
      reload();
      for (let pages = 0; pages < 9; pages++) {
        seen.push(...list.rows.get().map(({ dataset }) => Number(dataset.id)));
        if (list.pagerAPI?.activePage === list.pagerAPI?.state.pages) break;
        while (below(2)) {
          press(oneOf(['next', 'prev']));
          // The question is thrown away, so the page never comes. The list must stay where it is,
          // or the answered press below would skip a page.
          answers = [];
        }
        press('next');
        answer();
      }
      // Each id must have been seen exactly once: a page left out would lack some, and one shown
      // twice would repeat them. The steps done so far are the message, to show how a failure came
      // about.
      expect(seen.toSorted(), done.join()).toEqual(parts.map(({ id }) => id).toSorted());
    },
    reload,
    add() {
      answer();
      // The record goes to the front, so that all others move one place and the last of each full
      // page moves to the next page.
      parts.unshift({ id: parts.length + done.length * 100, name: oneOf(['pump', 'seal', 'fan']) });
      reload();
    },
    update() {
      const { selectable } = list.settings;
      list.updated(kind === 'held' ? { selectable, dataset: structuredClone(parts) } : { selectable });
      answer();
    },
    remove() {
      answer();
      // Without a row the id is NaN, which equals no id, so `at` is -1 and nothing is removed. A
      // record that is removed loses its tick in the expected state as well.
      const id = Number(oneOf(list.rows.get())?.dataset.id);
      const at = parts.findIndex((part) => part.id === id);
      if (at < 0 || list.searchTerm) return;
      parts.splice(at, 1);
      ticked.delete(id);
      reload();
    },
  };

  const done: string[] = [];
  while (done.length < 60) {
    const name = oneOf(Object.keys(steps) as (keyof typeof steps)[]);
    done.push(name);
    told = undefined;
    steps[name]();
    const idsOf = (rows: JQuery): number[] => rows.get().map(({ dataset }) => Number(dataset.id));
    const shown = idsOf(list.rows);
    // Rows show only the ticks of the current page, while an event has to tell all of them. With 1
    // and 2 ticked and other records shown, `marked` is empty and `told` is [1, 2]. With no ticks
    // the toolbar's number is left unchecked.
    expect(
      {
        marked: idsOf(list.getSelected()),
        told,
        count: Number.parseInt($('.selection-count').text().slice(1), 10) || 0,
      },
      done.join(),
    ).toEqual({
      marked: shown.filter((id) => ticked.has(id)),
      told: told && [...ticked].toSorted(),
      count: ticked.size || expect.any(Number),
    });
  }
});

test('letters go on into the row where they are typed while the page works', () => {
  const parts = [0, 1, 2].map((id): Part => ({ id, name: `part ${id}` }));
  const list = new ListView($('<div class="listview">').appendTo('body'), {
    template: '<ul>{{#dataset}}<li data-id="{{id}}"><input aria-label="{{name}}"></li>{{/dataset}}</ul>',
    dataset: structuredClone(parts),
  });
  const [field] = list.rows.eq(1).find('input');
  field?.focus();
  // The same records come again, a new one comes in front, the order is reversed, and record 0 is
  // deleted. The digit typed after each act must reach the row of id 1, so that its field ends
  // with "0123".
  const acts = [
    () => list.loadData(structuredClone(parts)),
    () => list.loadData([{ id: 9, name: 'new' }, ...structuredClone(parts)]),
    () => list.setSortColumn({ orderBy: 'name', order: 'desc' }),
    () => list.loadData(structuredClone(parts.slice(1))),
  ];
  for (const [at, act] of acts.entries()) {
    act();
    insert(document.activeElement as HTMLInputElement, String(at));
  }
  expect(list.rows.get().map(({ dataset }) => dataset.id)).toEqual(['2', '1']);
  expect(list.rows.last().find('input').val()).toBe('0123');
});

// Pages hold two records, so the last row is id 1 on page 1 and id 2 on page 2. After the
// `unshift`, page 1 holds 9 and 0, and id 1 must stay ticked though it is not shown. After the
// `pop`, page 2 is gone, and the tick with its record.
test.each<[string, number, (parts: Part[]) => unknown, number[]]>([
  ['changed', 1, (parts) => Object.assign(parts[1] ?? {}, { name: 'new' }), [1]],
  ['moved to the next page', 1, (parts) => parts.unshift({ id: 9, name: 'fan' }), [1]],
  ['deleted, and with it the last page', 2, (parts) => parts.pop(), []],
])('a ticked record that the office has %s', (_name, activePage, change, ticked) => {
  const parts = [0, 1, 2].map((id): Part => ({ id, name: 'pump' }));
  const source = ({ activePage = 1 }: PagingInfo, respond: ListResponse): void =>
    void respond(structuredClone(parts.slice(2 * (activePage - 1), 2 * activePage)), {
      activePage,
      total: parts.length,
    });
  const list = new ListView($('<div class="listview">').appendTo('body'), {
    template: '<ul>{{#dataset}}<li>{{name}}</li>{{/dataset}}</ul>',
    selectable: 'multiple',
    paging: true,
    pagesize: 2,
    source,
  });
  turnTo(list, activePage);
  list.select(list.rows.length - 1);
  change(parts);
  list.loadData();
  expect(list.selectedRecords.map((record) => (record as Part).id)).toEqual(ticked);
});

test('two records that hold the same keep their own ticks when they are sent again', () => {
  const dataset = ['seal', 'pump', 'seal', 'seal'].map((name) => ({ name }));
  const list = new ListView($('<div class="listview">'), {
    template: '<ul>{{#dataset}}<li>{{name}}</li>{{/dataset}}</ul>',
    selectable: 'multiple',
    dataset,
  });
  // Three records read "seal". Matched by content alone, the two ticks could land on the first
  // ones, rows 0 and 2, instead of 2 and 3.
  for (const index of [2, 3]) list.select(index);
  list.loadData(structuredClone(dataset));
  expect(list.rows.get().map((row) => row.matches('.is-selected'))).toEqual([false, false, true, true]);
});

test('a row stands for its own record, also when the page has changed the dataset and not loaded it yet', () => {
  const dataset = ['pump', 'valve', 'seal'].map((name) => ({ name }));
  const list = new ListView($('<div class="listview">'), {
    template: '<ul>{{#dataset}}<li>{{name}}</li>{{/dataset}}</ul>',
    dataset,
  });
  // Index 1 of the dataset is now "seal", while the row at index 1 still shows "valve". The choice
  // has to follow the row.
  dataset.shift();
  list.select(1);
  expect(list.selectedRecords).toEqual([{ name: 'valve' }]);
});

/** An order list, in which 3 pumps and 5 valves were entered. The focus is in the second field. */
function order(settings: Given<ListViewSettings>) {
  const page = $('<div><input class="searchfield"><div class="listview">').appendTo('body');
  const dataset = ['pump', 'valve', 'seal'].map((name) => ({ name, stock: 1 }));
  const list = new ListView(page.children('.listview'), {
    template: '<ul>{{#dataset}}<li>{{name}}<input><b>{{stock}}</b></li>{{/dataset}}</ul>',
    dataset: structuredClone(dataset),
    ...settings,
  });
  for (const [at, amount] of ['3', '5'].entries()) {
    list.rows.eq(at).find('input')[0]?.focus();
    insert(document.activeElement as HTMLInputElement, amount);
  }
  // Gives name, stock and entry of each row, such as "valve1 5". Sorting the texts makes the
  // comparison independent of the order of the rows.
  const amounts = (): string[] =>
    list.rows
      .get()
      .map((row) => `${row.textContent} ${$(row).find('input').val()}`)
      .toSorted();
  return { list, dataset, amounts };
}
const turnTo = (list: ListView, activePage: number): void =>
  list.handlePageChange({ activePage, type: 'page' });

test.each<[string, Given<ListViewSettings>, (given: ReturnType<typeof order>) => unknown, string]>([
  ['the page adds a record', {}, ({ list, dataset }) => list.loadData([{ name: 'fan' }, ...dataset]), 'fan '],
  ['the list is sorted', {}, ({ list }) => list.setSortColumn({ orderBy: 'name' }), ''],
  [
    'another part is searched',
    { searchable: true },
    ({ list }) => {
      // The first term takes the rows with entries out of the list, and the empty one brings them
      // back.
      for (const term of ['seal', '']) list.searchfield.trigger('focus').val(term).trigger('input');
    },
    '',
  ],
  [
    'the page is turned and turned back',
    { paging: true, pagesize: 2 },
    ({ list }) => {
      turnTo(list, 2);
      // Loading while page 2 is shown makes the entries of page 1 outlast new data as well as the
      // turning.
      list.loadData([...list.records]);
      turnTo(list, 1);
    },
    '',
  ],
])('what was entered in the rows stays when %s', (_name, settings, act, added) => {
  const given = order(settings);
  act(given);
  // With two rows per page, "seal" is on page 2 and not among the rows. "fan " ends in a space
  // because it has neither stock nor entry.
  const expected = ['pump1 3', 'valve1 5', ...(settings.paging ? [] : ['seal1 '])];
  expect(given.amounts()).toEqual([...expected, ...(added && [added])].toSorted());
});

test('a row in which something was entered shows its record as the office has changed it', () => {
  const { list, dataset, amounts } = order({});
  list.loadData(dataset.map((part) => ({ ...part, stock: part.name === 'valve' ? 0 : 1 })));
  expect(amounts()).toEqual(['pump1 3', 'seal1 ', 'valve0 5']);
  // The letter goes to whichever field has the focus. "50" shows that this is still the valve's,
  // with the caret behind the 5.
  insert(document.activeElement as HTMLInputElement, '0');
  expect(amounts()).toContain('valve0 50');
});
