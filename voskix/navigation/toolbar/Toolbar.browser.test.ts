/*
 * Tests the toolbar in a real browser: which buttons stay in the bar, and whether those moved to
 * its menu behave as if pressed there. `toolbarOf` builds a bar from markup, and `choose` presses
 * a button by way of its copy in the menu. The remaining tests follow the focus, panels, the
 * cut-off title, updates and fields inside the bar. They rely on the window width set once at the
 * start, and each leaves its page content in a `main` that is removed afterwards.
 */
import $ from 'jquery';
import { afterEach, beforeAll, expect, onTestFinished, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { controlOf } from '../../core/Control';
import { Environment } from '../../core/Environment';
import type { Given } from '../../core/settings';
import '../../css/index.css';
import { DatePicker } from '../../dates/datepicker/DatePicker';
import { ColorPicker } from '../../fields/colorpicker/ColorPicker';
import '../../locale/english';
import '../../page/findComponents';
import { ToolbarFlex } from '../toolbarflex/ToolbarFlex';
import { mirrorOf } from './mirrors';
import { sampleButtons } from './sampleButtons';
import { Toolbar, type ToolbarSettings } from './Toolbar';

const TITLE = '<div class="title">Van stock of the northern crew</div>';
const BUTTONS = `<div class="buttonset">${sampleButtons()}</div>`;
/**
 * The `main` around the bar is what the clean-up looks for; anything built outside it would stay
 * for the next test.
 */
const toolbarOf = (content: string, settings?: Given<ToolbarSettings>): Toolbar =>
  new Toolbar($(`<main><div class="toolbar">${content}</div></main>`).appendTo('body').children(), settings);
/**
 * The menu is opened before the copy is looked up, as a user would do it. The click goes to the
 * copy, and the toolbar has to pass it on to the button.
 */
function choose(toolbar: Toolbar, button: JQuery): void {
  toolbar.more[0]?.click();
  mirrorOf(button)[0]?.click();
}
beforeAll(async () => {
  await page.viewport(1200, 700);
  // The new size may reach the page later than the call returns, and the number of buttons that
  // fit depends on it.
  await vi.waitUntil(() => innerWidth === 1200);
  await new Promise(requestAnimationFrame); // "resize" comes with the next frame
});
afterEach(() => void $('main').destroy().remove());

// With a title beside them two of the five buttons stay. A limit of 0 changes nothing against no
// setting, a limit of 5 keeps them all, and without a title all five stay as well.
test.each([
  [TITLE, {}, 2],
  [TITLE, { maxVisibleButtons: 0 }, 2],
  [TITLE, { maxVisibleButtons: 5 }, 5],
  ['', {}, 5],
])('of five buttons after %j, with %j, %d stay', (title, settings, count) =>
  expect(toolbarOf(title + BUTTONS, settings).buttonsetItems.filter(':visible')).toHaveLength(count),
);

// Beside the title only two buttons stay, so index 0 is in the bar and index 3 in the menu.
test.each([
  ['the bar', 0, (_toolbar: Toolbar, button: JQuery) => button[0]?.click()],
  ['the menu', 3, choose],
])('a press in %s is one click for all who listen, wherever they do', (_place, index, press) => {
  const toolbar = toolbarOf(TITLE + BUTTONS);
  const button = toolbar.items.eq(index);
  const heard: string[] = [];
  button.on('click', () => void heard.push('button'));
  button[0]?.addEventListener('click', () => heard.push('button, without jQuery'));
  toolbar.element.on('selected', () => void heard.push('selected'));
  // This listener waits for a different button, so its word must be missing from the list.
  toolbar.element.on('click', '.for-another-button', () => void heard.push('another'));
  toolbar.element.on('click touchend', '.btn', () => void heard.push('toolbar'));
  $('main').on('click', '.btn', () => void heard.push('page'));
  press(toolbar, button);
  // The second press meets a disabled button and must add nothing, which is why each listener is
  // expected once.
  press(toolbar, button.prop('disabled', true));
  // Sorted, because the test does not depend on the order in which the listeners run.
  expect(heard.toSorted()).toEqual(['button', 'button, without jQuery', 'page', 'selected', 'toolbar']);
});

test.each(['the bar', 'the menu'])(
  'in %s, a box is ticked, a form sent and a file asked for',
  async (place) => {
    const fields =
      '<input type="checkbox" id="box"><label for="box">Urgent</label><input type="file" id="plan"><label for="plan">Plan</label><button type="submit">Send</button>';
    // The limit of three leaves room for the three fields alone. For the menu, the sample buttons
    // take these places and push the fields out of the bar.
    const rest = place === 'the menu' ? sampleButtons() : '';
    const toolbar = toolbarOf(`${TITLE}<div class="buttonset">${rest}${fields}</div>`, {
      maxVisibleButtons: 3,
    });
    const heard: string[] = [];
    toolbar.element
      .wrap('<form>')
      .parent()
      .on('submit', (event) => {
        // Without this the browser would send the form and leave the test page.
        event.preventDefault();
        heard.push('submit');
      });
    toolbar.element.find('input').on('click', ({ target, originalEvent }) => {
      // Keeps the browser from opening its file dialog, while the click itself is still heard.
      if (target.type === 'file') originalEvent?.preventDefault();
      heard.push(target.type);
    });
    for (const each of toolbar.element.find('#box, :file, [type="submit"]')) {
      if (place === 'the menu') choose(toolbar, $(each));
      else each.click();
    }
    expect(heard).toEqual(['checkbox', 'file', 'submit']);
    expect($('#box').prop('checked')).toBe(true);
  },
);

test.each([
  ['field', '<input aria-label="Name">'],
  ['heading', '<h2 tabindex="-1">Parts</h2>'],
])('a button that leads to a %s leaves it the focus, and gets the tab stop', async (_name, markup) => {
  const toolbar = toolbarOf(TITLE + BUTTONS);
  const field = $(markup).insertAfter(toolbar.element);
  // Moves the focus away during the click, so that a toolbar which then focused its pressed button
  // would take it from the field.
  const button = toolbar.items.eq(1).on('click', () => void field.trigger('focus'));
  toolbar.updated(); // whose own handlers come last now
  await userEvent.click(button[0] as HTMLElement);
  // Focus and tab stop part here: the field keeps the focus, while the pressed button becomes the
  // one that Tab returns to.
  expect([document.activeElement, toolbar.activeButton[0]]).toEqual([field[0], button[0]]);
  // A page that presses a button itself counts on the field's "change" before.
  toolbar.items.eq(0).trigger('click');
  expect(document.activeElement).toBe(toolbar.items[0]);
});

test('a field stays in the bar, and a click into one closes a menu for good', async () => {
  const toolbar = toolbarOf(`${TITLE}<div class="buttonset">${sampleButtons()}<input title="Shelf"></div>`);
  const note = $('<textarea>').appendTo('main');
  toolbar.more[0]?.click();
  await new Promise((done) => setTimeout(done, 310)); // until a click elsewhere closes the menu
  // One field lies outside the toolbar and one inside, as a click in the bar might be treated
  // differently from one elsewhere.
  for (const [field] of [note, toolbar.element.find('input')]) {
    await userEvent.click(field as HTMLElement);
    // The typed character arrives only if the field still has the focus after the click.
    await userEvent.keyboard('7');
    expect($(field as HTMLElement).val()).toBe('7');
  }
  expect($('.popupmenu.is-open').length).toBe(0);
});

test('a menu that is closed by key leaves the focus on its button, also where a finger is the pointer', async () => {
  // The spread still reads the real features, because a spy passes calls on until it is given a
  // value; only `touch` is then replaced.
  vi.spyOn(Environment, 'features', 'get').mockReturnValue({ ...Environment.features, touch: true });
  // Puts the real features back even if the test fails, so that later tests do not run as on a
  // touch device.
  onTestFinished(() => void vi.restoreAllMocks());
  // No title is given, so all buttons stay and the menu button can take the focus in the bar.
  const [button] = toolbarOf(BUTTONS).items.filter('.btn-menu');
  button?.focus();
  await userEvent.keyboard('{Enter}');
  await expect.poll(() => $('.popupmenu.is-open').has(':focus').length).toBe(1); // it takes the focus a moment later
  await userEvent.keyboard('{Escape}');
  await expect.poll(() => [document.activeElement, $('.popupmenu.is-open').length]).toEqual([button, 0]);
});

test('the copy of a menu has the entries that came after the toolbar', async () => {
  const toolbar = toolbarOf(TITLE + BUTTONS);
  const button = toolbar.items.filter('.btn-menu');
  const menu = controlOf(button, 'popupmenu');
  // Added after the toolbar was built, so a copy made once at that time would lack this entry.
  menu?.menu.append('<li><a href="#">By weight</a></li>');
  toolbar.more[0]?.click();
  const entry = mirrorOf(button).parent();
  controlOf(toolbar.more, 'popupmenu')?.openSubmenu(entry);
  const heard: unknown[] = [];
  button.on('selected', (_event, chosen: JQuery) => void heard.push(chosen.text()));
  menu?.menu.find('a').on('click', ({ target }) => void heard.push(target));
  entry.find('ul a').last()[0]?.click();
  // The click on the copy has to arrive at the original link first, and the button then reports
  // the choice. The target shows that the original was pressed and not only its copy.
  expect(heard).toEqual([menu?.menu.find('a').last()[0], 'By weight']);
});

test("the panel of a button in the menu opens at the more button, and is its button's again afterwards", async () => {
  const markup =
    '<button data-popdown="tips">Tips</button><div class="popdown" id="tips"><p>Lift first</p></div>';
  const toolbar = toolbarOf(`${TITLE}<div class="buttonset">${sampleButtons()}${markup}</div>`);
  const button = toolbar.items.filter('[data-popdown]');
  choose(toolbar, button);
  await expect.poll(() => $('#tips').is(':visible')).toBe(true);
  // A second press of the more button closes the panel. Its trigger must then be the original
  // button again, or a later press there would find the panel tied to the wrong place.
  toolbar.more[0]?.click();
  expect([controlOf(button, 'popdown')?.trigger.is(button), $('#tips').is(':visible')]).toEqual([
    true,
    false,
  ]);
});

test('a title that is cut off has a tooltip, also in a toolbar that is narrower than the window', async () => {
  const toolbar = toolbarOf(TITLE + BUTTONS);
  expect([toolbar.cutoffTitle, toolbar.element.attr('aria-label')]).toEqual([
    false,
    'Van stock of the northern crew',
  ]);
  // Only the bar shrinks and the window stays at 1200 px, so no resize of the window can tell the
  // toolbar about it. The result is polled because it may come later.
  toolbar.element.width(360);
  await expect.poll(() => toolbar.cutoffTitle).toBe(true);
});

test("an update keeps the menu's own entries whole, and a box in the bar can be ticked", () => {
  const own =
    '<div class="more"><button class="btn-actions"></button><ul class="popupmenu"><li class="separator"></li><li><a href="#">Count</a></li></ul></div>';
  const toolbar = toolbarOf(
    `<div class="buttonset"><button>Scan</button><input type="checkbox"></div>${own}`,
  ).updated();
  // `Scan` may appear once only: an update that kept its former copies would list it twice, and
  // one that emptied the menu would lose `Count`.
  expect([...toolbar.moreMenu.children()].map((each) => each.textContent)).toEqual(['Scan', '', 'Count']);
  toolbar.items[1]?.click();
  expect(toolbar.items.eq(1).prop('checked')).toBe(true);
});

test('in a toolbar, colour and date fields open, and a form button does its work', async () => {
  const fields =
    '<input class="colorpicker" value="#1D5F8A"><input class="datepicker"><button>Reset</button>';
  const toolbar = toolbarOf(`<div class="buttonset">${fields}</div>`);
  const form = toolbar.element.wrap('<form>').parent();
  const reset = vi.fn();
  // The type is set after the toolbar was built, so the update below must leave it alone for the
  // reset to work.
  form.on('reset', reset).find('button:contains(Reset)').attr('type', 'reset');
  new ColorPicker(toolbar.element.find('.colorpicker'));
  new DatePicker(toolbar.element.find('.datepicker'));
  // The pickers were made after the toolbar, which has to take in what they added around their
  // inputs.
  toolbar.updated();
  await userEvent.click(toolbar.element.find('.colorpicker').parent().find('.trigger')[0] as Element);
  await expect.poll(() => $('#colorpicker-menu').is(':visible')).toBe(true);
  // Closes the colour menu before the next click, so that it neither covers the date field nor
  // takes that click for itself.
  await userEvent.keyboard('{Escape}');
  await userEvent.click(toolbar.element.find('.datepicker').next('.trigger')[0] as Element);
  await expect.poll(() => $('.monthview-popup').is(':visible')).toBe(true);
  await userEvent.keyboard('{Escape}');
  await userEvent.click(form.find('[type=reset]')[0] as Element);
  expect(reset).toHaveBeenCalledOnce();
});

test('a button that only a phone hides is within reach on a wider page', async () => {
  const bar = new ToolbarFlex(
    $(
      '<main><div class="flex-toolbar"><div class="toolbar-section buttonset"><button>A</button><button class="hidden-xs">B</button></div></div></main>',
    )
      .appendTo('body')
      .children(),
  );
  // The keys move on from the focused item, so the first button needs the focus before the arrow
  // is pressed.
  bar.items[0]?.element[0]?.focus();
  await userEvent.keyboard('{ArrowRight}');
  // At 1200 px the second button is visible despite its class, so the arrow must reach it;
  // skipping by class name alone would leave the focus on `A`.
  expect(document.activeElement?.textContent).toBe('B');
});
