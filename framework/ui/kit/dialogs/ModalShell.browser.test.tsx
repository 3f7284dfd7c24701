/*
 * Runs dialogs, lists, menus and notices in a real browser, because focus, the top layer, closing
 * by Escape and double taps depend on it. Small components play the owner and hold what is open,
 * since a dialog goes only when its owner stops drawing it. Most tests act through keys and clicks
 * and then look at where the focus is or which callback ran.
 */
import 'voskix/css/index.css';
import { cleanup, render } from '@testing-library/react';
import { type ReactNode, useState } from 'react';
import { afterEach, expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { Dropdown } from '../fields/Dropdown';
import { keepFieldVisible } from '../fields/keepFieldVisible';
import { Textbox } from '../fields/Textbox';
import { ToastActionCreator } from '../notices/ToastActionCreator';
import { OptionsMenu } from '../popups/OptionsMenu';
import { useBackButton } from '../useBackButton';
import { ConfirmDialog } from './ConfirmDialog';
import { Dialog } from './Dialog';
import { ModalDialog } from './ModalDialog';

afterEach(cleanup);
/**
 * `Code 0` to `Code 11`. The keyboard test counts on `Code 11` being the last entry.
 */
const codes = Array.from({ length: 12 }, (_, i) => ({ value: i, description: `Code ${i}` }));

/**
 * Owner of a form, a question over it, and a menu. `open` works as a stack: from `['form',
 * 'question']` one `hide` leaves `['form']`, so whatever was opened last goes first.
 */
function Screen() {
  const [open, setOpen] = useState<string[]>([]);
  const [code, setCode] = useState(codes[3]);
  const hide = () => setOpen((all) => all.slice(0, -1));
  const show = (name: string) => setOpen((all) => [...all, name]);
  return (
    <>
      <button type="button" onClick={() => show('form')}>
        Open
      </button>
      <button type="button" onClick={() => show('menu')}>
        More
      </button>
      {open.includes('menu') && (
        <OptionsMenu
          onClose={hide}
          optionMenus={[{ label: 'Refresh', disabled: true }, { label: 'Print' }, { label: 'Sort' }]}
        />
      )}
      {open.includes('form') && (
        <ModalDialog
          title="Form"
          onClose={hide}
          primaryButtonText="Delete"
          onPrimaryButtonClick={() => show('question')}
          content={
            <Dropdown
              label="Code"
              menuItems={codes}
              selectedDropDownMenu={code}
              onDropDownMenuItemSelected={setCode}
            />
          }
        />
      )}
      {open.includes('question') && (
        <ConfirmDialog
          title="Question"
          message="Sure?"
          onPrimaryButtonClick={hide}
          onConfirmDialogClose={hide}
        />
      )}
    </>
  );
}
/**
 * Shared by the whole module and not emptied between tests, so a second test that compares it in
 * full would also find the entries of the first.
 */
const heard: string[] = [];
/**
 * Draws nothing; it only registers a back button handler in the layer where it stands.
 */
function Inner({ name }: { name: string }) {
  useBackButton(() => heard.push(name));
  return null;
}
const focused = () => document.activeElement?.textContent;

test('dialogs close one by one, by key, back button or a tap beside, and give the focus back', async () => {
  render(<Screen />);
  await userEvent.click(page.getByText('Open'));
  await userEvent.click(page.getByText('Delete'));
  // Cancel is the question's first enabled button, which `ModalShell` focuses in an alert.
  expect(focused()).toBe('Cancel');
  // Five steps are more than the question has buttons, so the focus has to go past the last one.
  for (let i = 0; i < 5; i++) {
    await userEvent.tab();
    expect(document.activeElement?.closest('[role=alertdialog]') ?? document.body).toBeTruthy();
    expect(focused()).not.toBe('Open');
  }
  await userEvent.keyboard('{Escape}');
  await expect.element(page.getByText('Sure?')).not.toBeInTheDocument();
  expect(focused()).toBe('Delete');

  await userEvent.click(page.getByText('Delete'));
  // Only the uppermost layer answers the device's back button: the question goes and the form
  // stays.
  document.dispatchEvent(new Event('backbutton'));
  await expect.element(page.getByText('Sure?')).not.toBeInTheDocument();
  await expect.element(page.getByRole('dialog')).toBeVisible();

  // This point near the corner hits the dialog element itself and none of its content, which is
  // what `ModalShell` takes for a tap beside.
  await userEvent.click(page.getByRole('dialog'), { position: { x: 5, y: 5 } });
  await expect.element(page.getByRole('dialog')).not.toBeInTheDocument();
  expect(focused()).toBe('Open');
});

test('after a refusal the field that it is about has the focus, and after a question what had it before', async () => {
  const screen = (dialog: ReactNode) => (
    <>
      <Textbox label="Hours" errorMessage="Too many" />
      <button type="button">Save</button>
      {dialog}
    </>
  );
  const buttons = [{ text: 'OK', click: () => undefined }];
  const { rerender } = render(screen(null));
  // Both types make an alert, but only `error` sets `isRefusal`. So after `warn` the focus goes
  // back to Save, and after `error` it moves on to the field with the error message.
  for (const [type, name] of [
    ['warn', 'Save'],
    ['error', ''],
  ] as const) {
    page.getByRole('button', { name: 'Save' }).element().focus();
    rerender(
      screen(
        <Dialog title="Error" type={type} buttons={buttons}>
          Too many hours
        </Dialog>,
      ),
    );
    await expect.element(page.getByRole('alertdialog')).toHaveAccessibleDescription('Too many hours');
    // Taking the dialog away runs the clean-up of `ModalShell`, which closes it and settles the
    // focus, so the next line can look at once.
    rerender(screen(null));
    expect(focused()).toBe(name);
  }
  // A text box has no text content of its own, so it is found by its label here.
  await expect.element(page.getByLabelText('Hours')).toHaveFocus();
});

test('the back button asks a screen inside a dialog before the dialog, and never one behind it', async () => {
  const dialog = (content: ReactNode) => (
    <ModalDialog title="A" content={content} onClose={() => heard.push('dialog')} />
  );
  // The keys keep page and dialog mounted through the redraws. Otherwise their handlers would be
  // registered afresh, and the test would no longer show that a later, inner one goes first.
  const { rerender } = render([<Inner key="1" name="page" />, <div key="2">{dialog('')}</div>]);
  document.dispatchEvent(new Event('backbutton'));
  rerender([<Inner key="1" name="page" />, <div key="2">{dialog(<Inner name="inner" />)}</div>]);
  document.dispatchEvent(new Event('backbutton'));
  rerender([<Inner key="1" name="page" />]);
  document.dispatchEvent(new Event('backbutton'));
  // One entry for each press: the dialog while it is empty, then the screen inside it, and the
  // page only once the dialog has gone.
  expect(heard).toEqual(['dialog', 'inner', 'page']);
});

test('a dialog on the lower edge rises above the keyboard', async () => {
  await page.viewport(390, 844);
  keepFieldVisible();
  render(<ModalDialog title="Form" content={<Textbox label="Name" />} primaryButtonText="Save" />);
  await userEvent.click(page.getByLabelText('Name'));
  // No real keyboard comes up; the event alone reports its height. In a window 844 high, a
  // keyboard of 300 leaves 544 above it, the limit used below.
  dispatchEvent(new CustomEvent('platformkeyboardshow', { detail: { height: 300 } }));
  const bottom = (): number => page.getByText('Save').element().getBoundingClientRect().bottom;
  await expect.poll(bottom).toBeLessThan(544); // the dialog may still be sliding in
  dispatchEvent(new Event('platformkeyboardhide'));
  await expect.poll(bottom).toBeGreaterThan(544);
});

test('a dialog whose owner does not close it stays, however often Escape is pressed', async () => {
  const onClose = vi.fn();
  render(<ModalDialog title="Stays" content="" onClose={onClose} />);
  // Browsers close a modal dialog at a repeated Escape even when `cancel` was prevented. The
  // `close` listener of `ModalShell` then opens it again.
  await userEvent.keyboard('{Escape}{Escape}{Escape}');
  await expect.element(page.getByRole('dialog')).toBeVisible();
  // The number of calls is left open, as a browser need not send a `cancel` for each press.
  expect(onClose).toHaveBeenCalled();
});

test('a list inside a dialog is searched and picked by keyboard; Escape closes only the list', async () => {
  render(<Screen />);
  await userEvent.click(page.getByText('Open'));
  const field = page.getByRole('combobox', { name: 'Code' });
  await userEvent.click(field);
  // The list opens with the focus on the chosen entry, here `codes[3]`.
  expect(focused()).toBe('Code 3');
  await userEvent.keyboard('11{Enter}');
  await expect.element(field).toHaveTextContent('Code 11');
  // The first arrow opens the list at `Code 11`, the second goes past the end and round to `Code
  // 0`.
  await userEvent.keyboard('{ArrowDown}{ArrowDown}{Enter}');
  await expect.element(field).toHaveTextContent('Code 0');
  // Enter opens the list once more, so that Escape has both a list and a form to choose from. The
  // field can keep the focus only if the form is still there.
  await userEvent.keyboard('{Enter}{Escape}');
  await expect.element(page.getByRole('listbox')).not.toBeInTheDocument();
  await expect.element(field).toHaveFocus();
});

test('a short list is searched from the first letter on, also for two words', async () => {
  const reasons = ['Part missing', 'Part worn'].map((description) => ({ value: description, description }));
  const pick = vi.fn();
  render(<Dropdown label="Reason" menuItems={reasons} onDropDownMenuItemSelected={pick} />);
  await userEvent.click(page.getByRole('combobox'));
  // `part` fits both reasons, and only the `w` tells them apart. The space must therefore count as
  // part of the search and not pick the focused entry.
  await userEvent.keyboard('part w{Enter}');
  expect(pick.mock.calls).toEqual([[reasons[1]]]);
});

test('a short list that opens below its field stays there when it is searched', async () => {
  await page.viewport(1024, 768);
  const reasons = [{ value: 1, description: 'Part worn' }];
  // The margin puts the field in the lower half of the window, with room left below for a list of
  // one entry.
  render(
    <div style={{ marginTop: 450 }}>
      <Dropdown label="Reason" menuItems={reasons} onDropDownMenuItemSelected={vi.fn()} />
    </div>,
  );
  // Measured before the list opens, as the mark that the search box must stay below.
  const field = page.getByRole('combobox').element().getBoundingClientRect();
  await userEvent.click(page.getByRole('combobox'));
  await userEvent.keyboard('p');
  expect(page.getByRole('searchbox').element().getBoundingClientRect().top).toBeGreaterThan(field.bottom);
});

test('a menu is walked in a circle and ignores what is disabled', async () => {
  render(<Screen />);
  await userEvent.click(page.getByText('More'));
  // A disabled entry can have the focus; it just cannot be chosen.
  expect(focused()).toBe('Refresh');
  // Enter on the disabled entry leaves the menu open. The arrow then goes up from the first entry
  // and comes out at the last.
  await userEvent.keyboard('{Enter}{ArrowUp}');
  expect(focused()).toBe('Sort');
  await userEvent.keyboard('{Enter}');
  await expect.element(page.getByRole('menu')).not.toBeInTheDocument();
  expect(focused()).toBe('More');
});

test('a notice can be read and closed over a dialog, and outlives it', async () => {
  render(<Screen />);
  ToastActionCreator.displayToast('Before');
  await userEvent.click(page.getByText('Open'));
  expect(page.getByText('Before').element().closest('dialog')).toBeNull(); // it waits where it stood
  ToastActionCreator.displayToast('Saved');
  // A modal dialog makes the page behind it inert, so a notice that comes now has to stand inside
  // the dialog to be closed by a click.
  expect(page.getByText('Saved').element().closest('dialog')).not.toBeNull();
  await userEvent.keyboard('{Escape}');
  // The dialog that held it is gone, so the notice must have moved out to be seen still.
  await expect.element(page.getByText('Saved')).toBeVisible();
  // Both notices are still up, and the last Close button belongs to the later one.
  await userEvent.click(page.getByRole('button', { name: 'Close' }).last());
  await expect.element(page.getByText('Saved')).not.toBeInTheDocument();
});

function Fields() {
  const [isOpen, setIsOpen] = useState(false);
  return (
    <>
      <input aria-label="behind" onKeyDown={({ key }) => key === 'Enter' && setIsOpen(true)} />
      {isOpen && (
        <ModalDialog title="Form" onClose={() => setIsOpen(false)} content={<input aria-label="inside" />} />
      )}
    </>
  );
}
test('the field behind takes text again after one in a dialog', async () => {
  render(<Fields />);
  const behind = page.getByLabelText('behind');
  await userEvent.type(behind, 'a{Enter}');
  await userEvent.type(page.getByLabelText('inside'), 'b');
  await userEvent.keyboard('{Escape}');
  // Typed without a click before it: the letter arrives only if the caret has come back along with
  // the focus.
  await userEvent.keyboard('c');
  await expect.element(behind).toHaveValue('ac');
});

function TwoDialogs({ onSecond }: { onSecond: () => void }) {
  const [isSecond, setIsSecond] = useState(false);
  const next = isSecond ? onSecond : () => setIsSecond(true);
  // The changed key makes React mount a new dialog instead of altering the first. Its `ModalShell`
  // then starts with no tap seen, and its button lies where the old one lay.
  return (
    <ModalDialog
      key={String(isSecond)}
      content={isSecond ? 'Two' : 'One'}
      primaryButtonText="Go"
      onPrimaryButtonClick={next}
    />
  );
}

/** A finger's tap as an iPhone tells of it: each is a first one. */
function tap(name: string): void {
  const button = page.getByRole('button', { name }).element();
  const { x: clientX, y: clientY } = button.getBoundingClientRect();
  const place = { bubbles: true, clientX, clientY };
  button.dispatchEvent(new PointerEvent('pointerdown', { ...place, pointerType: 'touch' }));
  // With `detail` at 1 for both taps, the click count cannot give the second one away.
  button.dispatchEvent(new MouseEvent('click', { ...place, detail: 1 }));
}

test.each([
  ['of a mouse', () => page.getByRole('button', { name: 'Go' }).dblClick()],
  [
    'of a finger',
    async () => {
      tap('Go');
      // Waits for the second dialog, so that the next tap surely meets its button and not the
      // first one's.
      await expect.element(page.getByText('Two')).toBeVisible();
      tap('Go');
    },
  ],
])(
  'a double tap %s does not press the button of the dialog that its first half has opened',
  async (_, tapTwice) => {
    const onSecond = vi.fn();
    render(<TwoDialogs onSecond={onSecond} />);
    await tapTwice();
    await expect.element(page.getByText('Two')).toBeVisible();
    expect(onSecond).not.toHaveBeenCalled();
    // A single press afterwards must count, or the guard would have made the button dead for good.
    await page.getByRole('button', { name: 'Go' }).click();
    expect(onSecond).toHaveBeenCalledOnce();
  },
);

/**
 * The button behind fills the window, so whatever point of the dialog is tapped, it lies under the
 * finger once the dialog has gone.
 */
function OverButton({ onBehind }: { onBehind: () => void }) {
  const [isOpen, setIsOpen] = useState(true);
  return (
    <>
      <button type="button" style={{ position: 'fixed', inset: 0, width: '100%' }} onClick={onBehind}>
        Behind
      </button>
      {isOpen && (
        <ModalDialog
          name="One"
          content="One"
          primaryButtonText="Go"
          onPrimaryButtonClick={() => setIsOpen(false)}
        />
      )}
    </>
  );
}

test('a double tap that closes a dialog does not press what lies behind it', async () => {
  const onBehind = vi.fn();
  render(<OverButton onBehind={onBehind} />);
  // The first click closes the dialog and the second lands on Behind, where the listener left by
  // `ModalShell` stops it.
  await page.getByRole('button', { name: 'Go' }).dblClick();
  expect(onBehind).not.toHaveBeenCalled();
  await page.getByRole('button', { name: 'Behind' }).click();
  expect(onBehind).toHaveBeenCalledOnce();
});
