/*
 * Drives a list builder with real clicks, keys and drags, and compares three things: the records,
 * the drawn items and the events raised. The start function builds the list, logs the events and
 * returns helpers for reading and acting. Deferred objects stand for slow handlers, so that a test
 * can change the selection, the focus or the list before the answer arrives.
 */
import $ from 'jquery';
import { afterEach, expect, test } from 'vitest';
import { userEvent } from 'vitest/browser';
import '../../css/index.css';
import '../../locale/english';
import '../../page/findComponents';
import { type ItemEvent, ListBuilder, type ListBuilderSettings } from './ListBuilder';

const EVENTS =
  'beforeadd selected beforeedit entereditmode afteradd exiteditmode updated aftergoup arrangeupdate';

/**
 * Without markup the list starts with a, b and c. With markup the dataset stays empty, so that the
 * builder takes over the written items.
 */
function start(given: Partial<ListBuilderSettings> = {}, items = '') {
  const buttons = ['add', 'edit', 'delete', 'goup', 'godown'].map(
    (each) => `<button data-action="${each}">${each}</button>`,
  );
  const element =
    $(`<div class="frame"><div class="toolbar"><div class="buttonset">${buttons.join('')}</div></div>
    <div class="listview">${items}</div></div>`).appendTo('body');
  const dataset = items ? [] : [...'abc'].map((text) => ({ text, value: text }));
  const builder = new ListBuilder(element, { dataset, ...given });
  const heard: string[] = [];
  element.on(EVENTS, ({ type }, record?: ItemEvent) => {
    // Logs the type, the index and the former index, as in "aftergoup 1 2" for a move from 2 to 1;
    // missing parts are trimmed away.
    heard.push([type, record?.index, record?.indexBeforeMove].join(' ').trim());
  });
  /** The texts, once the records and the items are known to agree. */
  const texts = () => {
    // The position is read from the item itself, so this also fails when the items were not
    // renumbered after a change.
    const shown = builder.items.get().map((item) => `${item.ariaPosInSet} ${$(item).find('p').text()}`);
    expect(builder.dataset.map(({ text }, index) => `${index + 1} ${text}`)).toEqual(shown);
    return builder.dataset.map(({ text }) => text).join();
  };
  const press = (action: string) => userEvent.click(element.find(`[data-action="${action}"]`)[0] as Element);
  const type = async (keys: string) => {
    // The field gets its focus in a later turn, so keys sent at once would go elsewhere.
    await expect.poll(() => document.activeElement?.className).toBe('edit-input');
    await userEvent.keyboard(keys);
  };
  return { builder, heard, texts, press, type };
}
afterEach(() => void $('.frame').destroy().remove());

test('an item is added behind the selected one and named; its text is stored as typed', async () => {
  const { builder, heard, texts, press, type } = start({ attributes: [{ name: 'id', value: 'x' }] });
  builder.select(1);
  await press('add');
  await type('R&D <b>$&{Enter}');
  // The first entry is the "selected 1" of the call above, so it is cut off. The add itself is
  // told before the name is committed, as the field is already open by then.
  expect(heard.slice(1).join()).toBe(
    'beforeadd,selected 2,beforeedit 2,entereditmode 2,afteradd 2,exiteditmode 2,updated 2',
  );
  // The characters & and < would break if taken as markup, and $& if taken as a replacement
  // pattern. A new item takes its text as its value too.
  expect([texts(), builder.dataset[2]?.value]).toEqual(['a,b,R&D <b>$&,c', 'R&D <b>$&']);
  // With four items in the list, the search for a free number starts at 3.
  expect(document.activeElement?.id).toBe('x-listbuilder-listview-item-3');
  expect(builder.items.filter('[tabindex]')).toHaveLength(1);

  builder.select('LAST');
  await press('edit');
  await type('d');
  await press('edit');
  // Typing replaced the old name because the field opens with its text selected. Renaming an
  // existing item changes the text and leaves the value "c".
  expect([builder.dataset[3], builder.edit]).toMatchObject([{ text: 'd', value: 'c' }, undefined]);
});

test('items move by button, key and handle', async () => {
  const { builder, heard, texts, press } = start();
  builder.select(2);
  await press('goup');
  expect([texts(), ...heard.slice(1)]).toEqual(['a,c,b', 'aftergoup 1 2', 'updated 1 2']);
  builder.selectedItem[0]?.focus();
  await userEvent.keyboard('{Alt>}{ArrowUp}{/Alt}');
  // The item is already first, so this press changes nothing.
  await press('goup');
  expect([texts(), builder.selectedItem.index()]).toEqual(['c,a,b', 0]);
  // Drops the first item 8 pixels above the lower edge of the list, which makes it the last one.
  await userEvent.dragAndDrop(builder.items.find('.handle')[0] as Element, builder.ul[0] as Element, {
    targetPosition: { x: 20, y: (builder.ul.height() ?? 0) - 8 },
  });
  expect(texts()).toBe('a,b,c');
  expect(heard).toContain('arrangeupdate 2 0');
});

test('a delete waits for its promise, and then takes the item that was asked for', () => {
  const { builder, texts } = start();
  const [refused, allowed] = [$.Deferred(), $.Deferred()];
  // Asks to delete a and then b, and leaves both answers open.
  for (const [index, answer] of [refused, allowed].entries()) {
    builder.select(index);
    builder.element.one('beforedelete', () => answer);
    builder.deleteItem();
  }
  builder.select(2);
  refused.reject();
  expect(texts()).toBe('a,b,c');
  // By now c is selected, yet b goes, because the request remembered its item.
  allowed.resolve();
  expect(texts()).toBe('a,c');
  // A plain false does not hold the delete back, unlike a rejected promise: c is gone at once.
  builder.element.one('beforedelete', () => false);
  builder.deleteItem();
  expect(texts()).toBe('a');
});

test('the dragged item moves, and no other, when one before it is deleted meanwhile', () => {
  const { builder, texts } = start();
  const answer = $.Deferred();
  builder.element.one('beforedelete', () => answer);
  builder.select(0);
  builder.deleteItem();
  const point = (type: string, target?: Element, clientY = 0): unknown =>
    target?.dispatchEvent(new PointerEvent(type, { bubbles: true, clientX: 20, clientY }));
  const { top = 0, height = 0 } = builder.items[2]?.getBoundingClientRect() ?? {};
  point('pointerdown', builder.items.find('.handle')[2], top + height / 2);
  point('pointermove', document.body, top);
  answer.resolve();
  // Measured after the deletion, when b has moved up to the first place.
  const first = builder.items[0]?.getBoundingClientRect().top ?? 0;
  for (const type of ['pointermove', 'pointerup']) point(type, document.body, first + 2);
  expect(texts()).toBe('c,b');
});

test('a late answer adds an item, and leaves the focus where the user has gone on', async () => {
  const { builder, texts, press } = start();
  const answers = [$.Deferred(), $.Deferred()];
  const field = $('<input>').appendTo(builder.element);
  builder.select(0);
  // In both rounds the user clicks into another field before the answer comes. The add still
  // happens but opens no name field, and the edit does not open at all, so the keys land in the
  // other field twice.
  for (const [index, type] of ['beforeadd', 'beforeedit'].entries()) {
    builder.element.one(type, () => answers[index]);
    await press(type.replace('before', ''));
    await userEvent.click(field[0] as HTMLElement);
    answers[index]?.resolve();
    await userEvent.keyboard('ab');
  }
  expect([field.val(), texts()]).toEqual(['abab', 'a,New item,b,c']);
});

test.each<[string, (builder: ListBuilder) => unknown, string]>([
  ['gets settings', (builder) => builder.updated({ attributes: null }), 'pump,b,c'],
  ['gets other entries', (builder) => builder.updateDataset([{ text: 'x' }]), 'x'],
  ['ends', (builder) => builder.destroy(), ''],
])('a name that is being typed is kept and told when the list %s', async (_name, change, entries) => {
  const { builder, heard, texts, press, type } = start();
  builder.select(0);
  await press('edit');
  await type('pump');
  const told: unknown[] = [];
  // Bound before the change, because the name has to be told while the old item still has its
  // record.
  builder.element.on('exiteditmode', (_event, { data }: ItemEvent) => void told.push(data.text));
  change(builder);
  expect([told, heard.includes('exiteditmode 0')]).toEqual([['pump'], true]);
  if (entries) expect(texts()).toBe(entries);
});

test('items from the markup outlast a rebuild, and give way to new data', async () => {
  const { builder, texts } = start(
    {},
    '<ul><li data-value="7"><div class="item-content"><p>old</p></div></li></ul>',
  );
  await userEvent.click(builder.items[0] as Element);
  expect(builder.updated().dataset).toMatchObject([{ text: 'old', value: '7' }]);
  // The entry without a text is left out, so two items are drawn from three entries.
  builder.updateDataset([{ value: 'no text' }, { text: 'x', disabled: true }, { text: 'y', selected: true }]);
  expect(texts()).toBe('x,y');
  // The selection is made in a later turn than the drawing.
  await expect.poll(() => builder.selectedItem.index()).toBe(1);

  builder.topButtons.first().prop('disabled', true);
  const disabled = () => builder.element.find(':disabled, .is-disabled').length;
  builder.disable();
  // A second call must not mark the parts it has just disabled itself as disabled from the outset.
  builder.disable();
  // Five buttons and two items.
  expect(disabled()).toBe(7);
  builder.enable();
  // What was disabled beforehand stays so: the first button and item x.
  expect(disabled()).toBe(2);
});
