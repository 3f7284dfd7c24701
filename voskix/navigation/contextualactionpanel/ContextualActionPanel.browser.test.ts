/*
 * Drives contextual action panels in a real browser and checks what they show, which events reach
 * the trigger, and where content goes when a panel closes or ends. `create` builds a panel
 * directly and queues its removal, while tests that start panels through the jQuery plugin or
 * `initialize` queue their own and fetch the instance with `controlOf`. All of them share one
 * document and one `modalManager`, so a panel or an id left behind would reach into the next test.
 */
import $ from 'jquery';
import { describe, expect, onTestFinished, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import '../../css/index.css';
import { controlOf } from '../../core/Control';
import '../../dates/datepicker/DatePicker';
import { Editor } from '../../editor/Editor';
import '../../locale/english';
import '../../page/findComponents';
import { modalManager } from '../../page/modalManager';
import { ContextualActionPanel } from './ContextualActionPanel';

/**
 * Must be called while a test runs, because `onTestFinished` belongs to the running test. The
 * panel is destroyed before the body is emptied, so content that it hands back to the page is
 * cleared as well.
 */
function create(host: JQuery, settings: object): ContextualActionPanel {
  const panel = new ContextualActionPanel(host, settings);
  onTestFinished(() => {
    panel.destroy();
    $('body').children().not('#jov-modal-root').remove();
  });
  return panel;
}
/**
 * Appends the button and the markup in `after` as siblings, then narrows the result to the button.
 * The content is therefore the button's next element.
 */
const trigger = (after = '') => $(`<button type="button">Open</button>${after}`).appendTo('body').first();

test('opens and closes by the keyboard, tells its trigger, and gives the content back', async () => {
  const button = trigger('<form class="hidden"><input aria-label="Hours"></form>');
  const heard: string[] = [];
  button.on('beforeopen open afteropen beforeclose close afterteardown', ({ type }) => void heard.push(type));
  const panel = create(button, {
    title: 'Reading',
    content: $('form'),
    modalSettings: { showCloseBtn: true },
  });
  // The button is the first thing in the page that Tab reaches, so this opens the panel without a
  // pointer.
  await userEvent.keyboard('{Tab}{Enter}');
  await expect.poll(() => heard).toContain('afteropen');
  expect(document.activeElement?.ariaLabel).toBe('Hours');
  // Going back from the first field leads to the close button, and Enter presses it. The focus
  // must then return to the trigger.
  await userEvent.keyboard('{Shift>}{Tab}{/Shift}{Enter}');
  await expect.poll(() => document.activeElement).toBe(button[0]);

  // Closing alone does not tear the panel down, so `afterteardown` is heard only after this call.
  // The form must then be hidden beside its button again.
  panel.modalAPI?.destroy();
  expect(heard).toEqual(['beforeopen', 'open', 'afteropen', 'beforeclose', 'close', 'afterteardown']);
  expect([button.next().is('form.hidden'), $('.contextual-action-panel').length]).toEqual([true, 0]);
});

test('Enter in a field presses the primary button in the bar, or that of its own form', async () => {
  // The search handler cancels the submit, which would otherwise load a new page in the middle of
  // the test.
  const [save, search] = [vi.fn(), vi.fn((event: Event) => event.preventDefault())];
  const buttons = [{ text: 'Close' }, { text: 'Save', cssClass: 'btn-modal-primary', click: save }];
  // One field stands outside any form and the other inside one, so that Enter has a different
  // button to press in each.
  const content = $('<div><input aria-label="Hours"><form><input><button>Search</button></form></div>');
  content.find('form')[0]?.addEventListener('submit', search);
  create(trigger(), { content, modalSettings: { buttons } }).open();
  await expect.poll(() => document.activeElement?.ariaLabel).toBe('Hours');
  await userEvent.keyboard('{Enter}');
  expect([save, search].map(({ mock }) => mock.calls.length)).toEqual([1, 0]);
  expect(document.activeElement?.ariaLabel).toBe('Hours');
  // Tab reaches the field in the form. Save stays at one call while the form's own submit rises to
  // one.
  await userEvent.keyboard('{Tab}{Enter}');
  expect([save, search].map(({ mock }) => mock.calls.length)).toEqual([1, 1]);
});

test('a click on Save meets the wrong date that was just typed', async () => {
  const save = vi.fn();
  const buttons = [{ text: 'Save', cssClass: 'btn-modal-primary', click: save }];
  const content = $('<div><div class="field"><input aria-label="Day" value="3/5/2024"></div></div>');
  const panel = create(trigger(), { content, modalSettings: { buttons } });
  const day = content.find('input').datepicker();
  panel.open();
  // Waits until the panel is shown, so that the click meets a panel that has finished opening.
  await expect.poll(() => panel.modalAPI?.element.hasClass('is-visible')).toBe(true);
  // `val` fires no event, so nothing has checked the new text before the click. Save must stay
  // uncalled and the button be disabled as soon as `click` returns.
  day.val('13/45/2024');
  $('.btn-modal-primary')[0]?.click();
  expect([save.mock.calls.length, $('.btn-modal-primary').is(':disabled')]).toEqual([0, true]);
});

// Each row gives the modal settings, the class expected on the toolbar and the sections in their
// order. The last row shows that a centred title with an input among the buttons leads to the flex
// toolbar without `useFlexToolbar`.
test.each([
  [{}, 'toolbar', ['title', 'buttonset']],
  [{ useFlexToolbar: true, showCloseBtn: true }, 'flex-toolbar', ['title', 'buttonset', 'static']],
  [
    { centerTitle: true, buttons: [{ type: 'input', text: 'Find' }] },
    'flex-toolbar',
    ['static', 'title', 'search', 'buttonset'],
  ],
])('builds its toolbar for %j', (modalSettings, kind, sections) => {
  const { toolbar } = create(trigger(), { title: '<b>Reading</b>', modalSettings });
  // The title has to appear literally, tags included, which shows that it is set as text and not
  // parsed as markup.
  expect([toolbar.hasClass(kind), toolbar.find('h2').text()]).toEqual([true, '<b>Reading</b>']);
  // Reduces each section to its first class after `toolbar-section`, and leaves out the `more`
  // menu.
  const names = [...toolbar.children().not('.more')].map(
    (each) => each.className.replace('toolbar-section ', '').split(' ')[0],
  );
  expect(names).toEqual(sections);
});

test('a panel of the markup keeps its toolbar and its close button', () => {
  // Keeps the expected warning out of the console and records it, so that the test can look for
  // the setting's new place in it.
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {});
  onTestFinished(() => warn.mockRestore());
  const button = trigger(`<div class="contextual-action-panel" id="reading">
    <div class="toolbar"><div class="buttonset"><button type="button" name="close">Done</button></div></div><p>Text</p></div>`);
  const panel = create(button, { showCloseButton: true });
  expect(warn.mock.calls.join()).toContain('settings.modalSettings.showCloseBtn');
  // The text "Done" proves that the button from the markup was taken over and no second one built
  // in its stead.
  expect([panel.closeButton.text(), panel.toolbar.is('.modal-header > .has-close-button')]).toEqual([
    'Done',
    true,
  ]);
  button.trigger('click');
  expect(panel.panel.is(':visible')).toBe(true);
  panel.closeButton.trigger('click');
  expect(panel.panel.is(':visible')).toBe(false);
});

test('a form with an editor leaves the panel its title and its buttons', () => {
  const content = $('<form><div class="field"><div class="editor"></div></div></form>');
  // The editor is started before the panel takes the content, so its own markup is already there
  // when the header is built.
  new Editor(content.find('.editor'));
  const modalSettings = { buttons: [{ text: 'Sign' }] };
  const { header } = create(trigger(), { title: 'Reading', content, modalSettings });
  // The joined text means that the title and the button follow each other in the header with no
  // other text between them.
  expect(header.text()).toContain('ReadingSign');
});

test('what is typed at once into a form that begins with a link is in its first field', async () => {
  const heard = vi.fn();
  const content = $('<form><a href="#help">Help</a><input></form>');
  create(trigger().on('afteropen', heard), { content }).open();
  // The focus is read right after `afteropen` with no further wait, so it must be in the field by
  // then, past the link that comes first.
  await expect.poll(() => heard.mock.calls.length).toBe(1);
  expect(document.activeElement?.localName).toBe('input');
});

test('two on the body end apart, and a call with a known id opens that one again', async () => {
  const settings = (id: string) => ({ title: id, content: '<p>Text</p>', modalSettings: { id } });
  // Both panels have the body as their host, so only their ids tell them apart.
  const [first, second] = [create($('body'), settings('first')), create($('body'), settings('second'))];
  $('body').contextualactionpanel({ modalSettings: { id: 'first' }, trigger: 'immediate' });
  // The call with the id "first" opens the existing panel, while `controlOf` still answers with
  // the one that was created last.
  expect([first.modalAPI?.visible, controlOf($('body'), 'contextualactionpanel')]).toEqual([true, second]);
  modalManager.findById('first')?.destroy();
  await expect.poll(() => first.panel.length).toBe(0);
  expect(second.panel[0]?.isConnected).toBe(true);
});

test('what was typed into a text stays while the panel is open, and is gone for whoever opens it next', () => {
  const saved: string[] = [];
  // Each call brings its content as a string and returns the input that is in the page afterwards,
  // which shows whether the old one was kept or replaced.
  const openFor = (job: string) => {
    const save = (_event: unknown, modal: { close(): unknown }) => {
      saved.push(`${job}: ${$('#hours').val()}`);
      modal.close();
    };
    const cancel = (_event: unknown, modal: { close(): unknown }) => void modal.close();
    $('body').contextualactionpanel({
      title: job,
      content: '<input id="hours">',
      modalSettings: {
        id: 'job',
        trigger: 'immediate',
        showCloseBtn: true,
        buttons: [
          { text: 'Save', click: save },
          { text: 'Cancel', click: cancel },
        ],
      },
    });
    return $('#hours');
  };
  const press = (index: number) => $('#job .buttonset button').eq(index).trigger('click');
  openFor('Pump');
  const panel = controlOf($('body'), 'contextualactionpanel');
  onTestFinished(() => panel?.destroy());
  panel?.open();
  $('#hours').val('1');
  // The same call on an open panel must not wipe what is being typed.
  expect(openFor('Pump').val()).toBe('1');
  // Three ways to close without saving: Cancel, the close button, and the manager.
  for (const way of [
    () => press(1),
    () => panel?.closeButton.trigger('click'),
    () => modalManager.closeLast(true),
  ]) {
    way();
    // The visibility is read before `openFor` opens the panel again, since array elements are
    // evaluated in order. Typing "1" afterwards gives the next way something to lose.
    expect([panel?.modalAPI?.visible, openFor('Pump').val()]).toEqual([false, '']);
    $('#hours').val('1');
  }
  press(0);
  expect(openFor('Pump').val()).toBe('');
  $('#hours').val('2');
  // A different job while the panel is open does replace the input, so the "2" typed for the pump
  // is not saved for the fan: the second entry is "Fan: " with nothing after it.
  openFor('Fan');
  press(0);
  // The single close button shows that repeated calls do not pile up parts in the header.
  expect([saved, panel?.panel.find('h2').text(), panel?.panel.find('.btn-close').length]).toEqual([
    ['Pump: 1', 'Fan: '],
    'Fan',
    1,
  ]);
});

test('an inline frame gets its header once the document is ready', async () => {
  const panel = create(trigger(), { title: 'Manual', content: $('<iframe title="Manual">') });
  // Directly after construction there is no toolbar yet, so the title has to be polled for.
  expect(panel.toolbar.length).toBe(0);
  await expect.poll(() => panel.toolbar.find('h2').text()).toBe('Manual');
  panel.open();
  expect(panel.panel.children('iframe').is(':visible')).toBe(true);
});

test('`initialize` leaves a panel that is marked as a dialog to its trigger', () => {
  const button = trigger('<div class="contextual-action-panel modal"><p>Text</p></div>');
  // Gives `initialize` the class by which the button is marked as a trigger; the panel must then
  // belong to the button.
  button.addClass('contextual-action-panel-trigger');
  $('body').initialize('en-US');
  const panel = controlOf(button, 'contextualactionpanel');
  onTestFinished(() => {
    panel?.destroy();
    $('body').children().not('#jov-modal-root').remove();
  });
  expect(panel?.panel.find('.modal-body').text()).toBe('Text');
});

test('the forms of a page take turns in one panel, each with what was typed, and go home in between', () => {
  const forms = ['a', 'b'].map((id) => $(`<form class="hidden" id="${id}"><input></form>`).appendTo('body'));
  const openFor = (id: string) =>
    $('body').contextualactionpanel({
      content: $(`#${id}`),
      modalSettings: { id: 'turns', trigger: 'immediate' },
    });
  openFor('a');
  const panel = controlOf($('body'), 'contextualactionpanel');
  // The forms go after the panel, because destroying it puts the one it holds back into the body.
  onTestFinished(() => {
    panel?.destroy();
    for (const form of forms) form.remove();
  });
  const shown = () =>
    panel?.panel
      .find('.modal-body form')
      .get()
      .map(({ id }) => id);
  forms[0]?.find('input').val('typed');
  // Switches forms while the panel is open. The first form must return to the body, hidden, and
  // keep its text.
  openFor('b');
  expect([shown(), forms[0]?.parent().is('body.hidden, body') && forms[0].is('.hidden')]).toEqual([
    ['b'],
    true,
  ]);
  openFor('a');
  // The repeated call asks for the form that is already inside, which must neither be sent home
  // nor lose its input.
  openFor('a');
  expect([shown(), forms[0]?.find('input').val(), forms[1]?.is('body > .hidden')]).toEqual([
    ['a'],
    'typed',
    true,
  ]);
});

test('a panel that has its name from its form opens again with it, also for another button', () => {
  const form = $('<form class="hidden" id="hours"><input></form>').appendTo('body');
  const [one, other] = [trigger(), trigger()];
  // No id is given here, so the later calls can find this panel only through the form's id,
  // "hours".
  const panel = create(one, { content: $('#hours') });
  one.trigger('click');
  form.find('input').val('typed');
  panel.close();
  $('body').contextualactionpanel({ content: $('#hours'), modalSettings: { trigger: 'immediate' } });
  panel.close();
  // Without an immediate trigger the call only ties the second button to the panel, so nothing may
  // open before the click.
  other.contextualactionpanel({ content: $('#hours') });
  expect(panel.panel.is(':visible')).toBe(false);
  other.trigger('click');
  expect([panel.panel.is(':visible'), panel.panel.find('form input').val()]).toEqual([true, 'typed']);
});

describe('buttons that share a panel', () => {
  const isShown = (panel: JQuery) => expect.poll(() => panel.is('.is-visible')).toBe(true);
  const press = (selector: string) => $(selector).trigger('click');
  // Builds one button per job, all with the same form and, unless `settings` overrides it, the
  // same panel id. `start` is handed back so that a test can repeat the whole set-up.
  function buttonsFor(jobs: string[], settings = (_job: string): object => ({})) {
    const [saved, form] = [[] as string[], $('<form class="hidden" id="form"><input></form>')];
    form.appendTo('body');
    const start = () => {
      for (const job of jobs) {
        // Each handler holds its own job, so `saved` reveals whose Save button was in the panel
        // when it was pressed.
        const click = () => {
          saved.push(`${job}: ${form.find('input').val()}`);
          modalManager.closeLast();
        };
        const buttons = [{ text: 'Save', id: 'save', click }];
        // The spread comes last, so an id from `settings` replaces "job".
        const modalSettings = { id: 'job', buttons, ...settings(job) };
        $(`#${job}`).contextualactionpanel({ title: job, content: form, modalSettings });
      }
    };
    $('<main>')
      .append(jobs.map((id) => $('<button type="button">').attr({ id })))
      .appendTo('body');
    // The panels are destroyed first, which brings the form back to the page, where the next line
    // can remove it.
    onTestFinished(() => {
      modalManager.destroyAll();
      $('main, #form').remove();
    });
    start();
    return { saved, start, input: form.find('input') };
  }

  test('each saves its own job, also when the page starts them all again meanwhile', async () => {
    const { saved, start, input } = buttonsFor(['a', 'b']);
    for (const job of ['a', 'b', 'a', 'b']) {
      press(`#${job}`);
      expect($('#job h2').text()).toBe(job);
      input.val(`typed for ${job}`);
      // Starts every button again between typing and saving. The last one started is "b", so a
      // panel that simply took the latest settings would save "a" under the wrong job.
      start();
      press('#save');
    }
    expect(saved).toEqual(['a', 'b', 'a', 'b'].map((job) => `${job}: typed for ${job}`));
  });

  test('a text that they share is empty for each', () => {
    buttonsFor(['a', 'b']);
    // The content is a string here, so it starts empty for each button, unlike a shared form
    // element, which keeps its text.
    const add = { title: 'Add hours', content: '<input id="amount">', modalSettings: { id: 'add' } };
    for (const job of ['#a', '#b']) $(job).contextualactionpanel(add);
    press('#a');
    $('#amount').val('typed for a');
    modalManager.closeLast(true);
    press('#b');
    expect($('#amount').val()).toBe('');
  });

  test('one that brings neither title nor buttons shows none of another job', () => {
    buttonsFor(['a', 'b']);
    $('<button type="button" id="c">')
      .appendTo('main')
      .contextualactionpanel({
        content: $('<p>Note</p>'),
        modalSettings: { id: 'job' },
      });
    press('#a');
    modalManager.closeLast();
    press('#c');
    // The panel was last used by "a", so its title and Save button must be gone, not merely
    // covered by the note.
    expect([$('#job h2').text(), $('#save').length, $('#job p').text()]).toEqual(['', 0, 'Note']);
  });

  test('the panel outlives the first of them, and ends with the last', async () => {
    const { saved, input } = buttonsFor(['a', 'b', 'c']);
    press('#b');
    input.val('typed');
    // Removes a button that shares the panel while another button's job is open in it.
    $('#a').destroy().remove();
    await isShown($('#job'));
    press('#save');
    press('#c');
    press('#save');
    // The second entry also reads "typed", because both jobs use the same form element and nothing
    // clears it.
    expect(saved).toEqual(['b: typed', 'c: typed']);
    $('main').destroy();
    expect([$('#job').length, $('body > #form.hidden').length]).toEqual([0, 1]);
  });

  test('each opens one panel: none beside it after `initialize`, and only the new one once it has another', async () => {
    buttonsFor(['a', 'b']);
    // Returns the ids of all open panels, so a second panel opened by the same press would show up
    // in the list.
    const opened = (button: string) => {
      press(button);
      const ids = modalManager.currentlyOpen.map(({ id }) => id);
      modalManager.closeLast();
      return ids;
    };
    $('main button').addClass('contextual-action-panel-trigger');
    $('main').initialize('en-US');
    expect([opened('#a'), opened('#b')]).toEqual([['job'], ['job']]);
    // A new id moves "b" to a panel of its own, and its press must no longer open the shared one
    // as well.
    $('#b').contextualactionpanel({ title: 'Own', modalSettings: { id: 'own' } });
    expect([opened('#a'), opened('#b')]).toEqual([['job'], ['own']]);
  });

  test('panels of their own take the form that they share from each other', () => {
    const { saved } = buttonsFor(['a', 'b'], (job) => ({ id: `job-${job}` }));
    for (const job of ['a', 'b', 'a']) {
      press(`#${job}`);
      expect($(`#job-${job} form`).length).toBe(1);
      // Both panels have a button with the id "save", so it is looked up inside the panel in
      // question.
      press(`#job-${job} .buttonset button`);
    }
    expect(saved.length).toBe(3);
    modalManager.destroyAll();
    expect($('body > #form.hidden').length).toBe(1);
  });
});

test('on a phone, what the bar of a panel has no room for is in its menu', async () => {
  const [width, height] = [innerWidth, innerHeight];
  await page.viewport(360, 600);
  // The size is restored even when the test fails, since later tests run in the same window.
  onTestFinished(() => page.viewport(width, height));
  const buttons = ['Save the report', 'Print the report', 'Send it to the office', 'Delete'].map((text) => ({
    text,
  }));
  const panel = create(trigger(), { title: 'Report', modalSettings: { useFlexToolbar: true, buttons } });
  panel.open();
  // Looked up anew at each poll, so the test need not rely on the flex toolbar existing as soon as
  // the panel opens.
  const bar = () => controlOf(panel.toolbar, 'toolbarflex');
  await expect.poll(() => bar()?.overflowedItems.length).toBeGreaterThan(0);
  await expect.poll(() => panel.toolbar.find('.btn-actions').is(':visible')).toBe(true);
});
