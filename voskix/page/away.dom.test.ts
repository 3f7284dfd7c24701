// Pages show record after record. What a dialog or popup has moved elsewhere goes with the part of the page that it came from.
import $ from 'jquery';
import { afterEach, expect, test } from 'vitest';
import '../components';
import '../locale/english';
import { Popover } from '../overlays/tooltip/Tooltip';
import { runFrames } from '../testing/frames';
import { modalManager } from './modalManager';

const main = $('<main>');
const aMoment = () => new Promise((resolve) => setTimeout(resolve, 30));
const FORM = '<button>Enter hours</button><div id="form" class="hidden"><input id="hours"></div>';
const DIALOG =
  '<button data-modal="enter">Enter hours</button><div class="modal" id="enter"><div class="modal-content">' +
  '<div class="modal-body"><input id="hours"></div></div></div>';
afterEach(() => {
  modalManager.destroyAll();
  $('body').children().not('#jov-modal-root').remove();
});

test.each<[string, string, () => unknown]>([
  ['a dialog in the markup', DIALOG, () => {}],
  ['a form in a dialog', FORM, () => $('body').modal({ content: $('#form') })],
  ['a form in a popover', FORM, () => new Popover(main.children('button'), { content: $('#form') }).show()],
])('%s: what is read for the next order is what was typed for it', async (_name, markup, open) => {
  main.appendTo('body');
  for (const hours of ['5', '7', '9']) {
    main.html(markup).initialize();
    await aMoment();
    main.children('button').on('click', open)[0]?.click();
    runFrames(5);
    $('.modal.is-visible, .popover.is-open').find('input').val(hours);
    expect($('#hours').val()).toBe(hours);
    modalManager.closeAll();
    runFrames(14);
  }
  expect(modalManager.modals.length).toBeLessThan(2);
});

test('a form whose page is drawn anew while its message fades does not come back beside the new one', () => {
  const form = '<div id="form"><input id="hours"></div>';
  main.html(form).appendTo('body');
  $('#form').message({
    buttons: [{ text: 'Save', id: 'save', click: (_event, modal) => void modal.close() }],
  });
  runFrames(5);
  $('#save')[0]?.click();
  main.html(form);
  runFrames(14);
  expect(main.html()).toBe(form);
});

test('a part that the page has only taken out for a while comes back with its dialog', async () => {
  main.html(`<section>${DIALOG}</section>`).appendTo('body').initialize();
  await aMoment();
  const part = main.children().detach();
  $('body').initialize();
  await aMoment();
  expect($('.modal')).toHaveLength(0);
  main.append(part).initialize();
  await aMoment();
  part.children('button')[0]?.click();
  expect($('.modal.is-visible input')).toHaveLength(1);
});
