/*
 * Tests what depends on real focus, typing and clicks, with the style sheet loaded so that hidden
 * elements are truly not seen. The forms are attached to the page, get a validator and are then
 * operated through `userEvent`. Waiting is done in real time: a test waits for the "validated"
 * event, polls the focus, or pauses longer than a field waits before it is judged.
 */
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
  // Replaced once the rule is run, so that the test decides when the answer comes and can move the
  // focus before it.
  let answer = (): void => {};
  Validation.rules.known = {
    async: true,
    message: 'Unknown',
    type: 'error',
    check: (_value, _field, done, deferred) => {
      answer = () => (done as RuleDone)(false, false, 'known', deferred as JQuery.Deferred<void>);
    },
  };
  // The hidden input already has the error class and comes first in the document. The focus must
  // pass over it and land on "part".
  const form = $(`<form data-validate-on="submit">
    <div class="field" hidden><input class="error"></div>
    <div class="field"><input id="part" data-validate="known" data-error-type="tooltip"></div>
    <input id="note"><button id="save">Save</button></form>`);
  form.appendTo('body').validate();
  await userEvent.click(form.find('#save')[0] as HTMLElement);
  form.find(`#${next}`)[0]?.focus();
  // The listener is added before the answer is given, since the event may come during that call
  // and would then be missed.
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

test('a date that is typed over the one that the page has just written is not judged half typed', async () => {
  const form = $('<form><div class="field"><input value="4/3/2027" data-validate="date"></div></form>');
  const input = form.appendTo('body').validate().find('input').trigger('change');
  // The change event has already started a wait for the date rule. Typing "11/2" within it must
  // cancel that run, or the unfinished date would be marked.
  await userEvent.fill(input[0] as HTMLElement, '11/2');
  await new Promise((done) => setTimeout(done, 400));
  expect(input.is('.error')).toBe(false);
});

// The reset after the first sending restores the value attributes. Without them the second click
// of a double click meets empty fields: it must neither send nor show messages. With "1" the form
// is complete again, so the second click counts and two results are expected.
test.each([
  ['Enter', '', 1],
  ['a double click', '', 1],
  ['a double click', 'value="1"', 2],
])('%s saves, and the next form with "%s" is sent only if complete', async (press, attributes, sent) => {
  const field = `<div class="field"><input data-validate="required" ${attributes}></div>`;
  const form = $<HTMLFormElement>(`<form data-validate-on="submit">${field}${field}<button>Save</button>`);
  form.appendTo('body').validate();
  const inputs = form.find('input');
  const results: boolean[] = [];
  form.on('validated', (_event, isValid) => {
    results.push(isValid);
    form[0]?.reset();
    inputs[0]?.focus();
  });
  for (const input of inputs) await userEvent.fill(input, 'Pump');
  if (press === 'Enter') await userEvent.keyboard('{Enter}');
  else await userEvent.dblClick(form.find('button')[0] as HTMLElement);
  await new Promise((done) => setTimeout(done, 350)); // as long as a field waits to be judged
  expect([results, $('.message-text').length]).toEqual([Array(sent).fill(true), 0]);
});
