import 'voskix/css/index.css';
import { createElement } from 'react';
import { flushSync } from 'react-dom';
import { createRoot } from 'react-dom/client';
import { expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { compare } from '../../../tools/compare';
import { DetailStore } from '../../stores/DetailStore';
import { flushChanges } from '../kit/fields/useDelayedChange';
import { Detail } from './Detail';
import { dialogOf, field, group, mainTableId, order, provide, when } from './testing/definitions';

const LETTERS = 'the seal leaks on the drive side again';

/** Ten fields of many kinds, with a rule and a trigger. A large form is this again and again, all in one tab. */
function tenFields(n: number) {
  const rule = { Col: [['Contact.Text0']], Optr: [['!=']], TriggerVal: [['locked']], Action: 'Enable' };
  const fields = [
    field(`Text${n}`),
    field(`Needed${n}`, { mandatory: '1' }),
    field(`Fixed${n}`, { readonly: '1' }),
    field(`Ruled${n}`, {}, rule),
    field(`Long${n}`, { type: 'MultiLineTextBox' }),
    field(`Count${n}`, { dbtype: 'int' }),
    field(`Price${n}`, { dbtype: 'double' }),
    field(`Date${n}`, { type: 'DateTimeControl', dbtype: 'datetime' }),
    field(`Tick${n}`, { type: 'CheckBox', dbtype: 'int' }),
    field(`Quantity${n}`, { type: 'QuantityControl', dbtype: 'double' }),
  ];
  const onChange = when(`Text${n}`, 'urgent', order('makemandatory', `Long${n}`));
  const onLoad = { ...when(`Tick${n}`, '1', order('makemandatory', `Price${n}`)), event: 'onload' as const };
  return { fields, triggers: [onChange, onLoad] };
}

/**
 * Types into the first field of an open form. With `pauses`, each letter is also written, answered by the triggers and
 * drawn, as when the technician stops after every key.
 */
const typing = (count: number, pauses: boolean) => async () => {
  const parts = Array.from({ length: count / 10 }, (_, n) => tenFields(n));
  const fields = parts.flatMap((part) => part.fields);
  const record = Object.fromEntries(fields.map((one) => [one['@attributes'].translatedname, 1]));
  provide(
    dialogOf(
      [group('All', fields)],
      parts.flatMap((part) => part.triggers),
    ),
    { ...record, Text0: '' },
  );

  const host = document.body.appendChild(document.createElement('main'));
  host.style.cssText = 'display: flex; flex: none; height: 900px';
  const root = createRoot(host);
  root.render(createElement(Detail, { mainTableId, primaryKey: 'C1' }));
  await vi.waitUntil(() => host.querySelectorAll('.dialog-field').length === count, 20_000);
  flushSync(() => DetailStore.setIsEditMode(true));
  host.querySelector('input')?.focus();
  await new Promise((drawn) => requestAnimationFrame(() => setTimeout(drawn)));

  const times = [...LETTERS].map((letter) => {
    const start = performance.now();
    flushSync(() => document.execCommand('insertText', false, letter));
    if (pauses) flushSync(flushChanges);
    host.getBoundingClientRect();
    return performance.now() - start;
  });
  // The mean of the middle half: the clock is too coarse for one letter, and a busy machine stalls some.
  const middle = times.toSorted((a, b) => a - b).slice(times.length / 4, -times.length / 4);
  const ms = middle.reduce((sum, time) => sum + time) / middle.length;

  flushChanges();
  expect(DetailStore.getDeltaEntityData()).toEqual({ 'Contact.Text0': LETTERS });
  root.unmount();
  host.remove();
  DetailStore.clearAll();
  return { ms };
};

test.each([
  ['a letter typed', false],
  ['a letter typed, written and answered by the triggers', true],
])('%s', async (what, pauses) => {
  await page.viewport(820, 900);
  await compare(`${what} in a form of 200 fields`, {
    beside: 'in a form of 10',
    bare: typing(10, pauses),
    ours: typing(200, pauses),
    rounds: 41,
    limit: 1.8,
  });
});
