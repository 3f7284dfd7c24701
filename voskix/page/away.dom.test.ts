// Pages show record after record. What a dialog or popup has moved elsewhere goes with the part of the page that it came from.
import $ from 'jquery';
import { afterEach, expect, test } from 'vitest';
import '../components';
import { controlOf } from '../core/Control';
import type { Given } from '../core/settings';
import '../locale/english';
import type { Modal, ModalSettings } from '../overlays/modal/Modal';
import { runFrames } from '../testing/frames';
import { chanceOf, seedsUpTo } from '../testing/seeded';
import { modalManager } from './modalManager';

/**
 * One element serves all tests: each puts it into the body again after the clean-up has removed
 * it.
 */
const main = $('<main>');
const aMoment = () => new Promise((resolve) => setTimeout(resolve, 5));
/**
 * Each way uses the same id, so a field left over from an earlier page can be mistaken for the new
 * one.
 */
const FIELD = '<div><input id="hours"></div>';
const BUTTON = '<button>Enter hours</button>';
const FORM = `${BUTTON}<div class="form hidden"><input id="hours"></div>`;
const DIALOG =
  '<button data-modal="enter">Enter hours</button><div class="modal" id="enter"><div class="modal-content">' +
  '<div class="modal-body"><input id="hours"></div></div></div>';
afterEach(() => {
  modalManager.destroyAll();
  $('body').children().not('#jov-modal-root').remove();
});

const openDialog = (settings: Given<ModalSettings>) => $('body').modal(settings);
/**
 * Without an id the key is left out altogether, instead of being passed as undefined.
 */
const openPanel = (content: string | JQuery, id?: string) =>
  $('body').contextualactionpanel({ content, modalSettings: { ...(id && { id }), trigger: 'immediate' } });
const press = (view: JQuery) => view.children('button')[0]?.click();

/** A page with one way to enter hours: its markup, what opens the form, and what the page does before. */
type Way = readonly [markup: string, open: (view: JQuery) => unknown, start?: (button: JQuery) => unknown];
const WAYS: Readonly<Record<string, Way>> = {
  'a dialog in the markup': [DIALOG, press],
  'a dialog that the page finds': [DIALOG, () => (modalManager.findById('enter') as Modal).open()],
  'a dialog that ends when it closes': [DIALOG, () => $('#enter').modal({ trigger: 'immediate' })],
  'a form in a dialog': [FORM, () => openDialog({ content: $('.form') })],
  'a form in a message': [FORM, () => $('.form').message()],
  'a form in a panel': [FORM, () => openPanel($('.form'))],
  'elements in a dialog': [BUTTON, () => openDialog({ content: $(FIELD) })],
  'elements from a source': [BUTTON, () => openDialog({ beforeShow: (show) => void show($(FIELD)) })],
  'elements in a panel': [BUTTON, () => openPanel($(FIELD))],
  'a text in a dialog': [BUTTON, () => openDialog({ content: FIELD })],
  'a text in a panel': [BUTTON, () => openPanel(FIELD)],
  'a text in a panel with an id': [BUTTON, () => openPanel(FIELD, 'add')],
  'the panel of a button': [BUTTON, press, (button) => button.contextualactionpanel({ content: FIELD })],
  'a popover': [BUTTON, press, (button) => button.popover({ content: $(FIELD), trigger: 'click' })],
  'a form in a popover': [
    FORM,
    press,
    (button) => button.popover({ content: button.next(), trigger: 'click' }),
  ],
};
const ways = Object.values(WAYS);

/**
 * Emptying `main` through jQuery also takes the data of the old view, so `away` counts that view
 * as thrown away. The way's own `start` runs after the pause, on markup that has been initialized.
 */
async function draw([markup, , start]: Way): Promise<JQuery> {
  const view = $('<section>').html(markup);
  main.html('').append(view).appendTo('body').initialize();
  await aMoment();
  start?.(view.children('button'));
  return view;
}
/** Types into what is open, and gives what the field held before. */
function enter(hours: string): unknown {
  runFrames(5);
  const field = $('.modal.is-visible, .popover.is-open').find('input');
  const before = field.val();
  field.val(hours);
  // `#hours` gives the first field of that id in the document. An older copy that stands before
  // the open one would give another value here, and two open fields would fail on the length.
  expect([field.length, $('#hours').val()]).toEqual([1, hours]);
  return before;
}
function close(): void {
  $('body').trigger($.Event('keydown', { key: 'Escape' }));
  runFrames(14);
}

test.each(Object.entries(WAYS))(
  '%s: what is read for the next order is what was typed for it',
  async (_name, way) => {
    // The view is drawn anew in each round, so the field must be empty. If the old form came back,
    // the round with '7' would find '5'.
    for (const hours of ['5', '7', '9']) {
      way[1](await draw(way));
      expect(enter(hours)).toBe('');
      close();
    }
    // Three rounds may leave one modal at most, so those of earlier rounds must not pile up.
    expect(modalManager.modals.length).toBeLessThan(2);
  },
);

test.each(seedsUpTo(10))(
  'however a page goes on, what is read is what was typed last, seed %i',
  async (seed) => {
    const { below, oneOf } = chanceOf(seed);
    // Views that were taken out with `detach`, which keeps their data, each with the way that
    // opens its form.
    const earlier: [Way, JQuery][] = [];
    let way = oneOf(ways);
    let view = await draw(way);
    for (let step = 0; step < 12; step++) {
      if (below(3)) {
        way[1](view);
        // What the field held before is not checked here, because a view that came back may still
        // hold an earlier entry.
        enter(String(step));
        // Fresh data may come while the form is open.
        if (!below(4)) {
          way = oneOf(ways);
          // The open form now belongs to a view that is gone. It may stay until `close`, but must
          // not turn up in the next step.
          view = await draw(way);
        }
        close();
        continue;
      }
      if (below(2)) earlier.push([way, view.detach()]);
      // With no view kept, `splice` gives an empty array, `back` is undefined and a new page is
      // drawn.
      const back = below(2) ? earlier.splice(below(earlier.length || 1), 1)[0] : undefined;
      way = back?.[0] ?? oneOf(ways);
      // A view that comes back is already detached, so `empty` does not touch it. A current view
      // that was not kept loses its data here and is gone for good.
      view = back ? back[1].appendTo(main.empty()) : await draw(way);
      // A view that came back has to work whether or not it is initialized again.
      if (back && below(2)) main.initialize();
    }
  },
);

test('a dialog that the page starts itself is the one that it has just drawn', () => {
  main.appendTo('body');
  for (const hours of ['5', '7']) {
    main.html(DIALOG);
    // The page is not initialized here, so this call makes the dialog. In the second round the
    // first dialog may still be in the document under the same id.
    $('#enter').modal({ title: 'Hours' });
    $('#enter').modal('open');
    expect(enter(hours)).toBe('');
    close();
  }
});

test('a frame stands in its panel at each opening, also another one', async () => {
  // The second row opens the same panel again without building it. The third builds another under
  // the same id, and then only the frame 'plant' may be found.
  for (const [map, isNew] of [
    ['quay', true],
    ['quay', false],
    ['plant', true],
  ]) {
    if (isNew) openPanel($(`<iframe title="${map}">`), 'map');
    await aMoment();
    (modalManager.findById('map') as Modal).open();
    runFrames(5);
    expect([...$('.modal.is-visible iframe')].map((frame) => $(frame).attr('title'))).toEqual([map]);
    close();
  }
});

test('a form whose page is drawn anew while its message fades does not come back beside the new one', () => {
  const form = '<div id="form"><input id="hours"></div>';
  main.html(form).appendTo('body');
  $('#form').message({
    buttons: [{ text: 'Save', id: 'save', click: (_event, modal) => void modal.close() }],
  });
  runFrames(5);
  $('#save')[0]?.click();
  // The form's old place goes while the message is still closing, so the old form has nowhere to
  // return to and must be dropped.
  main.html(form);
  runFrames(14);
  // Comparing the whole markup also catches a place marker that was left behind, not just a second
  // form.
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
    // `detach` keeps the data, so the part counts as away for a while and not as thrown away.
    const part = main.children().detach();
    openDialog({ content: 'Meanwhile' });
    runFrames(5);
    // Just the dialog opened meanwhile is found: the part's own dialog and menu are out of the
    // document with it.
    expect($('.modal, .popupmenu')).toHaveLength(1);
    modalManager.closeAll();
    runFrames(14);
    main.append(part);
    if (again) main.initialize();
    await aMoment();
    $('#more')[0]?.click();
    expect($('body > .popupmenu-wrapper > .popupmenu.is-open')).toHaveLength(1);
    part.children('[data-modal]')[0]?.click();
    // Finding the button as well as the field shows that it is the same dialog with its later
    // settings, not one made afresh from the markup.
    expect($('.modal.is-visible').find('#hours, #save')).toHaveLength(2);
  },
);

test('starting a part of the page starts the controls in its dialogs, too', () => {
  // `$&` stands for the matched text, so the field keeps its id and gains the class.
  main.html(`<section>${DIALOG.replace('id="hours"', '$& class="spinbox"')}</section>`).appendTo('body');
  main.children().initialize();
  // The field is looked up in the dialog at the end of the body, outside the part that was
  // started.
  expect(controlOf($('body > .modal #hours'), 'spinbox')).toBeDefined();
});
