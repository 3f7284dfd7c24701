import $ from 'jquery';
import { afterEach, expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { controlOf } from '../../core/Control';
import '../../css/index.css';
import '../../fields/dropdown/Dropdown';
import '../../locale/english';
import '../../page/findComponents';
import { modalManager } from '../../page/modalManager';
import '../message/Message';
import '../popupmenu/PopupMenu';
import { Modal } from './Modal';

const focused = () => document.activeElement?.id;
const focusComesTo = (id: string) => expect.poll(focused).toBe(id);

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
        click: () => saved.push($('#reason').val()) && modal.close(),
      },
    ],
  });
  $('#trigger')[0]?.focus();
  return { modal, saved };
}
afterEach(() => {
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
  for (const keys of ['{Tab}', '{Tab}', '{Shift>}{Tab}{/Shift}', '{Tab}']) {
    await userEvent.keyboard(keys);
    stops.push(focused());
  }
  expect(stops).toEqual(['reason', 'cancel', 'reason', 'cancel', 'reason']); // Save is disabled

  await userEvent.keyboard('berg{Enter}');
  expect([saved, $('.error-message p').text()]).toEqual([[], 'This is not an email address']);
  await userEvent.keyboard('@example.com{Enter}');
  expect(saved).toEqual(['berg@example.com']);
  await focusComesTo('trigger');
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
  await focusComesTo('van-shdo');
  await userEvent.keyboard('{ArrowDown}');
  await expect.poll(() => dropdown?.isOpen()).toBe(true);
  await userEvent.keyboard('{Escape}');
  await focusComesTo('van-shdo');

  await userEvent.keyboard('{Tab}{Enter}');
  await focusComesTo('ask');
  await userEvent.keyboard('{Escape}{Enter}');
  await focusComesTo('ask');
  await userEvent.keyboard('{Enter}');
  await focusComesTo('yes');
  await userEvent.keyboard('{Escape}');
  await focusComesTo('more');
  expect(modal.active).toBe(true);
  await userEvent.keyboard('{Escape}');
  await focusComesTo('trigger');
});

test.each([
  [200, false],
  [2000, true],
])('on a phone, details of %i px scroll only where the window is too low: %s', async (height, scrolls) => {
  await page.viewport(390, 800);
  const { modal } = dialogOf(`<div class="detailed-message"><div style="height: ${height}px"></div></div>`);
  modal.open();
  expect(($('.detailed-message').height() ?? 0) < height).toBe(scrolls);
});
