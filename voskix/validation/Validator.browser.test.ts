import $ from 'jquery';
import { afterEach, expect, test } from 'vitest';
import { userEvent } from 'vitest/browser';
import '../css/index.css';
import '../locale/english';
import './plugins';
import { type RuleDone, Validation } from './Validation';

afterEach(() => void $('form').destroy().remove());

test.each([
  ['leads to the first mistake that is seen', 'save', 'part'],
  ['leaves the focus to who has gone on while a rule was asking', 'note', 'note'],
])('a form that is refused %s', async (_what, next, focused) => {
  let answer = (): void => {};
  Validation.rules.known = {
    async: true,
    message: 'Unknown',
    type: 'error',
    check: (_value, _field, done, deferred) => {
      answer = () => (done as RuleDone)(false, false, 'known', deferred as JQuery.Deferred<void>);
    },
  };
  const form = $(`<form data-validate-on="submit">
    <div class="field" hidden><input class="error"></div>
    <div class="field"><input id="part" data-validate="known" data-error-type="tooltip"></div>
    <input id="note"><button id="save">Save</button></form>`);
  form.appendTo('body').validate();
  await userEvent.click(form.find('#save')[0] as HTMLElement);
  form.find(`#${next}`)[0]?.focus();
  const told = new Promise((done) => form.one('validated', done));
  answer();
  await told;
  expect(document.activeElement?.id).toBe(focused);
});

test('a mistake in a closed section leads to what opens that', async () => {
  const form =
    $(`<form data-validate-on="submit"><button type="button" id="open" aria-controls="more">More</button>
    <div id="more" hidden><input data-validate="required"></div><button id="save">Save</button></form>`);
  form.appendTo('body').validate();
  await userEvent.click(form.find('#save')[0] as HTMLElement);
  await expect.poll(() => document.activeElement?.id).toBe('open');
});
