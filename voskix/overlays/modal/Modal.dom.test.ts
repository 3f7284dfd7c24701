/*
 * Drives dialogs through a DOM page: builds them from given content or from page markup, runs
 * animation frames by hand, sends clicks and Escape presses, and compares what shows, which events
 * were heard and where the focus went. A dialog that opens by itself does so a frame after it is
 * made, and a closing fades for about ten frames, so tests run 4 frames to see one open and 11 to
 * see one gone. The body, `modalManager` and the window are shared between tests, so what a test
 * leaves there is cleared after it.
 */
import $ from 'jquery';
import { afterEach, expect, test, vi } from 'vitest';
import { controlOf } from '../../core/Control';
import type { Given } from '../../core/settings';
import '../../locale/english';
import '../../page/Initialize';
import { modalManager } from '../../page/modalManager';
import { runFrames } from '../../testing/frames';
import { About } from '../about/About';
import { browserName } from '../about/browserName';
import { Message } from '../message/Message';
import { Popdown } from '../popdown/Popdown';
import '../popupmenu/PopupMenu';
import { Modal, type ModalButton, type ModalSettings, type ModalSource } from './Modal';

const body = $('body');
/**
 * Without `content`, `beforeShow` or an immediate trigger the dialog is still hidden on return,
 * and the caller has to open it. With content, the first of the four frames opens it.
 */
function opened(settings: Given<ModalSettings>, host = body): Modal {
  const modal = new Modal(host, settings);
  runFrames(4);
  return modal;
}
/**
 * The id `job` is what the `data-modal="job"` buttons of the tests point to. `row` lands inside
 * the body, after a field that already has a value and a validation rule.
 */
const inPage = (row: string, classes = '') =>
  $(`<div class="modal ${classes}" id="job"><div class="modal-content"><div class="modal-header"></div>
    <div class="modal-body"><hr><input data-validate="test" value="1">${row}</div></div></div>`).appendTo(
    body,
  );
/**
 * Returns a live array that goes on filling as events come. Each name gets the namespace `.heard`,
 * so "open close" is bound as "open.heard close.heard" and can be unbound in one go. A `close` is
 * kept with its extra argument, which tells whether the input is discarded, as in `['close',
 * true]`. The `void` makes the listener return nothing, so that listening cannot count as an
 * answer to an event.
 */
function heardOn(target: JQuery, events: string): unknown[] {
  const heard: unknown[] = [];
  target.on(
    events.replace(/\S+/g, '$&.heard'),
    ({ type }, extra) => void heard.push(type === 'close' ? [type, extra] : type),
  );
  return heard;
}
/**
 * A jQuery event reaches only handlers bound through jQuery. Tests that need a real target or a
 * composition flag dispatch a native `KeyboardEvent` instead.
 */
const pressEscape = () => body.trigger($.Event('keydown', { key: 'Escape' }));

// The listeners go first, so that the events raised by `destroyAll` do not reach them. The dialogs
// go before the markup, as their closing may still send elements back to it. The root
// `#jov-modal-root` stays for the next test.
afterEach(() => {
  body.off('.heard');
  modalManager.destroyAll();
  body.children().not('#jov-modal-root').remove();
  vi.unstubAllGlobals();
});

// The handler in the content and the `h2` around "B" must be gone, while the text of both stays.
// The second `close` comes while the first is still fading: it answers true, yet the list holds a
// single `close`.
test('given markup opens by itself, once, and is destroyed after it has closed', () => {
  const heard = heardOn(body, 'beforeopen open afteropen close afterclose beforedestroy');
  const modal = opened({
    content: '<p onclick="run()">Text</p>',
    title: '<b>A</b><h2>B</h2>',
    buttons: [{ text: 'OK' }],
  });
  expect([modal.element.find('.modal-title').html(), modal.element.find('.modal-body').html()]).toEqual([
    '<b>A</b>B',
    '<p>Text</p>',
  ]);
  pressEscape();
  expect(modal.close()).toBe(true);
  runFrames(11);
  expect(heard).toEqual(['beforeopen', 'open', 'afteropen', ['close', true], 'afterclose', 'beforedestroy']);
  expect([modalManager.modals, controlOf(body, 'modal'), body.attr('class') || '']).toEqual([
    [],
    undefined,
    '',
  ]);
  expect($('.modal')).toHaveLength(0);
});

// The button row has to move out of the body to stand beside it. The rounds then cancel through a
// `span` inside the button and accept with the other one, giving true and then false, so the first
// answer must not survive into the second opening.
test('a dialog of the page is brought into shape, opens from its trigger, and starts afresh each time', () => {
  const trigger = $('<button data-modal="job">').appendTo(body);
  const dialog = inPage(
    '<div class="modal-buttonset"><button class="btn-cancel"><span>No</span></button><button>Yes</button></div>',
  ).modal();
  expect([...dialog.children().children()].map((each) => each.className || each.localName)).toEqual([
    'modal-header',
    'hr',
    'modal-body-wrapper',
    'modal-buttonset',
  ]);
  const heard = heardOn(dialog, 'close');
  for (const label of ['.btn-cancel span', 'button:not(.btn-cancel)']) {
    trigger.trigger('click');
    // A closing switches off the validation of the fields, and the next opening has to switch it
    // on again.
    expect(dialog.find('.disable-validation')).toHaveLength(0);
    dialog.find(label).trigger('click');
    runFrames(11);
  }
  expect([heard, document.activeElement]).toEqual([
    [
      ['close', true],
      ['close', false],
    ],
    trigger[0],
  ]);
  trigger.trigger('click');
  // The plugin looks for the nearest `.modal` around its element, so the call on the field closes
  // the dialog that the field stands in.
  dialog.find('input').modal('close');
  expect(dialog.hasClass('is-visible')).toBe(false);
});

// With no settings the same control is updated and opened again for each job. With an immediate
// trigger, the update itself opens the dialog, and the control is destroyed after a closing, so
// the next job arrives while the last one fades.
test.each<[string, Given<ModalSettings>]>([
  ['opened again by the page', {}],
  ['opened for the next one while it fades', { trigger: 'immediate' }],
])('a dialog of the page, %s, saves and names the job that it is opened for', (_name, given) => {
  const saved: string[] = [];
  const dialog = inPage('').initialize(); // which has made the control without settings
  // The heading is added after the control has been made, so the title of the first job can only
  // be drawn if the heading is looked up later than that.
  dialog.find('.modal-header').append('<h1 class="modal-title">');
  const jobs = ['A', 'B', 'C'];
  // The handler closes the dialog and asks for the next job in the same click, before a frame has
  // run. After "C", `shift` gives undefined and the chain ends.
  const openNext = () => {
    const job = jobs.shift();
    const click: ModalButton['click'] = (_event, modal) => {
      saved.push(`${job} ${dialog.find('.modal-title').text()}`);
      modal.close();
      openNext();
    };
    if (job)
      dialog.modal({ ...given, title: `Job ${job}`, buttons: [{ text: 'Save', click }] }).modal('open');
  };
  openNext();
  for (let i = 0; i < 3; i++) {
    runFrames(4);
    const save = $('.modal.is-visible .modal-buttonset button');
    // A button left over from the job before would make this two, and the click would save both
    // jobs.
    expect(save).toHaveLength(1);
    save.trigger('click');
  }
  expect(saved).toEqual(['A Job A', 'B Job B', 'C Job C']);
});

// The toast takes the first Escape. The second belongs to a text composition, which only the
// native event can tell through `isComposing`, and must be left alone. The third closes the
// dialog.
test('one Escape closes one thing: a toast first, and nothing when it ends a composition', () => {
  const modal = opened({ content: 'Text' });
  body.toast({ title: 'Saved' });
  pressEscape();
  expect(modal.visible).toBe(true);
  const ending = new KeyboardEvent('keydown', { key: 'Escape', bubbles: true, isComposing: true });
  modal.element[0]?.dispatchEvent(ending);
  expect(modal.visible).toBe(true);
  pressEscape();
  expect(modal.visible).toBe(false);
  runFrames(11);
  // By now no dialog is left. The plugin ignores an operation on a body without one; making a
  // dialog of the body here could hide the page.
  body.modal('close');
  expect(body.css('display')).not.toBe('none');
});

// Made in the order a, b, c but opened as c, a, b, so only the order of opening can explain the
// result: b shows first, then a, then c.
test('Escape closes the dialog that shows, and the one opened before it comes up, whichever the page had first', () => {
  const dialogs = ['a', 'b', 'c'].map((id) =>
    opened({}, $(`<div class="modal" id="${id}"><div class="modal-content"></div></div>`).appendTo(body)),
  );
  const [a, b, c] = dialogs;
  for (const each of [c, a, b]) {
    each?.open();
    runFrames(4);
  }
  // A covered dialog stays visible, so `active` is what tells which one is in front.
  const shown = () => dialogs.filter(({ active }) => active).map(({ id }) => id);
  const order = [shown()];
  for (let i = 0; i < 2; i++) {
    pressEscape();
    runFrames(11);
    order.push(shown());
  }
  expect(order).toEqual([['b'], ['a'], ['c']]);
});

// Both presses are native events from the same element, once inside the panel and once on the
// trigger. The first may close only the popdown; the second, with the popdown closed, has to reach
// the dialog.
test.each(['panel', 'trigger'] as const)(
  'one Escape closes a popdown, from its %s, and leaves the dialog',
  (place) => {
    const markup = '<button>Meter</button><div class="popdown"><input></div>';
    const modal = opened({ trigger: 'immediate' }, inPage(markup));
    const popdown = new Popdown(modal.element.find('button'));
    popdown.open();
    runFrames(20);
    const target = place === 'panel' ? popdown.popdown.find('input') : popdown.trigger;
    const press = () =>
      target[0]?.dispatchEvent(new KeyboardEvent('keydown', { key: 'Escape', bubbles: true }));
    press();
    runFrames(20);
    expect([popdown.isOpen(), modal.visible]).toEqual([false, true]);
    press();
    expect(modal.visible).toBe(false);
  },
);

// `one` refuses the first opening only, so the `open` that follows succeeds. `destroy` marks the
// dialog as cancelled before it asks to close, and the refusal has to take that mark back, or a
// later closing would report discarded input.
test('refusals keep a dialog hidden or open, also against `destroy`', () => {
  const dialog = inPage('').one('beforeopen', () => false);
  const modal = opened({ trigger: 'immediate' }, dialog);
  expect(modal.visible).toBe(false);
  modal.open();
  dialog.on('beforeclose', () => false);
  pressEscape();
  modal.destroy();
  expect([modal.visible, modal.isCancelled]).toEqual([true, false]);
  dialog.off('beforeclose');
  modal.close();
  runFrames(11);
  expect(controlOf(dialog, 'modal')).toBeUndefined();
});

// The listener answers with a promise, and the dialog has to stay up until it resolves. One turn
// of the microtask queue must be enough for the decision to take effect.
test.each([
  [true, false],
  [false, true],
])('a dialog stays until it is known whether it may close: %s', async (mayClose, isVisible) => {
  const modal = opened({ content: 'Typed' });
  const closed = vi.fn();
  modal.element
    .one('beforeclose', () => Promise.resolve(mayClose))
    .on('close', (_event, isCancelled) => closed(isCancelled));
  pressEscape();
  expect(modal.visible).toBe(true);
  await Promise.resolve();
  expect([modal.visible, closed.mock.calls]).toEqual([isVisible, mayClose ? [[true]] : []]);
  // The question was bound with `one`, so after a refusal this closing is no longer asked about.
  // After a consent it merely ends the fading.
  modal.destroy();
  runFrames(11);
});

// `close` has already hidden the upper dialog, so `destroy` finds a fading to finish rather than a
// dialog to close. `afterclose` must come exactly once, and the lower dialog must become active.
test('destroying a dialog that is fading still ends its closing, and wakes the one below', () => {
  const lower = opened({ content: 'lower' });
  const upper = opened({ content: 'upper' });
  expect([lower.isOnTop, upper.isOnTop]).toEqual([false, true]);
  const heard = heardOn(upper.element, 'afterclose');
  upper.close();
  upper.destroy();
  runFrames(11);
  expect([heard, lower.active, modalManager.modals]).toEqual([['afterclose'], true, [lower]]);
});

// The page removes the element while its closing still runs. Giving the dialog back to its former
// place at the end must not bring it into the page again.
test('an open dialog that the page destroys and removes stays out', () => {
  const dialog = inPage('').modal().modal('open');
  runFrames(4);
  dialog.destroy().remove();
  runFrames(11);
  expect($('#job')).toHaveLength(0);
});

// The whole chain runs before the first frame. As the first dialog was never on the screen,
// `destroy` finishes its closing at once; if it faded instead, its `afterclose` would reach the
// listener of the second control on the same element.
test('a dialog that is ended as it opens, and opened again, does not hear that it has closed', () => {
  const dialog = inPage('').modal().modal('open').modal('destroy').modal().modal('open');
  const heard = heardOn(dialog, 'afterclose');
  runFrames(11);
  expect([controlOf(dialog, 'modal')?.visible, heard]).toEqual([true, []]);
});

// Two buttons share the row at 50% each, and take their ids from the given `data-id`, as in
// `job-cancel` and `job-primary`. The callback runs with the dialog's element as `this` and the
// control as its second argument.
test('a button with a callback leaves the closing to it, and none closes over an open menu', () => {
  const click = vi.fn();
  const content = $('<div><button class="btn-menu"></button><ul class="popupmenu"></ul></div>');
  const attributes = [{ name: 'data-id', value: 'job' }];
  const modal = opened({
    content,
    attributes,
    buttons: [{ text: 'Cancel' }, { text: 'Save', isDefault: true, click }],
  });
  const buttons = modal.buttonsetElem.children();
  expect([...buttons].map((each) => [each.style.width, each.dataset.id])).toEqual([
    ['50%', 'job-cancel'],
    ['50%', 'job-primary'],
  ]);
  buttons.last().trigger('click');
  expect([click.mock.contexts[0], click.mock.calls[0]?.[1]]).toEqual([modal.element[0], modal]);
  // While this menu is open it counts among `openSubComponents`, so even the button without a
  // callback may not close the dialog. It is destroyed below to let the closing through.
  controlOf(content.children('button').popupmenu(), 'popupmenu')?.open();
  buttons.first().trigger('click');
  expect(modal.visible).toBe(true);
  controlOf(content.children('button'), 'popupmenu')?.destroy();

  // The same content, shown again by a new control.
  modal.close();
  const again = opened({ content, buttons: [{ text: 'Done' }] });
  // The content still stands in its dialog, so the new control takes over that element and retires
  // the former one. The manager must then hold the new control alone, and the old buttons must be
  // gone.
  expect([again.element[0], again.buttonsetElem.text(), modalManager.modals]).toEqual([
    modal.element[0],
    'Done',
    [again],
  ]);
});

// Only the primary button means that the input is kept. The others, the page's clearing included,
// report true. The event is expected without running a frame, so it has to be raised during the
// call.
test.each<[string, (modal: Modal) => unknown, boolean]>([
  ['its "OK"', ({ element }) => element.find('.btn-modal-primary').trigger('click'), false],
  ['its cancel button', ({ element }) => element.find('.btn-cancel').trigger('click'), true],
  ['its X', ({ element }) => element.find('.btn-close').trigger('click'), true],
  ['a page that goes', () => modalManager.destroyAll(), true],
])('closed by %s, a dialog says whether what stands in it is discarded', (_name, close, isCancelled) => {
  const heard = heardOn(body, 'close');
  const buttons = [
    { text: 'Cancel', cssClass: 'btn-cancel' },
    { text: 'OK', isDefault: true },
  ];
  close(opened({ content: '<input value="5">', showCloseBtn: true, buttons }));
  expect(heard).toEqual([['close', isCancelled]]);
});

// The button's callback does nothing, so the page's later call is read as the answer to that
// press: Save keeps the input even under `destroy`, which would otherwise discard it, and Cancel
// discards it even under a plain `close`. Pressing into the field in between withdraws the Cancel.
test.each<[string, string, (modal: Modal) => unknown, boolean]>([
  ['by `destroy`, after Save', 'Save', (modal) => modal.destroy(), false],
  ['after a Cancel that was asked about', 'Cancel', (modal) => modal.close(), true],
  [
    'after a Cancel that was thought better of',
    'Cancel',
    (modal) => {
      modal.element.find('input').trigger('pointerdown');
      modal.close();
    },
    false,
  ],
])(
  'closed by the page %s, a dialog says whether what stands in it is discarded',
  (_name, text, end, isCancelled) => {
    const heard = heardOn(body, 'close');
    const modal = opened({ content: '<input>', buttons: [{ text, click: () => {} }] });
    modal.element.find('button').trigger('click');
    end(modal);
    expect(heard).toEqual([['close', isCancelled]]);
  },
);

// `findTriggers` ran before these buttons existed. A capturing listener on the document sees the
// native click before the button does, so `stopPropagation` on the button comes too late to hide
// it. The second round replaces the list with two rows, whose last button is again unknown.
test('buttons that came after their dialog open it, also in a list that keeps its clicks to itself', () => {
  const list = $('<main>').appendTo(body);
  const dialog = inPage('').modal();
  for (const rows of [1, 2]) {
    list.html('<button data-modal="job">Edit</button>'.repeat(rows));
    const last = list
      .children()
      .last()
      .on('click', (event) => event.stopPropagation());
    // `click()` does not move the focus, so it is set by hand to have something to give back.
    last[0]?.focus();
    last[0]?.click();
    expect(dialog.hasClass('is-visible')).toBe(true);
    dialog.modal('close');
    runFrames(11);
    expect(document.activeElement).toBe(last[0]);
  }
});

test('Escape ends the waiting for a source that does not answer, and nothing else', () => {
  const lower = opened({ content: 'lower' });
  const source = vi.fn<ModalSource>();
  opened({ beforeShow: source });
  expect($('.modal-busy')).toHaveLength(2);
  pressEscape();
  // The entries are evaluated from left to right: the late answer is given before the dialogs are
  // counted, so the final 1 also shows that it has opened nothing.
  expect([
    $('.modal-busy').length,
    lower.visible,
    source.mock.calls[0]?.[0]('late'),
    $('.modal').length,
  ]).toEqual([0, true, false, 1]);
});

// The first two clicks may ask the source only once. Each round pops one answer for them and one
// for the click after Escape; a second question would leave an answer behind, and the length would
// not be 0.
test('a dialog of the page asks its source at each press, also after Escape has ended the waiting', () => {
  const trigger = $('<button data-modal="job">').appendTo(body);
  const answers: Parameters<ModalSource>[0][] = [];
  const dialog = inPage('').modal();
  // The source is handed to a control that exists already. Given at creation, it would have made
  // the trigger immediate and been asked at once.
  dialog.modal({ beforeShow: (respond) => void answers.push(respond) });
  for (const text of ['first', 'second', 'third']) {
    trigger.trigger('click').trigger('click');
    pressEscape();
    answers.pop()?.('late');
    expect(dialog.hasClass('is-visible')).toBe(false);
    trigger.trigger('click');
    answers.pop()?.(text);
    expect([answers.length, dialog.is('.is-visible'), dialog.find('.modal-body').text()]).toEqual([
      0,
      true,
      text,
    ]);
    pressEscape();
    runFrames(11);
  }
});

test('a source is waited for, and its content opens the dialog', () => {
  // Stands in until the source is called and hands over the real function.
  let respond: Parameters<ModalSource>[0] = () => false;
  const modal = opened({
    beforeShow: (given) => {
      respond = given;
    },
  });
  // Answering false ends the waiting without opening the dialog, and the same function must still
  // accept content afterwards.
  expect([respond(false), modal.visible, $('.busy-indicator').length]).toEqual([false, false, 0]);
  respond('<p>Rows</p>');
  expect([modal.visible, modal.element.text(), $('.busy-indicator').length]).toEqual([true, 'Rows', 0]);
});

// The button aligned left goes to the first section and the rest to the button set, in the order
// given: label and field, separator, then the primary button. `validate: false` shows as the class
// `no-validation`.
test('an action panel gets its buttons into its toolbar', () => {
  const toolbar =
    '<div class="flex-toolbar"><div class="toolbar-section"></div><div class="toolbar-section buttonset"></div></div>';
  const panel = inPage('', 'contextual-action-panel');
  panel.find('.modal-header').html(toolbar);
  const buttons = [
    { text: 'Back', align: 'left', icon: '#icon-close' },
    { type: 'input', text: 'Find', id: 'find' },
    { cssClass: 'separator' },
    { text: 'Save', isDefault: true, validate: false },
  ] as const;
  opened({ buttons, useFlexToolbar: true }, panel);
  const parts = [
    '.toolbar-section:first-child > .btn-modal > .icon-close',
    '.buttonset > label[for="find"] + .searchfield + .separator + .btn-modal-primary.no-validation',
  ];
  expect(parts.map((selector) => panel.find(selector).length)).toEqual([1, 1]);
});

// In a window 1000 px high the body is limited to 720 px and the grid inside it to 540 px. A width
// of 766 lies below the tablet breakpoint and fills the window, while 767 with the default
// breakpoint does not. `true` is not among the accepted values, hence the cast, and does not lead
// to full size even at 390.
test.each<[Given<ModalSettings>, number, string]>([
  [{}, 1280, '720px'],
  [{ fullsize: 'responsive' }, 767, '720px'],
  [{ fullsize: 'responsive', breakpoint: 'tablet' }, 766, ''],
  [{ fullsize: true as never }, 390, '720px'],
])('with %o, a window %i px wide leaves the body "%s"', (settings, width, height) => {
  vi.stubGlobal('innerWidth', width).stubGlobal('innerHeight', 1000);
  const grid =
    '<div class="toolbar"></div><div class="datagrid-container"><div class="datagrid-wrapper"></div></div><div class="pager-toolbar"></div>';
  const { element } = opened({ ...settings, content: grid, cssClass: 'lookup-modal' });
  const heights = [...element.find('.modal-body-wrapper, .datagrid-wrapper')].map(
    (each) => each.style.maxHeight,
  );
  expect([heights, element.is('.display-fullsize')]).toEqual([[height, height && '540px'], !height]);
});

test('Escape closes only the upper message, which then goes and hands the focus on', () => {
  const field = $('<input>').appendTo(body);
  body.message({ message: 'lower' });
  const upper = new Message(body, {
    title: '<i>Note</i>',
    allowedTags: '',
    status: 'error',
    width: 400,
    returnFocus: field,
  });
  runFrames(4);
  expect([upper.title.is('.is-error:has(svg):not(:has(i))'), upper.message[0]?.style.width]).toEqual([
    true,
    '400px',
  ]);
  // Bound after the opening, so it counts only the focus that is handed back.
  const focused = vi.fn();
  field[0]?.addEventListener('focus', focused);
  pressEscape();
  runFrames(11);
  expect([$('.modal').text(), focused.mock.calls.length]).toEqual(['Message Titlelower', 1]);
});

// The refusal holds for one closing, so the first press on the X leaves the message up and the
// second takes it away. The paragraph loses its `hidden` class while it is shown, and must be back
// in its section with that class at the end.
test('a message shows its host, asks it before closing, and gives it back', () => {
  const host = $('<section><p class="hidden">Details</p></section>').appendTo(body).children();
  const heard = heardOn(host, 'beforeopen open');
  host.one('beforeclose', () => false).message({ showCloseBtn: true });
  runFrames(4);
  for (const shown of [1, 0]) {
    $('.btn-close').trigger('click');
    runFrames(11);
    expect($('.modal.is-visible p:not(.hidden)')).toHaveLength(shown);
  }
  expect([heard, $('section > p.hidden').length, $('.modal').length]).toEqual([['beforeopen', 'open'], 1, 0]);
});

// Each press closes the message and, for the first two, asks again with the same host before the
// old one has faded. The old closing must not carry the field back while the new message shows it.
// The fourth round finds no button, so `tries` stays at 3.
test('a question that its own button asks again keeps its field, and gives it back at the end', () => {
  const host = $('<section><p class="hidden"><input></p></section>').appendTo(body).children();
  let tries = 0;
  const ask = () =>
    host.message({
      buttons: [
        {
          text: 'OK',
          click: (_event, modal) => {
            modal.close();
            if (++tries < 3) ask();
          },
        },
      ],
    });
  ask();
  for (const shown of [1, 1, 1, 0]) {
    runFrames(11);
    expect($('.modal.is-visible p:not(.hidden) input')).toHaveLength(shown);
    $('.modal.is-visible button').trigger('click');
  }
  expect([tries, $('section > p.hidden input').length, $('.modal').length]).toEqual([3, 1, 0]);
});

test('each about box is opened by its own host, whose attributes win', () => {
  const hosts = $(
    '<button data-version="2.0" data-device-specs="false" data-use-default=""></button><button></button>',
  ).appendTo(body);
  const [first, second] = [...hosts].map(
    (host) => new About(host, { productName: 'Van', content: 'Notes', copyrightYear: 2031 }),
  );
  hosts.first().trigger('open');
  expect([...$('.modal.is-visible .modal-body > *')].map((each) => each.textContent)).toEqual([
    'Van 2.0',
    'Notes',
  ]);
  expect(second?.modal.text()).toMatch(/VanNotesCopyright © 2031.*Locale: en-US/);
  first?.buttons.trigger('click');
  expect($('.modal.is-visible')).toHaveLength(0);

  // A box made on the body goes with its closing, and may leave neither its control nor a
  // `data-modal` attribute there.
  body.about();
  runFrames(4);
  pressEscape();
  runFrames(11);
  expect([controlOf(body, 'about'), body.attr('data-modal')]).toEqual([undefined, undefined]);
});

// The order of the checks matters: the Opera text also names Chrome and Safari. Safari's number is
// taken from `Version/17.2` and not from `Safari/605.1`, and only the major part is kept.
test.each([
  ['Mozilla/5.0 (Trident/7.0; rv:11.0)', 'IE 11'],
  ['Chrome/120.0 Safari/537.36 OPR/106.0', 'Opera 106'],
  ['Version/17.2 Safari/605.1', 'Safari 17'],
  ['Firefox/121.0', 'Firefox 121'],
])('the browser "%s" is %s', (userAgent, name) => {
  expect(browserName({ userAgent, appName: '', appVersion: '' })).toBe(name);
});

// An immediate dialog is destroyed after it closes, so the second round makes a new control from
// the markup that the first gave back. The row must come through that with its one button, neither
// lost nor doubled.
test("a dialog of the page's markup has its own buttons at each opening", () => {
  inPage('').find('.modal-content').append('<div class="modal-buttonset"><button>Save</button></div>');
  for (const _opening of [1, 2]) {
    const dialog = $('#job').modal({ trigger: 'immediate' });
    runFrames(4);
    expect(dialog.find('.modal-buttonset').text()).toBe('Save');
    pressEscape();
    runFrames(11);
  }
});
