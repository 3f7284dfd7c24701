// Pages show record after record. What a dialog or popup has moved elsewhere goes with the part of the page that it came from.
import $ from 'jquery';
import { afterEach, expect, test } from 'vitest';
import '../components';
import type { Given } from '../core/settings';
import '../locale/english';
import type { ModalSettings } from '../overlays/modal/Modal';
import { Popover } from '../overlays/tooltip/Tooltip';
import { runFrames } from '../testing/frames';
import { modalManager } from './modalManager';

const main = $('<main>');
const aMoment = () => new Promise((resolve) => setTimeout(resolve, 30));
const FIELD = '<div><input id="hours"></div>';
const BUTTON = '<button>Enter hours</button>';
const FORM = `${BUTTON}<div id="form" class="hidden"><input id="hours"></div>`;
const DIALOG =
  '<button data-modal="enter">Enter hours</button><div class="modal" id="enter"><div class="modal-content">' +
  '<div class="modal-body"><input id="hours"></div></div></div>';
afterEach(() => {
  modalManager.destroyAll();
  $('body').children().not('#jov-modal-root').remove();
});

const openPanel = (host: JQuery, content: string | JQuery, id?: string) =>
  host.contextualactionpanel({ content, modalSettings: { ...(id && { id }), trigger: 'immediate' } });
const openDialog = (settings: Given<ModalSettings>) => $('body').modal(settings);

test.each<[string, string, () => unknown]>([
  ['a dialog in the markup', DIALOG, () => {}],
  ['a form in a dialog', FORM, () => openDialog({ content: $('#form') })],
  ['a form in a popover', FORM, () => new Popover(main.children('button'), { content: $('#form') }).show()],
  ['a form in a panel', FORM, () => openPanel($('body'), $('#form').removeAttr('id'))],
  ['elements in a dialog', BUTTON, () => openDialog({ content: $(FIELD) })],
  ['elements from a source', BUTTON, () => openDialog({ beforeShow: (show) => void show($(FIELD)) })],
  ['elements in a panel', BUTTON, () => openPanel($('body'), $(FIELD))],
  ['a text in a panel', BUTTON, () => openPanel($('body'), FIELD)],
  ['a text in a panel with an id', BUTTON, () => openPanel($('body'), FIELD, 'enter')],
  ['a text in the panel of a button', BUTTON, () => openPanel(main.children('button'), FIELD)],
])('%s: what is read for the next order is what was typed for it', async (_name, markup, open) => {
  main.appendTo('body');
  for (const hours of ['5', '7', '9']) {
    main.html(markup).initialize();
    await aMoment();
    main.children('button').on('click', open)[0]?.click();
    runFrames(5);
    const field = $('.modal.is-visible, .popover.is-open').find('input');
    expect(field.val()).toBe('');
    field.val(hours);
    expect($('#hours').val()).toBe(hours);
    modalManager.closeAll(true);
    runFrames(14);
  }
  expect(modalManager.modals.length).toBeLessThan(2);
});

test('what was typed into a closed popover is not read for the dialog that opens next', () => {
  main.html(BUTTON).appendTo('body');
  const popover = new Popover(main.children('button'), { content: $(FIELD) });
  const typed = ['5', '6'].map((hours) => {
    popover.show();
    const field = $('#hours');
    const found = field.val();
    field.val(hours);
    popover.hide();
    runFrames(14);
    return found;
  });
  openDialog({ content: FIELD });
  runFrames(5);
  expect([typed, $('#hours').val()]).toEqual([['', '5'], '']);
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

test.each([true, false])(
  'a part that was out of the page for a while has its dialog and its menu; initialized again: %s',
  async (again) => {
    const menu = '<button id="more">More</button><ul class="popupmenu"><li><a href="#">Copy</a></li></ul>';
    main.html(`<section>${DIALOG}${menu}</section>`).appendTo('body').initialize();
    await aMoment();
    $('#enter').modal({ buttons: [{ text: 'Save', id: 'save' }] });
    $('#more').popupmenu({ attachToBody: true });
    const part = main.children().detach();
    openDialog({ content: 'Meanwhile' });
    runFrames(5);
    expect($('.modal, .popupmenu')).toHaveLength(1);
    modalManager.closeAll();
    runFrames(14);
    main.append(part);
    if (again) main.initialize();
    await aMoment();
    $('#more')[0]?.click();
    expect($('body > .popupmenu-wrapper > .popupmenu.is-open')).toHaveLength(1);
    part.children('[data-modal]')[0]?.click();
    expect($('.modal.is-visible').find('#hours, #save')).toHaveLength(2);
  },
);
