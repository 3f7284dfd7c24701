// Days at a table whose records are edited in a dialog: what is saved there is in its record, and nothing else.
import $ from 'jquery';
import { expect, onTestFinished } from 'vitest';
import { controlOf } from '../core/Control';
import { formatters } from '../datagrid/formatters';
import type { ModalButton } from '../overlays/modal/Modal';
import type { Chance } from '../testing/seeded';
import { rowOf } from './testing/cells';
import { type Fact, testDays } from './testing/days';
import { isTyped, read } from './testing/fields';
import { addFields, fieldOf, KINDS, show, shownInForm, stepsInForm, visibleKinds } from './testing/form';
import { Person, type Values } from './testing/Person';

/**
 * "New" is a direct child of main, so `main > button` finds it and leaves out the buttons inside
 * the grid. The form waits in a hidden div until a dialog takes it as its content.
 */
const PAGE = `<main><button class="btn-primary">New</button><div><div id="table"></div></div>
  <ul class="popupmenu" id="menu"><li><a href="#">Edit</a></li></ul><div hidden><form></form></div></main>`;
/**
 * The id follows from the length of the list: after three records comes "Nr. 4". The page and the
 * person each count their own list, so the two ids agree only while both lists are equally long.
 */
const newRecord = ({ length }: readonly Values[]): Values => ({
  ...Object.fromEntries(KINDS.map((kind) => [kind, kind === 'load' ? '0' : ''])),
  id: `Nr. ${length + 1}`,
});

/** The page as its maker writes it. */
function openPage(records: Values[], { oneOf }: Chance) {
  // `inPanel` picks the kind of dialog, `drawsAnew` reloads the whole grid after a save, `asks`
  // puts a question before closing, and `goesOn` opens the next record after a save.
  const [inPanel, hasTabs, drawsAnew, asks, goesOn] = Array.from({ length: 5 }, () => oneOf([true, false]));
  $('body').html(PAGE);
  const form = $('form');
  addFields(form, hasTabs);
  $('body').initialize('en-US');
  fieldOf('site').on('change', () => show('part'));

  // One form serves every dialog, so its fields are filled from the record before each opening.
  // `mayClose` belongs to a single opening.
  const open = (record: Values): void => {
    for (const kind of KINDS) show(kind, record[kind]);
    let mayClose = !asks;
    const save: ModalButton['click'] = (_event, modal) => {
      for (const kind of KINDS) record[kind] = read(fieldOf(kind));
      // The index is taken before a new record is pushed, so -1 still means "new" further down.
      // Such a record has no row to update and needs `loadData`, whatever `drawsAnew` says.
      const index = records.indexOf(record);
      if (index < 0) records.push(record);
      if (index < 0 || drawsAnew) grid()?.loadData(rows());
      else grid()?.updateRow(index, { ...record });
      // This must be set before `close()`, or the handler of "beforeclose" would ask about values
      // that are already saved.
      mayClose = true;
      modal.close();
      // The place is looked up again because `index` is still -1 for a new record. That record is
      // now the last, so nothing follows it; after a save at place 0 of 3, the record at place 1
      // opens.
      const next = records[records.indexOf(record) + 1];
      if (goesOn && next) open(next);
    };
    const buttons = [{ text: 'Cancel' }, { text: 'Save', isDefault: true, click: save }];
    const settings = { title: record.id ?? '', trigger: 'immediate' as const, buttons };
    if (inPanel) $('body').contextualactionpanel({ content: form, modalSettings: settings });
    else $('body').modal({ ...settings, content: form });
    // This is the executor of the promise below, and `answer` is its resolve function. Only "Yes"
    // calls it, so until then the dialog's closing stays undecided.
    const ask = (answer: (mayClose: boolean) => void): void => {
      const yes: ModalButton['click'] = (_event, question) => {
        question.close();
        answer(true);
      };
      $('body').message({ title: 'Leave it?', buttons: [{ text: 'Yes', click: yes }] });
    };
    // `closest` finds the dialog only once the form has been moved into it, so this has to come
    // after the dialog is created.
    form.closest('.modal').on('beforeclose', () => mayClose || new Promise(ask));
  };
  // The record is found by comparing row elements, not by a row number. The button, the double
  // click and the menu all come through here.
  const openRow = ({ target }: JQuery.TriggeredEvent): void => {
    const row = $(target).closest('tr');
    open(records.find((record) => rowOf(record).is(row)) ?? {});
  };
  // The grid gets copies, so a change to a record shows in it only after `loadData` or
  // `updateRow`.
  const rows = () => records.map((record) => ({ ...record }));
  const table = $('#table').datagrid({
    columns: [
      ...['id', 'text'].map((id) => ({ id, field: id, name: id, width: 150 })),
      { id: 'edit', text: 'Edit', width: 100, formatter: formatters.Button, click: openRow },
    ],
    dataset: rows(),
    menuId: 'menu',
    menuSelected: openRow,
  });
  const grid = () => controlOf(table, 'datagrid');
  table.on('dblclick', 'tbody tr', openRow);
  // The new record joins `records` only in `save`, so a cancelled dialog leaves the list as it
  // was.
  $('.btn-primary').on('click', () => open(newRecord(records)));
  return { asks, goesOn };
}

testDays('what is saved in a dialog is in its record', 3, (chance) => {
  const { below, oneOf } = chance;
  const person = new Person(chance, KINDS);
  // The page works on a deep copy. What it stores can therefore be compared with `person.records`,
  // which the test changes by itself.
  const records = structuredClone(person.records);
  const { asks, goesOn } = openPage(records, chance);
  onTestFinished(() => void $('.modal').off('beforeclose')); // nobody answers any more

  /** What he has opened the first dialog with. He goes on there after the last. */
  let opener = '';
  /** The record that is in the dialog, and what he has made of it there. */
  let [record, draft]: [Values, Values?] = [{}];
  const inDialog = (part: string): JQuery => $('.modal.is-visible').find(part);
  const press = (text: string) => person.goOn(`"${text}"`, () => inDialog(`button:contains(${text})`));
  // The draft is a copy, so leaving without saving can drop it and the expected record stays
  // untouched. The form must be in a visible dialog before its first field can be used.
  const begin = async (chosen: Values): Promise<void> => {
    [record, draft] = [chosen, { ...chosen }];
    await expect.poll(() => inDialog('form').length).toBe(1);
    const [first = ''] = visibleKinds();
    if (below(2)) await person.typeOn('{Control>}a{/Control}', draft, first);
  };
  const open = async (): Promise<void> => {
    const chosen = oneOf([newRecord(person.records), ...person.records]);
    const { id = '' } = chosen;
    // This is the cell of the "text" column, so a click on it does not hit the "Edit" button.
    const cell = () => rowOf(chosen).children().eq(1);
    const ways = [
      () => person.goOn(`"Edit" of ${id}`, () => rowOf(chosen).find('button')),
      () => person.goOn(`${id} twice`, cell, { clickCount: 2 }),
      async () => {
        await person.goOn(`${id} with the right button`, cell, { button: 'right' });
        await person.goOn('"Edit"', () => $('.popupmenu.is-open a'));
      },
    ];
    // A new record can be told by identity, as it is not in the person's list yet. It has no row,
    // so only "New" opens it.
    const isNew = !person.records.includes(chosen);
    opener = isNew ? 'New' : id;
    // Nobody is as fast as the last of several dialogs that fade at the same time. It would take the focus from the button.
    await expect.poll(() => $('.modal form').length).toBe(0);
    await (isNew ? person.goOn('"New"', () => $('main > button')) : oneOf(ways)());
    await begin(chosen);
  };
  // The draft enters the expected record only after the action that saves. When the page goes on
  // by itself, the test clicks nothing and just waits for the next form; `opener` keeps its value.
  const saveBy = async (leave: Promise<void>): Promise<void> => {
    await leave;
    if (!person.records.includes(record)) person.records.push(record);
    Object.assign(record, draft);
    draft = undefined;
    const next = person.records[person.records.indexOf(record) + 1];
    if (goesOn && next) await begin(next);
  };
  // A row's text begins with its id, so it is cut to the length of `opener`: a row starting with
  // "Nr. 2" gives "Nr. 2". With the focus elsewhere the text is empty and the fact fails.
  const placeOfFocus = (): Fact => {
    const place = $(':focus').closest('tr, main > button').text();
    return ['The place of the focus', place.slice(0, opener.length), opener];
  };
  // Without a draft no dialog is open, and whichever step comes up opens one instead. Enter saves
  // only from a field in which one types; elsewhere that step does nothing.
  return {
    steps: [
      ...stepsInForm(person, chance, () => draft ?? {}),
      () => isTyped(person.at?.kind) && saveBy(person.goOnBy('{Enter}')),
      () => saveBy(press('Save')),
      async () => {
        // Both ways drop the draft without touching the record. If the page asks, the dialog goes
        // only after "Yes".
        await (below(2) ? person.goOnBy('{Escape}') : press('Cancel'));
        if (asks) await press('Yes');
        draft = undefined;
      },
    ].map((step) => () => (draft ? step() : open())),
    facts: () => [
      ['The number of open dialogs', inDialog('form').length, draft ? 1 : 0],
      ...(draft ? shownInForm(draft) : [placeOfFocus()]),
      ['The number of records', records.length, person.records.length],
      ...person.facts(records),
    ],
  };
});
