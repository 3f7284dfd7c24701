/*
 * Checks which form a sheet takes at a given width, how each way of leaving it is reported, and
 * who owns the page's single root. The tests build a real control on a button and collect its
 * events and callbacks in one list, so that their order is tested too. Opening and closing finish
 * later than the call, so both are awaited.
 */
import $ from 'jquery';
import { afterEach, expect, test, vi } from 'vitest';
import type { Given } from '../../core/settings';
import '../../locale/english';
import '../../page/findComponents';
import { ActionSheet, type ActionSheetSettings } from './ActionSheet';

// Destroys the controls while their elements still stand in the page, then gives the window its
// real width back.
afterEach(() => {
  $('body').destroy().empty();
  vi.unstubAllGlobals();
});

/**
 * `heard` mixes event names with callback entries in the order they arrive.
 */
function sheetAt(width: number, settings: Given<ActionSheetSettings> = {}) {
  vi.stubGlobal('innerWidth', width);
  const heard: string[] = [];
  const trigger = $('<button type="button">Contact</button>').appendTo('body');
  trigger.on('selected close cancelled', ({ type }) => void heard.push(type));
  const sheet = new ActionSheet(trigger, {
    actions: [{ text: 'Call' }, { text: 'Write', icon: 'mail' }],
    onSelect: (button) => heard.push(`onSelect ${button.textContent}`),
    onCancel: (button) => heard.push(`onCancel ${button?.textContent}`),
    ...settings,
  });
  const open = async (): Promise<void> => {
    trigger[0]?.click();
    // The sheet moves the focus in the next animation frame, so the focus on the first action
    // shows that it is ready for input.
    await vi.waitFor(() => expect(document.activeElement?.textContent).toBe('Call'));
  };
  return { sheet, trigger, heard, open };
}

// 766 and 767 are the two sides of the default breakpoint; the other rows show that "always" and
// false ignore the width.
test.each([
  [766, 'responsive', false],
  [767, 'responsive', true],
  [1400, 'always', false],
  [320, false, true],
] as const)('at %i px with %s, the menu shows: %s', async (width, displayAsActionSheet, isMenu) => {
  const { sheet, open } = sheetAt(width, { displayAsActionSheet });
  await open();
  expect([sheet.visible, sheet.hasOpenPopupMenu, $('.engaged').length > 0]).toEqual([true, isMenu, !isMenu]);
});

// `close` comes after `selected`, although `doSelect` closes first, because the sheet raises it
// when the overlay's fade is over.
test.each([
  ['an action', () => $('.jov-action')[1]?.click(), ['onSelect Write', 'selected', 'close']],
  ['the cancel button', () => $('.btn-cancel')[0]?.click(), ['onCancel Cancel', 'cancelled']],
  [
    'Escape',
    () => $('.btn-cancel').trigger($.Event('keyup', { key: 'Escape' })),
    ['onCancel undefined', 'cancelled'],
  ],
  ['a click outside', () => $('.overlay')[0]?.click(), ['onCancel undefined', 'cancelled']],
])('%s closes the sheet, and the focus returns', async (_name, leave, events) => {
  const { trigger, heard, open } = sheetAt(390);
  await open();
  leave();
  await vi.waitFor(() => expect(heard).toEqual(events));
  expect($('.overlay').is('[hidden]')).toBe(true);
  expect(document.activeElement).toBe(trigger[0]);
});

test('the menu reports a choice once, and leaves nothing behind', async () => {
  const { sheet, heard, open } = sheetAt(1024);
  await open();
  $('.jov-action-menu-item a')[1]?.click();
  // `selected` comes from the popup menu itself, and `doSelect` runs without announcing, so it is
  // heard once.
  expect(heard.filter((each) => each !== 'close')).toEqual(['selected', 'onSelect Write']);
  expect([sheet.visible, $('.popupmenu').length]).toEqual([false, 0]);
});

// Building the second sheet takes the first one's root out of the page, but the first keeps it and
// needs no new render.
test('the page holds one root, which an older sheet takes back when it opens', async () => {
  const first = sheetAt(390);
  sheetAt(390, { actions: [{ text: 'Print' }], showCancelButton: false });
  expect($('.jov-actionsheet').text()).toBe('Print');
  await first.open();
  expect($('.jov-actionsheet').text()).toBe('CallWriteCancel');
});
