/*
 * Tests the modal dialog in a browser with real keys, clicks and layout: where the focus goes,
 * when the primary button can be pressed, and what has been saved or told by then. Many tests
 * build their page with `dialogOf`, open the dialog from its trigger and look at what Save has
 * recorded. Focus and closing may come later than the key that causes them, so the tests poll for
 * them before the next step. Lists, menus, tabs and tables take part, because a dialog has to
 * share keys and focus with them.
 */
import $ from 'jquery';
import { afterEach, describe, expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { controlOf } from '../../core/Control';
import { copyToClipboard } from '../../core/clipboard';
import '../../css/index.css';
import '../../datagrid/Datagrid';
import '../../fields/dropdown/Dropdown';
import '../../lists/listview/ListView';
import '../../lists/tabs/Tabs';
import '../../locale/english';
import '../../page/findComponents';
import { modalManager } from '../../page/modalManager';
import { addMessage } from '../../validation/messages/messages';
import { setPrimaryBtn } from '../../validation/primaryButton';
import { type RuleDone, Validation } from '../../validation/Validation';
import type { RuleRun } from '../../validation/validate';
import '../message/Message';
import '../popupmenu/PopupMenu';
import { Modal, type ModalButton } from './Modal';

/**
 * An element without an id gives an empty string, so what a test waits for needs an id of its own.
 */
const focused = () => document.activeElement?.id;
/**
 * Asks again until the focus has arrived. The result has to be awaited, or the test would press
 * its next key too early.
 */
const focusComesTo = (id: string) => expect.poll(focused).toBe(id);

/**
 * Builds a page with a trigger, a button behind it and a closed dialog around the given fields.
 * The trigger names the dialog's id in `data-modal`. Each press of Save that gets through adds the
 * value of `#reason` to `saved`; without such a field it adds undefined.
 */
function dialogOf(fields: string) {
  const saved: unknown[] = [];
  $('<main><button id="trigger" data-modal="defer">Defer</button><button>Behind</button></main>').appendTo(
    'body',
  );
  const dialog = $(`<div class="modal" id="defer"><div class="modal-content">
    <div class="modal-header"><h1 class="modal-title">Defer</h1></div><div class="modal-body">${fields}</div></div></div>`);
  const modal: Modal = new Modal(dialog.appendTo('body'), {
    buttons: [
      { text: 'Cancel', id: 'cancel' },
      {
        text: 'Save',
        id: 'save',
        isDefault: true,
        // `push` returns the new length, which is at least 1, so the dialog closes even if the
        // saved value is empty.
        click: () => saved.push($('#reason').val()) && modal.close(),
      },
    ],
  });
  // With the focus on the trigger, Enter opens the dialog, and the trigger is where the focus
  // should return.
  $('#trigger')[0]?.focus();
  return { modal, saved };
}
afterEach(() => {
  // The dialogs end first, while their elements still stand in the page. Then the rest goes too,
  // because ids such as `reason` are used again and a leftover would be found before the new one.
  modalManager.destroyAll();
  $('main, .modal').destroy().remove();
});

test('by keyboard: Tab goes round, Enter saves only what is valid, and the focus goes back', async () => {
  const { modal, saved } = dialogOf(
    '<div class="field"><input id="reason" data-validate="required email"><input hidden></div>',
  );
  await userEvent.keyboard('{Enter}');
  await expect.element(modal.element[0] as HTMLElement).toHaveAccessibleName('Defer');
  const stops = [focused()];
  // The round has two stops while the required field is empty. From `reason`, forward gives
  // `cancel`, forward `reason`, back `cancel` and forward `reason` again; the hidden input is
  // passed over.
  for (const keys of ['{Tab}', '{Tab}', '{Shift>}{Tab}{/Shift}', '{Tab}']) {
    await userEvent.keyboard(keys);
    stops.push(focused());
  }
  expect(stops).toEqual(['reason', 'cancel', 'reason', 'cancel', 'reason']); // Save is disabled

  // `berg` is filled in but is no address, so Enter shows the message and saves nothing. The next
  // keys go on in the same field, and both parts together make a valid address.
  await userEvent.keyboard('berg{Enter}');
  expect([saved, $('.error-message p').text()]).toEqual([[], 'This is not an email address']);
  await userEvent.keyboard('@example.com{Enter}');
  expect(saved).toEqual(['berg@example.com']);
  await focusComesTo('trigger');
});

test('Save validates what was just typed, and takes what stands in the dialog at each opening', async () => {
  const saved: unknown[] = [];
  // The second round makes a new dialog with the same ids, which shows that the checks belong to
  // the field that stands there now and not to the one before.
  for (const value of ['a@b.com', 'c@d.com']) {
    const modal: Modal = new Modal($('body'), {
      content: '<div class="field"><input id="mail" data-validate="email"></div>',
      buttons: [
        { text: 'Save', isDefault: true, click: () => saved.push($('#mail').val()) && modal.close() },
      ],
    });
    const save = page.getByRole('button', { name: 'Save' });
    await focusComesTo('mail');
    await userEvent.keyboard('berg');
    // At once: a moment later the field has disabled the button.
    (save.element() as HTMLElement).click();
    expect($('.error-message p').text()).toBe('This is not an email address');
    // Selects the whole text, so that the next keys replace `berg` instead of following it.
    $('#mail').trigger('focus').trigger('select');
    await userEvent.keyboard(value);
    await userEvent.click(save);
    // The next round may start only when this dialog has left the page; otherwise two fields would
    // share the id `mail`.
    await expect.poll(() => $('.modal').length).toBe(0);
  }
  expect(saved).toEqual(['a@b.com', 'c@d.com']);
});

test('advice leaves Save enabled, an error does not, even as a tooltip', () => {
  const { modal } = dialogOf('<div class="field"><input data-validate="required" value="1"></div>');
  modal.open();
  const [field, save] = [modal.element.find('input'), $('#save')];
  // The field holds a 1, so `required` is met and only the added messages count. The info comes
  // first and leaves the button enabled; the error joins it and disables the button.
  const states = (['info', 'error'] as const).map((type) => {
    addMessage(field, { message: type, type }, type === 'info');
    setPrimaryBtn(modal.element, save);
    return save.prop('disabled');
  });
  expect(states).toEqual([false, true]);
});

describe('"Save"', () => {
  const field = (rest: string) => `<div class="field"><label>Hours <input ${rest}></label></div>`;
  const HOURS = field('id="hours" data-validate="required"');
  const save = () => page.getByRole('button', { name: 'Save' });
  // The entry is spread last, so a test can put its own `click` over the empty one or add
  // `disabled: true`.
  const open = (content: string | JQuery, entry: Partial<ModalButton> = {}) =>
    new Modal($('body'), { content, buttons: [{ text: 'Save', isDefault: true, click() {}, ...entry }] });
  // Replaces what the field holds, where typed keys would be added to it.
  const fill = (selector: string, value: string) =>
    userEvent.fill(document.querySelector(selector) as HTMLElement, value);
  /** Until what was typed has been judged. */
  const aMoment = () => new Promise((resolve) => setTimeout(resolve, 400));

  test('judges the fields of the page anew at each opening', async () => {
    // `form` is the field inside `main`, not `main` itself. The dialog borrows it and gives it
    // back, so both rounds work on the same element.
    const form = $(`<main>${field('id="mail" data-validate="required email"')}</main>`)
      .appendTo('body')
      .children();
    for (const entered of ['berg', 'thal']) {
      const modal = open(form);
      await focusComesTo('mail');
      // In the second round this shows that the message about `berg` has not come along with the
      // field.
      expect($('.error-message').length).toBe(0);
      await fill('#mail', entered);
      await aMoment();
      expect($('.error-message p').text()).toBe('This is not an email address');
      modal.close();
      // The field must be home before the next dialog borrows it, or its noted place would be in a
      // dialog that is about to go.
      await expect.poll(() => form.parent().is('main')).toBe(true);
      // Setting the value by code sends no event, so nothing judges the empty field before the
      // next opening.
      $('#mail').val('');
    }
  });
  test('stays disabled while the page wants it so, as while it saves', async () => {
    // The handler disables the button itself, as a page does that wants no second press while it
    // saves.
    const click = vi.fn(({ currentTarget }: JQuery.TriggeredEvent) =>
      $(currentTarget).prop('disabled', true),
    );
    open(HOURS, { click });
    await fill('#hours', '5');
    await userEvent.click(save());
    await aMoment();
    // Leads the field from valid through empty back to valid. Without the page's wish, the last
    // step would enable the button again.
    $('#hours').val('').trigger('input').val('6').trigger('change');
    await aMoment();
    expect((save().element() as HTMLButtonElement).disabled).toBe(true);
    expect(click).toHaveBeenCalledOnce();
  });
  test('can be pressed for the next job after the page has disabled it while it saved', async () => {
    const saved: unknown[] = [];
    const dialog = $(
      `<div class="modal"><div class="modal-content"><div class="modal-body">${HOURS}</div></div></div>`,
    );
    const modal: Modal = new Modal(dialog.appendTo('body'), {
      buttons: [
        {
          text: 'Save',
          isDefault: true,
          click: ({ currentTarget }) => {
            $(currentTarget).disable();
            saved.push($('#hours').val());
            modal.close();
          },
        },
      ],
    });
    // Opens one and the same dialog twice. The first press disables Save, and the second opening
    // has to offer it again.
    for (const hours of ['5', '7']) {
      modal.open();
      await fill('#hours', hours);
      await userEvent.click(save());
      // Waits until the closing is complete, because opening while the dialog still fades is the
      // other case, tested below.
      await expect.poll(() => modal.finishClosing).toBeUndefined();
    }
    expect(saved).toEqual(['5', '7']);

    // The page may not offer it for the next one, and says so while the dialog still fades.
    modal.open();
    modal.close();
    // Disabled between closing and opening, so this is a decision about the next job and not a
    // remainder of the last press. The opening must leave it alone.
    modal.element.find('.btn-modal-primary').disable();
    modal.open();
    expect(modal.element.find('.btn-modal-primary').prop('disabled')).toBe(true);
  });
  test('that the page offers disabled stays so', async () => {
    // The required field is already filled, so validation alone would enable the button.
    open(field('data-validate="required" value="5"'), { disabled: true });
    await aMoment();
    await expect.element(save()).toBeDisabled();
  });
  test('waits for no field that the page has hidden, but for one that it has added', async () => {
    // Both fields are required and empty: the input has no value, and the select has just an
    // option without text.
    open(
      `${HOURS}<div class="field"><select data-validate="required"><option></select></div><p id="more"></p>`,
    );
    await expect.element(save()).toBeDisabled();
    // `hide` sends no event, so the dialog has to notice by itself that these fields no longer
    // count.
    $('.field').hide();
    await expect.element(save()).toBeEnabled();
    // The field arrives while the dialog is open, required and empty, so Save has to wait again
    // until `Seal` stands in it.
    $('#more').append(field('id="part" data-validate="required"'));
    await expect.element(save()).toBeDisabled();
    await fill('#part', 'Seal');
    await expect.element(save()).toBeEnabled();
  });
  // The id serves the panel, to which the tab's link points, and with a suffix its field: `mail`
  // gives `#mail` and `#mail-field`.
  const panel = (id: string, rest: string) =>
    `<div id="${id}" class="tab-panel">${field(`id="${id}-field" ${rest}`)}</div>`;
  test('waits for what stands in a tab that does not show, unless the page has hidden that tab', async () => {
    open(`<div class="tab-container" id="tabs"><ul class="tab-list">
      <li class="tab"><a href="#mail">Mail</a></li><li class="tab"><a href="#notes">Notes</a></li></ul></div>
      <div class="tab-panel-container">${panel('mail', 'data-validate="email"')}${panel('notes', 'data-validate="required"')}</div>`);
    $('#tabs').tabs();
    await fill('#mail-field', 'no mail');
    await expect.poll(() => $('.error-message').length).toBe(1); // its mark moves the next tab
    await userEvent.click(document.querySelector('[href="#notes"]') as HTMLElement);
    await fill('#notes-field', 'None');
    // The notes are filled in by now. What keeps Save disabled is the wrong address in the panel
    // that no longer shows.
    await aMoment();
    await expect.element(save()).toBeDisabled();
    // Hides the tab and not its panel. The field in the panel then stops counting, though its
    // value is still wrong.
    $('[href="#mail"]').parent().addClass('hidden');
    await expect.element(save()).toBeEnabled();
  });
  test('waits for what stands in a tab that is chosen from a menu', async () => {
    open(`<div class="tab-container" id="tabs"><ul class="tab-list"><li class="tab"><a href="#mail">Mail</a></li>
      <li class="tab has-popupmenu"><a href="#">More</a><ul class="popupmenu"><li><a href="#notes">Notes</a></li></ul></li></ul></div>
      <div class="tab-panel-container">${panel('mail', '')}${panel('notes', 'data-validate="required"')}</div>`);
    $('#tabs').tabs();
    await expect.element(save()).toBeDisabled();
    // Fills the field without choosing its tab from the menu, so it is judged while its panel does
    // not show.
    $('#notes-field').val('None').trigger('change');
    await expect.element(save()).toBeEnabled();
  });
  test('waits no longer for a field that is not required any more', async () => {
    open(field('id="mail" data-validate="required email"'));
    await expect.element(save()).toBeDisabled();
    // Brings up the message on purpose, so that the test can see it go together with the rule.
    $('#mail').validateField();
    expect($('.error-message p').text()).toBe('Required');
    // The empty field now has just the email rule, which an empty value passes. The message from
    // the dropped rule has to disappear as well, without a new entry.
    $('#mail').attr('data-validate', 'email');
    await expect.element(save()).toBeEnabled();
    expect($('.error-message')).toHaveLength(0);
  });
  // A rule that asks a server.
  Validation.rules.stocked = {
    message: 'Not in stock',
    type: 'error',
    async: true,
    // Answers after 100 ms, and hands back the run it was asked for. Each value but `Bolt` passes.
    // The answer comes well within the 400 ms of `aMoment`, so one such wait covers it.
    check: (value, _field, done, deferred) =>
      setTimeout(() => (done as RuleDone)(value !== 'Bolt', true, 'stocked', deferred as RuleRun), 100),
  };
  test('waits for a rule that asks a server, and is given up with the dialog', async () => {
    const sent: unknown[] = [];
    const modal = open(field('id="item" value="Seal" data-validate="stocked"'), {
      click: () => sent.push($('#item').val()),
    });
    await aMoment();
    for (const item of ['Ring', 'Bolt']) {
      await fill('#item', item);
      // Pressed right after the entry, before the rule can have answered, so the press has to wait
      // for it. `Ring` passes and is sent; `Bolt` is refused and is not.
      (save().element() as HTMLElement).click();
      await aMoment();
    }
    expect(sent).toEqual(['Ring']);
    await fill('#item', 'Seal');
    await expect.element(save()).toBeEnabled();
    (save().element() as HTMLElement).click();
    // Closes directly after the press. An answer that comes later must not run `click` any more,
    // so `sent` still holds just `Ring`.
    modal.close();
    await aMoment();
    expect(sent).toEqual(['Ring']);
  });
  test("runs the page's own handler once a server has answered, and not for what it refuses", async () => {
    const sent: unknown[] = [];
    const dialog = $(`<div class="modal"><div class="modal-content">
      <div class="modal-body">${field('id="item" value="Seal" data-validate="stocked"')}</div>
      <div class="modal-buttonset"><button class="btn-modal-primary">Save</button></div></div></div>`);
    // Bound before the dialog is made and not through its `buttons`, so the dialog has to hold
    // back a handler that was there first.
    dialog.find('button').on('click', () => sent.push($('#item').val()));
    const modal = new Modal(dialog.appendTo('body'));
    for (const item of ['Ring', 'Bolt']) {
      modal.open();
      await fill('#item', item);
      (save().element() as HTMLElement).click();
      await aMoment();
    }
    expect([sent, modal.visible]).toEqual([['Ring'], true]);
  });
  test('runs what its markup says once, also if a rule asks a server', async () => {
    const modal = new Modal(
      $(`<div class="modal"><div class="modal-content">
        <div class="modal-body">${field('id="item" value="Seal" data-validate="stocked"')}</div><div class="modal-buttonset">
        <button class="btn-modal-primary" onclick="this.value += 'saved'">Save</button></div></div></div>`).appendTo(
        'body',
      ),
    );
    modal.open();
    (save().element() as HTMLElement).click();
    await aMoment();
    // Each run adds `saved` to the button's value, so a second run would show as `savedsaved`.
    expect(modal.element.find('button').val()).toBe('saved');
  });
  test('sends a corrected value after the page has refused the one before', async () => {
    const sent: unknown[] = [];
    const click = () => {
      sent.push($('#hours').val());
      // Refuses the first two values: the length is 1 after `25` and 2 after `24`, and at `5` it
      // is 3, so no message is added.
      if (sent.length < 3) $('#hours').addMessage({ message: 'Too many hours', inline: true });
    };
    open(HOURS, { click });
    for (const hours of ['25', '24', '5']) {
      await fill('#hours', hours);
      await userEvent.click(save());
    }
    await aMoment();
    // A message from the page must not outlive the value it was about. If it did, the later values
    // would not be sent, or a message would be left at the end.
    expect([sent, $('.error-message').length]).toEqual([['25', '24', '5'], 0]);
  });
});

test.each([
  ['beside it', 0],
  ['under it', 400],
])('a double click on what opens a dialog, %s, leaves the focus to its field', async (_place, top) => {
  dialogOf('<p>Why is it put off?</p><div class="field"><input id="reason"></div>');
  // At the top the trigger lies beside the dialog, at 400 px under it, so the second click meets
  // something different in each case.
  $('#trigger').css({ position: 'fixed', top, left: '50%' });
  await userEvent.dblClick($('#trigger')[0] as HTMLElement);
  await focusComesTo('reason');
  await userEvent.keyboard('Rain');
  expect($('#reason').val()).toBe('Rain');
});

test('a double click opens a new dialog once', async () => {
  dialogOf('');
  $('#trigger').on('click', () => $('body').modal({ content: 'Rain' }));
  // `detail` is the number of a click within its series, so 1 and 2 together are a double click.
  // The second must not make another dialog.
  for (const detail of [1, 2])
    $('#trigger')[0]?.dispatchEvent(new MouseEvent('click', { detail, bubbles: true }));
  await expect.poll(() => $('.modal:visible').text()).toContain('Rain');
  // The trigger also belongs to the dialog from `dialogOf`, so the count takes just those that
  // hold `Rain`.
  expect($('.modal:contains(Rain)')).toHaveLength(1);
});

test.each(['{Enter}', ' '])(
  'the key "%s" that opens a dialog neither saves it nor is typed there',
  async (key) => {
    const { modal, saved } = dialogOf('<div class="field"><input id="reason" value="Rain"></div>');
    // Opens at keydown, while the key is still held. What follows from the same press then meets
    // the open dialog, where Enter could save and a space could replace or extend `Rain`.
    $('#trigger').on('keydown', () => modal.open());
    await userEvent.keyboard(key);
    expect([saved, modal.visible, $('#reason').val()]).toEqual([[], true, 'Rain']);
  },
);

test('an entry that Enter saves is told once, before the saving', async () => {
  const { modal } = dialogOf('<div class="field"><input id="reason"><input id="sum"></div>');
  const told: unknown[] = [];
  modal.element.on('change', '#reason', () => void told.push($('#reason').val()));
  // Answers each input with a `change` of another field, like a page that keeps a total. That
  // event must not make the entry in `reason` count as told.
  const sumUp = () => void $('#sum').trigger('change');
  modal.element.one('open', () => void modal.element.on('input', sumUp));
  modal.element.on('beforeclose', () => void told.push('saved'));
  for (const reason of ['Rain', 'Snow']) {
    await userEvent.keyboard('{Enter}');
    await focusComesTo('reason');
    // Empties the field without an event, so the second round types `Snow` alone.
    $('#reason').val('');
    await userEvent.keyboard(`${reason}{Enter}`);
    await focusComesTo('trigger');
  }
  // Each round gives the entry once and then the saving. An entry told twice or after `saved`
  // would break the row.
  expect(told).toEqual(['Rain', 'saved', 'Snow', 'saved']);
});

test('an entry that is taken back after a refused saving is told, too', async () => {
  const { modal } = dialogOf('<div class="field"><input id="reason"></div>');
  const told: unknown[] = [];
  // `one` refuses the first closing only. Enter tells 7 and the dialog stays open; Backspace and
  // Tab then leave an empty field, and that change has to be told too.
  modal.element.on('change', () => void told.push($('#reason').val())).one('beforeclose', () => false);
  await userEvent.keyboard('{Enter}');
  await focusComesTo('reason');
  await userEvent.keyboard('7{Enter}{Backspace}{Tab}');
  expect(told).toEqual(['7', '']);
});

test('what a control tells with details, as picked dates, comes no second time without them', async () => {
  const { modal } = dialogOf('<div class="field"><input id="reason"></div>');
  const told: unknown[] = [];
  modal.element.on('change', (_event, details) => void told.push(details));
  await userEvent.keyboard('{Enter}');
  await focusComesTo('reason');
  // The control tells its change with details, and an `input` follows. Enter must see that this
  // value is already told; a second `change` would add undefined to `told`.
  $('#reason').val('1/2 - 1/5').trigger('change', 'dates').trigger('input');
  await userEvent.keyboard('{Enter}');
  await focusComesTo('trigger');
  expect(told).toEqual(['dates']);
});

test.each([
  ['leads on to a button', () => void $('#add').trigger('focus')],
  ['draws the field anew', () => void $('#reason').replaceWith('<input id="reason" value="Rain">')],
])('Enter saves, and presses nothing else, where the page %s at "change"', async (_case, answer) => {
  const { modal, saved } = dialogOf(
    '<div class="field"><input id="reason"><button id="add">Add</button></div>',
  );
  const add = vi.fn();
  $('#add').on('click', add);
  // The answer falls into the middle of the Enter key, between telling the entry and saving. By
  // then the focus is on Add, or the field is a new element, and the key must still reach Save.
  modal.element.on('change', answer);
  await userEvent.keyboard('{Enter}');
  await focusComesTo('reason');
  await userEvent.keyboard('Rain{Enter}');
  await focusComesTo('trigger');
  expect([add.mock.calls, saved]).toEqual([[], ['Rain']]);
});

test.each(['beforeclose', 'close'])(
  'a dialog leaves the focus to the field to which the page has led on at "%s"',
  async (event) => {
    const { modal } = dialogOf('<div class="field"><input id="reason"></div>');
    $('<input id="barcode">').appendTo('main');
    // Moves the focus while the dialog is closing, once before the closing is settled and once
    // after.
    modal.element.on(event, () => void $('#barcode').trigger('focus'));
    await userEvent.keyboard('{Enter}');
    await focusComesTo('reason');
    await userEvent.keyboard('{Enter}');
    // Looks at the focus only when the closing is over, as it could still jump to the trigger
    // before that.
    await expect.poll(() => modal.finishClosing).toBeUndefined();
    expect(focused()).toBe('barcode');
  },
);

test('an open dialog holds the focus, and leaves it where the page leads on and then closes it', async () => {
  const { modal } = dialogOf('<div class="field"><input id="reason"></div>');
  $('<input id="barcode">').appendTo('main');
  modal.open();
  // While the dialog stays open, the focus has to come back from the page behind it.
  $('#barcode').trigger('focus');
  await focusComesTo('reason');
  // The same step again, but now the dialog closes in the same turn, so the choice of the page
  // stands.
  $('#barcode').trigger('focus');
  modal.close();
  await expect.poll(() => modal.finishClosing).toBeUndefined();
  expect(focused()).toBe('barcode');
});

test('a text can be copied while a dialog holds the focus', async () => {
  const { modal } = dialogOf('<div class="field"><input id="reason"></div>');
  modal.open();
  await focusComesTo('reason');
  const copied: string[] = [];
  $(document).one('copy', () => void copied.push(String(document.getSelection())));
  // The items are worked out from left to right, so the focus is read directly after the copying.
  // It is not polled: it must be back in the field by the time the call returns.
  expect([copyToClipboard('A-17'), copied, focused()]).toEqual([true, ['A-17'], 'reason']);
});

test('by keyboard: Escape closes a list, a menu, a message above and then the dialog, one at a time', async () => {
  const { modal } =
    dialogOf(`<div class="field"><select id="van" class="dropdown"><option>Van 1<option>Van 2</select></div>
    <button id="more" class="btn-menu">More</button><ul class="popupmenu"><li><a id="ask" href="#">Ask</a></li></ul>`);
  const dropdown = controlOf($('#van').dropdown(), 'dropdown');
  $('#more')
    .popupmenu()
    .on('selected', () =>
      $('body').message({ buttons: [{ text: 'No' }, { text: 'Yes', id: 'yes', isDefault: true }] }),
    );
  await userEvent.keyboard('{Enter}');
  // The dropdown takes the focus on an element of its own, whose id is that of the select with
  // `-shdo` behind it.
  await focusComesTo('van-shdo');
  await userEvent.keyboard('{ArrowDown}');
  await expect.poll(() => dropdown?.isOpen()).toBe(true);
  await userEvent.keyboard('{Escape}');
  await focusComesTo('van-shdo');

  await userEvent.keyboard('{Tab}{Enter}');
  await focusComesTo('ask');
  // Escape has to close the menu alone and return the focus to its button, because the Enter right
  // behind it opens the menu again from there.
  await userEvent.keyboard('{Escape}{Enter}');
  await focusComesTo('ask');
  // This Enter chooses the entry, and `selected` puts the message above the dialog.
  await userEvent.keyboard('{Enter}');
  await focusComesTo('yes');
  await userEvent.keyboard('{Escape}');
  await focusComesTo('more');
  // The last Escape was for the message. The dialog beneath must still be active, and the next one
  // closes it.
  expect(modal.active).toBe(true);
  await userEvent.keyboard('{Escape}');
  await focusComesTo('trigger');
});

test('after a message that came while a list was open, the focus is on the field of that', async () => {
  const { modal } = dialogOf('<div class="field"><select id="van"><option>Van 1<option>Van 2</select></div>');
  modal.open();
  controlOf($('#van').dropdown(), 'dropdown')?.open();
  // The message takes the focus away from an open list. Afterwards the focus belongs on the field
  // of that list, not in the list itself.
  $('body').message({ buttons: [{ text: 'Noted', id: 'noted' }] });
  await focusComesTo('noted');
  await userEvent.keyboard('{Enter}');
  await focusComesTo('van-shdo');
});

test('after a dialog whose row is gone, the focus is on its list', async () => {
  const list = $('<div id="jobs" class="listview">').appendTo($('<main>').appendTo('body'));
  list.listview({ dataset: [{}, {}], template: '<ul>{{#dataset}}<li>Job</li>{{/dataset}}</ul>' });
  list.find('li')[0]?.focus();
  $('body').modal({ content: 'Job', buttons: [{ text: 'Done', id: 'done' }] });
  await focusComesTo('done');
  await userEvent.keyboard('{Enter}');
  // Draws the list anew with one row, so the row that had the focus is gone. The focus then falls
  // to the list, which carries the id `jobs`.
  controlOf(list, 'listview')?.loadData([{}]);
  await focusComesTo('jobs');
});

test.each([
  ['its record', '{ArrowDown}', 'Fan'],
  ['the whole table, where a column has opened it', '{ArrowUp}{ArrowUp}', 'JobPumpFan'],
])('after a dialog whose table is drawn anew, the focus is on %s', async (_what, keys, text) => {
  // Records and columns are new objects at each call, so the table cannot find its old place by
  // comparing objects.
  const jobs = () => ['Pump', 'Fan'].map((name) => ({ name }));
  const columns = () => [{ id: 'name', field: 'name', name: 'Job' }];
  const table = $('<div>').appendTo($('<main>').appendTo('body'));
  table.datagrid({ columns: columns(), dataset: jobs() });
  // With one column, the second cell is that of `Fan`. Down finds no further row and stays there;
  // up twice passes `Pump` and reaches the column's head.
  await userEvent.click(table.find('td')[1] as HTMLElement);
  await userEvent.keyboard(keys);
  const click = (_event: unknown, modal: Modal) => {
    // Replaces columns and records before the dialog closes, so the cell that had the focus no
    // longer exists when the focus should return.
    controlOf(table, 'datagrid')?.updateColumns(columns());
    controlOf(table, 'datagrid')?.loadData(jobs());
    modal.close();
  };
  $('body').modal({ content: 'Job', buttons: [{ text: 'Save', id: 'save', click }] });
  await focusComesTo('save');
  await userEvent.keyboard('{Enter}');
  // `Fan` alone is the text of one cell. `JobPumpFan` is the head with both rows, so there the
  // focus is on the whole table.
  await expect.poll(() => $(':focus').text()).toBe(text);
});

test('the page stays where it is scrolled to when the list of a closed dialog is loaded anew', async () => {
  const list = $('<div id="jobs" class="listview">').appendTo('<main style="padding-bottom: 100vh">');
  list.parent().appendTo('body');
  const template = '<ul>{{#dataset}}<li style="height: 200vh">Job</li>{{/dataset}}</ul>';
  list.listview({ dataset: [{}, {}], template });
  list.find('li')[0]?.focus();
  // Scrolls down by one and a half windows. After the loading, one row of two windows and the
  // padding of one remain, so the page can still scroll by two and the browser need not move it by
  // itself.
  window.scrollTo(0, 1.5 * innerHeight);
  const { scrollY } = window;
  $('body').modal({ content: 'Job', buttons: [{ text: 'Done', id: 'done' }] });
  await focusComesTo('done');
  await userEvent.keyboard('{Enter}');
  controlOf(list, 'listview')?.loadData([{}]);
  await focusComesTo('jobs');
  // Focusing an element can scroll it into view, and here the list begins far above, so its focus
  // must leave the page where it is.
  expect(window.scrollY).toBe(scrollY);
});

test('Tab right after Enter has saved a dialog goes on from where that was opened', async () => {
  dialogOf('<div class="field"><input id="reason"></div>');
  await userEvent.keyboard('{Enter}');
  await focusComesTo('reason');
  // Tab follows Enter without a pause, so the dialog may still be closing. It has to count from
  // the trigger, behind which comes `Behind`.
  await userEvent.keyboard('Rain{Enter}{Tab}');
  expect(document.activeElement?.textContent).toBe('Behind');
});

test('a dialog that follows on another one has the focus in its first field, also after Tab', async () => {
  const { modal } = dialogOf('<div class="field"><input id="reason"><input id="day"></div>');
  await userEvent.keyboard('{Enter}');
  await focusComesTo('reason');
  // Opens the dialog again as soon as it has closed, between Enter and what the Tab behind it
  // does. The focus on `day` would show that this Tab had counted in the new dialog.
  modal.element.one('afterclose', () => modal.open());
  await userEvent.keyboard('{Enter}{Tab}');
  expect(focused()).toBe('reason');
});

test.each([
  ['the same form', ['Job']],
  ['another form', ['Pump', 'Fan']],
])('after a dialog that follows at once, with %s, the focus is back', async (_what, names) => {
  const contents = names.map((name) => $('<p>').text(name));
  const show = (id: string, content?: JQuery) => {
    const click = (_event: unknown, modal: Modal) => {
      modal.close();
      // With one name, `at(-1)` is the paragraph that the closing dialog still holds; with two it
      // is the other one. In both cases the next dialog is made before the first has gone.
      if (id === 'first') show('next', contents.at(-1));
    };
    $('body').modal({ content, buttons: [{ text: 'Save', id, click }] });
  };
  $('<main><button id="job">Job</button></main>').appendTo('body').children().trigger('focus');
  show('first', contents[0]);
  for (const id of ['first', 'next']) {
    await focusComesTo(id);
    // Waits until one dialog is left, so Enter goes to the one that stays.
    await expect.poll(() => $('.modal').length).toBe(1);
    await userEvent.keyboard('{Enter}');
  }
  await focusComesTo('job');
});

test('after a dialog that follows on a question at once, the focus is back', async () => {
  const show = (id: string, click: (modal: Modal) => void) => {
    const button = { text: 'Yes', id, click: (_event: unknown, modal: Modal) => click(modal) };
    $('body').modal({ content: $('<p>').text(id), buttons: [button] });
  };
  $('<main><button id="job">Job</button></main>').appendTo('body').children().trigger('focus');
  show('save', (job) =>
    show('sure', (question) => {
      // Closes the question before the job beneath it and opens the next dialog at once, while
      // neither has had time to leave the page.
      for (const each of [question, job]) each.close();
      show('next', (next) => next.close());
    }),
  );
  // The number is how many dialogs the page holds at that step: `save` alone, `sure` above it,
  // then `next` when both are gone.
  for (const [id, count] of Object.entries({ save: 1, sure: 2, next: 1 })) {
    await focusComesTo(id);
    await expect.poll(() => $('.modal').length).toBe(count);
    await userEvent.keyboard('{Enter}');
  }
  await focusComesTo('job');
});

test("after a dialog that a menu's entry has opened, the focus is on the menu's button", async () => {
  const { modal } = dialogOf('<div class="field"><input id="reason"></div>');
  // Replaces the trigger from `dialogOf`, so the focus has to find its way back to the menu's
  // button.
  $('main').html(
    '<button id="more">More</button><ul class="popupmenu"><li><a id="entry" href="#">Defer</a></ul>',
  );
  $('#more')
    .popupmenu()
    .on('selected', () => modal.open())
    .trigger('focus');
  await userEvent.keyboard('{Enter}');
  await focusComesTo('entry');
  await userEvent.keyboard('{Enter}');
  await focusComesTo('reason');
  await userEvent.keyboard('{Enter}');
  // The dialog was opened from an entry whose menu has closed since, so the entry itself cannot
  // take the focus.
  await focusComesTo('more');
});

test.each([
  [200, false],
  [2000, true],
])('on a phone, details of %i px scroll only where the window is too low: %s', async (height, scrolls) => {
  await page.viewport(390, 800);
  const { modal } = dialogOf(`<div class="detailed-message"><div style="height: ${height}px"></div></div>`);
  modal.open();
  // The box is lower than its content just when it has to scroll: 200 px fit into a window of 800,
  // 2000 px do not.
  expect(($('.detailed-message').height() ?? 0) < height).toBe(scrolls);
});

test('fields stand as far apart in a form as without one, and none behind a hidden one', () => {
  const field = '<div class="field">Part</div>';
  // Two fields stand in the form behind a hidden input, and a third stands after the form.
  const { modal } = dialogOf(`<form><input type="hidden">${field}${field}</form>${field}`);
  modal.open();
  const [first, second, third] = [...modal.element.find('.field')].map((each) =>
    each.getBoundingClientRect(),
  );
  const body = modal.element.find('form')[0]?.getBoundingClientRect();
  // The first field starts at the top of the form, so the hidden input adds no space. The gap
  // inside the form equals the gap between its last field and the one outside.
  expect([first?.top, (second?.top ?? 0) - (first?.bottom ?? 0)]).toEqual([
    body?.top,
    (third?.top ?? 0) - (second?.bottom ?? 0),
  ]);
});

test('a dialog of two columns is wide enough for their labels', async () => {
  await page.viewport(1280, 800);
  const column = '<div class="columns one-half"><label>Name of the person who answers</label></div>';
  const { modal } = dialogOf(`<div class="row">${column}${column}</div>`);
  modal.open();
  const labels = modal.element.find('label').get();
  // An inline element has one box for each line it runs over, so 1 means that the label is not
  // broken.
  expect(labels.map((label) => label.getClientRects().length)).toEqual([1, 1]);
});

test('a list lies above its dialog, also in a page with many of them', () => {
  // Makes twelve dialogs without opening them, in case the number of dialogs raises the layer of
  // the next.
  for (let i = 0; i < 12; i++)
    new Modal($('<div class="modal"><div class="modal-content">').appendTo('body'));
  const { modal } = dialogOf('<div class="field"><select id="van"><option>Van 1</select></div>');
  modal.open();
  controlOf($('#van').dropdown(), 'dropdown')?.open();
  // The styles are strings and need converting: compared as text, `900` would count as higher than
  // `1000`.
  expect(Number($('.dropdown-list').css('z-index'))).toBeGreaterThan(Number(modal.element.css('z-index')));
});
