/*
 * Drives the editor in a real browser with real keys and clicks, and compares the markup that
 * results. Square brackets in the starting markup stand for the selection, or for the caret when
 * nothing is between them, and are absent from the expected markup. Most tests build one editor,
 * act on it, then read its element or the textarea that a form would send. Much of the table work
 * is about history: what Ctrl+Z and Ctrl+Y bring back, and what they must leave alone once the
 * page has changed the content.
 */
import $ from 'jquery';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import '../css/index.css';
import '../page/findComponents';
import type { Editor } from './Editor';
import { editorOf, removeEditors } from './testing/editorOf';

/**
 * The exact name matters: "Insert" would otherwise also match "Insert Link".
 */
const press = (name: string) => page.getByRole('button', { name, exact: true }).click();
const openMore = () => page.getByRole('button', { name: /^More/ }).click();
/**
 * Polls, because the editor may finish its work a little after the key or click.
 */
const shows = (editor: Editor, html: string) => expect.poll(() => editor.element.html()).toBe(html);
/**
 * A missing element gives undefined, which the active element is not, so the check then fails
 * instead of passing unnoticed.
 */
const hasFocus = (element?: JQuery) => expect.poll(() => document.activeElement).toBe(element?.[0]);
/**
 * Keys go to whatever has the focus, so typing before the dialog's input has it would end up
 * elsewhere.
 */
const dialogIsReady = (dialog?: JQuery) => hasFocus(dialog?.find('input'));
// Some tests shrink the window to a phone's width; each test starts wide again.
beforeEach(() => page.viewport(1200, 800));
// Several tests search the whole page for toolbars and menus, so an editor left behind would be
// counted too. The direction is put back because one test sets it to right-to-left.
afterEach(() => {
  removeEditors();
  document.dir = 'ltr';
});

/**
 * A key with ">" is held down until the same key with "/" lets it go, so these are Ctrl+Q,
 * Ctrl+Shift+7, Ctrl+Z and Ctrl+Y.
 */
const [QUOTE, LIST, UNDO, REDO] = [
  '{Control>}q{/Control}',
  '{Control>}{Shift>}7{/Shift}{/Control}',
  '{Control>}z{/Control}',
  '{Control>}y{/Control}',
];
/**
 * The caret is in the outer item, so a list command here has to deal with a list inside the item.
 */
const NESTED = '<ul><li>a[]<ul><li>b</li></ul></li></ul>';
/**
 * Inline styles that must survive splitting and joining unchanged; a browser that merges blocks
 * may add or drop some.
 */
const RED = '<span style="color: red;">b</span>';
const PICTURE = '<img alt="" id="plan" style="width: 50px;">';

// Each row holds the starting markup, the keys and the result. A letter typed after the key under
// test shows where the caret went: Backspace at the start of "b" and then "c" gives "acb", so the
// caret stood at the seam. In the rows with line breaks, a block command takes the caret's line
// out of its paragraph and leaves the lines around it in blocks of their own.
test.each([
  ['', 'ab', '<p>ab</p>'],
  ['<p>[a]</p>', '{Control>}b{/Control}', '<p><b>a</b></p>'],
  ['<p>[a]</p>', '{Control>}q{/Control}', '<blockquote>a</blockquote>'],
  ['<p>[a]</p>', '{Control>}{Alt>}q{/Alt}{/Control}', '<p>a</p>'],
  ['<h3>a[]</h3>', '{Enter}b', '<h3>a</h3><p>b</p>'],
  ['<pre>a[]b</pre>', '{Tab}', '<pre>a    b</pre>'],
  ['<ul><li>a</li><li>b[]</li></ul>', '{Tab}', '<ul><li>a</li><ul><li>b</li></ul></ul>'],
  ['<ul><li>a</li><li><b>b[]</b></li></ul>', '{Tab}', '<ul><li>a</li><ul><li><b>b</b></li></ul></ul>'],
  ['<p>a</p><h3>[]b</h3>', '{Backspace}c', '<p>acb</p>'],
  ['<h3>[a</h3><p>b]</p>', '{Backspace}', ''],
  ['<h3>[a</h3><p>b]</p>', '{Backspace}{Control>}z{/Control}', '<h3>a</h3><p>b</p>'],
  ['<h3>[a</h3><p>b]</p>', '{Delete}c', '<p>c</p>'],
  ['<ul><li>[a</li><li>b]</li></ul>', '{Backspace}{Control>}z{/Control}', '<ul><li>a</li><li>b</li></ul>'],
  ['<p><img alt="a"><img alt="b">[]</p>', '{Backspace}', '<p><img alt="a"></p>'],
  ['<p><img alt="a">[b]</p>', '{Backspace}', '<p><img alt="a"></p>'],
  // A paragraph of several lines
  ['<p>No[]te: <b>a<br>b</b></p>', '{Enter}', '<p>No</p><p>te: <b>a<br>b</b></p>'],
  ['<h3>a[]b<br>c</h3>', '{Enter}', '<h3>a</h3><p>b</p><h3>c</h3>'],
  ['a[]<br><b>b</b><p>c</p>', '{Enter}', '<p>a</p><p><br><b>b</b></p><p>c</p>'],
  ['<p>a<br>b[]<br>c</p>', QUOTE, '<p>a</p><blockquote>b</blockquote><p>c</p>'],
  ['<p>a[]: <b>b<br>c</b></p>', QUOTE, '<blockquote>a: <b>b</b></blockquote><p><b>c</b></p>'],
  ['<p><b>a[]<br>b</b></p>', QUOTE, '<blockquote><b>a</b></blockquote><p><b>b</b></p>'],
  ['<p>a[]<br>b</p>', LIST, '<ul><li>a</li></ul><p>b</p>'],
  ['a[]<br><b>b<br>c</b>', LIST, '<ul><li>a</li></ul><p><b>b<br>c</b></p>'],
  [
    '<pre>a\nb[]\nc</pre>',
    '{Control>}e{/Control}',
    '<pre>a</pre><pre style="text-align: center;">b</pre><pre>c</pre>',
  ],
  [
    '<p>a<br><i>[b<br>c]<br>d</i></p>',
    LIST,
    '<p>a</p><ul><li><i>b</i></li><li><i>c</i></li></ul><p><i>d</i></p>',
  ],
  ['<p>a<br>b[]</p>', '{Control>}e{/Control}', '<p>a</p><p style="text-align: center;">b</p>'],
  ['<p>a[]<br>b</p>', `${LIST}${UNDO}`, '<p>a<br>b</p>'],
  // What the browser joins
  ['<p>a</p><h3>[]b</h3>', `{Backspace}${UNDO}`, '<p>a</p><h3>b</h3>'],
  ['<h3>a</h3><p>[]b <i>c</i></p>', '{Backspace}', '<h3>ab <i>c</i></h3>'],
  // Looks that the text has brought along
  [`<p>a[]b ${RED}</p>`, '{Enter}', `<p>a</p><p>b ${RED}</p>`],
  [`<p>a</p><p>[]b ${RED}</p>`, '{Backspace}', `<p>ab ${RED}</p>`],
  [`<h3>a</h3><p>[]b ${RED}</p>`, '{Backspace}', `<h3>ab ${RED}</h3>`],
  [`<p>[a ${RED}]</p>`, '{Control>}b{/Control}', `<p><b>a ${RED}</b></p>`],
  [`<p>[a ${RED}]</p>`, QUOTE, `<blockquote>a ${RED}</blockquote>`],
  [`<p>[a ${RED}]</p>`, `{Delete}${UNDO}`, `<p>a ${RED}</p>`],
  [`<p>a[]b ${PICTURE}</p>`, '{Enter}', `<p>a</p><p>b ${PICTURE}</p>`],
])('in %s, the keys %s give %s', async (html, keys, result) => {
  const editor = editorOf(html);
  await userEvent.keyboard(keys);
  await shows(editor, result);
});

test('a text that the page brings late keeps its looks, then and when the user types', async () => {
  const editor = editorOf('');
  editor.element.html(`<p>ac ${RED}</p>`);
  await Promise.resolve(); // the watcher of insertions has had its turn
  // Replacing the markup took the old caret's place away, so it is set anew in the text "ac ",
  // after its first letter.
  getSelection()?.setPosition(editor.element.find('p')[0]?.firstChild ?? null, 1);
  await userEvent.keyboard('{Enter}');
  await shows(editor, `<p>a</p><p>c ${RED}</p>`);
});

test('who writes goes on at the same place when the page changes a setting', async () => {
  const editor = editorOf('<p>a[]c</p>');
  // If the new setting rebuilt the content or lost the selection, "b" would not land between "a"
  // and "c".
  editor.updated({ delay: 100 });
  await userEvent.keyboard('b');
  await shows(editor, '<p>abc</p>');
});

test('a cleared list comes back by Ctrl+Z, also when its lines have got their paragraph', async () => {
  const editor = editorOf('<ul><li>a[]</li><li>b</li></ul>');
  editor.clearFormatting();
  // Clearing leaves loose lines, which this call wraps in a paragraph. A single Ctrl+Z must still
  // reach back past both to the list.
  editor.resetEmptyEditor();
  expect(editor.element.html()).toBe('<p>a<br>b<br></p>');
  await userEvent.keyboard(UNDO);
  expect(editor.element.html()).toBe('<ul><li>a</li><li>b</li></ul>');
});

test.each([
  ['goes on to its button', '{Tab}{Enter}'],
  ['saves by a shortcut', '{Control>}s{/Control}'],
])('a form has all that was typed when the user %s at once', async (_how, keys) => {
  const editor = editorOf('');
  // The field is moved into a form made for the test. Moving an element in the page takes its
  // focus away, hence the focus call below.
  const form = $('<form>').insertBefore(editor.element.parent());
  form.append(editor.element.closest('.field'), '<button>Save</button>');
  editor.element[0]?.focus();
  // One list holds what the textarea contained at each change event, the other what it contained
  // at each submit.
  const [told, sent]: unknown[][] = [[], []];
  editor.element.on('change', () => void told?.push(editor.textarea?.val()));
  form.on('submit', (event) => {
    // Keeps the browser from leaving the test page.
    event.preventDefault();
    sent?.push(editor.textarea?.val());
  });
  form.on('keydown', (event) => {
    if (event.key !== 's' || !event.ctrlKey) return;
    event.preventDefault();
    // Unlike submit(), requestSubmit() fires the submit event, on which the handler above depends.
    (form[0] as HTMLFormElement).requestSubmit();
  });
  // Text and leaving keys go in one call, so no pause is added in which the editor could copy the
  // text to the textarea.
  await userEvent.keyboard(`Seal replaced${keys}`);
  // One entry in each list also proves that the change was told once and the form sent once.
  expect([told, sent]).toEqual([['<p>Seal replaced</p>'], ['<p>Seal replaced</p>']]);
});

// With a caret in a list, the whole list is cleared and not just the item: "a" and "b" both become
// loose lines. From an inner list, the outer one stays. Blocks outside the selection, such as the
// h4 in the first two rows, keep their format.
test.each([
  ['<h3><b>[a]</b></h3><h4>b</h4>', '<h3>a</h3><h4>b</h4>'],
  ['<h3>[a</h3><p><i>b]</i></p><h4>c</h4>', '<p>a</p><p>b</p><h4>c</h4>'],
  ['<p><a href="#">a[]<i>b</i></a></p>', '<p>a<i>b</i></p>'],
  ['<blockquote><p>[a]</p></blockquote>', '<p>a</p>'],
  ['<blockquote><h3>[a</h3><h3>b]</h3></blockquote>', '<p>a</p><p>b</p>'],
  ['<pre>[a\n<b>b]</b></pre>', '<p>a<br>b</p>'],
  ['<ul><li>a[]</li><li>b</li></ul>', 'a<br>b<br>'],
  [
    '<ul><li>a[]<ol><li>b<img alt="c"></li></ol></li><li><p>d</p></li></ul>',
    'a<br>b<img alt="c"><br><p>d</p>',
  ],
  ['<ul><li>a<ul><li>b[]</li></ul></li></ul>', '<ul><li>a<br>b<br></li></ul>'],
  [
    '<ul><li>a[]</li><li><span style="color: red">b</span></li></ul>',
    'a<br><span style="color: red">b</span><br>',
  ],
])('clearing the formatting of %s gives %s, and Ctrl+Z takes it back', async (html, result) => {
  const editor = editorOf(html);
  // Taken from the editor and not from the row, since the brackets are gone by now.
  const before = editor.element.html();
  // Typing and undoing first puts a step into the history before the clearing. In rows with a
  // selection "x" replaces it, so the undo must restore the selection as well, or the clearing
  // would hit the wrong lines.
  await userEvent.keyboard('x');
  await userEvent.keyboard('{Control>}z{/Control}');
  editor.clearFormatting();
  await Promise.resolve(); // the watcher of insertions has had its turn
  expect(editor.element.html()).toBe(result);
  await userEvent.keyboard('{Control>}z{/Control}');
  expect(editor.element.html()).toBe(before);
});

test('a typed line becomes a list, in which the caret stays where it was', async () => {
  const editor = editorOf('');
  await userEvent.keyboard('abc');
  await press('Bulleted List');
  // The button has been clicked with the mouse, so this letter arrives only if the focus has come
  // back to the text, with the caret after "abc".
  await userEvent.keyboard('x');
  await shows(editor, '<ul><li>abcx</li></ul>');
  await press('Bulleted List');
  await userEvent.keyboard('y console.log(1)');
  // After the second press just the text is compared, which leaves the markup around it open.
  expect(editor.element.text()).toBe('abcxy console.log(1)');
  // What a form sends is the same text.
  await expect.poll(() => editor.textarea?.val()).toContain('abcxy console.log(1)');
});

test('Ctrl+Z takes back a step after the other, typed ones too', async () => {
  const editor = editorOf('<ul><li>a[]</li></ul>');
  // Holds the markup before each of the three steps: the untouched list, the list with "b", and
  // the cleared text in its paragraph.
  const steps = [editor.element.html()];
  await userEvent.keyboard('b');
  steps.push(editor.element.html());
  editor.clearFormatting();
  editor.resetEmptyEditor(); // its line gets a paragraph
  steps.push(editor.element.html());
  await userEvent.keyboard('c');
  // Backwards, the first undo removes "c", the second brings the list with "ab" back, the third
  // the list with "a". The paragraph that was added after the clearing must not need an undo of
  // its own.
  for (const step of steps.reverse()) {
    await userEvent.keyboard('{Control>}z{/Control}');
    expect(editor.element.html()).toBe(step);
  }
});

test.each([
  [NESTED, LIST],
  ['<ul><li>a[]</li><li>b</li></ul>', LIST],
  ['<p>a[]</p>', LIST],
  // The browser's own steps stand around the list's, and leave the same markup twice.
  [NESTED, `x{Backspace}${LIST}y{Backspace}${QUOTE}z`],
])('in %s, Ctrl+Z takes back all of %s, and Ctrl+Y makes it again', async (html, keys) => {
  const editor = editorOf(html);
  // A pause gives loose text its paragraph, and comes at any time.
  const settled = (): string => {
    // Both sides of each comparison pass through here, so a paragraph added by a pause makes no
    // difference between them.
    editor.resetEmptyEditor();
    return editor.element.html();
  };
  const before = settled();
  await userEvent.keyboard(keys);
  const after = settled();
  // The second round shows that undoing and redoing everything leaves the history fit to be walked
  // again.
  for (let round = 0; round < 2; round++) {
    // The longest row has seven keystrokes, so nine presses go past the end of the history; the
    // surplus must change nothing.
    await userEvent.keyboard(UNDO.repeat(9));
    expect(settled()).toBe(before);
    await userEvent.keyboard(REDO.repeat(9));
    expect(settled()).toBe(after);
  }
});

// Keys of one kind in a row share a step: "ab" needs one undo, and two deletions after it add one
// more. The number is an upper bound, as the markup is compared after the last press.
test.each([
  ['ab', 1],
  ['ab{Backspace}{Backspace}', 2],
  ['a{Backspace}{Backspace}b', 3],
  ['a{Control>}a{/Control}{Backspace}b', 3],
  [`ab{Enter}c{Control>}b{/Control}d${LIST}e`, 9],
])('in an empty editor, Ctrl+Z takes back %s in %i steps, and Ctrl+Y brings it back', async (keys, steps) => {
  const editor = editorOf('');
  await userEvent.keyboard(keys);
  editor.resetEmptyEditor(); // as a pause does
  const written = editor.element.html();
  // Undo has to end in an editor without any markup, not in an empty paragraph, and redo in
  // exactly what was written.
  for (const [key, result] of [
    [UNDO, ''],
    [REDO, written],
  ] as const) {
    for (let step = 0; step < steps; step++) {
      await userEvent.keyboard(key);
      // A pause after each key must neither add a step nor cut off the steps that are still to be
      // redone.
      editor.resetEmptyEditor();
    }
    expect(editor.element.html()).toBe(result);
  }
});

test.each(['{Control>}b{/Control}x', 'x', 'x{Enter}'])(
  'text without a paragraph is still there when Ctrl+Z has taken back %s',
  async (keys) => {
    const editor = editorOf('a[]<br>b');
    await userEvent.keyboard(keys);
    editor.resetEmptyEditor(); // as a pause does
    // Three presses are more than the strokes in any row, so this also tries undoing beyond the
    // first step, where the loose text could be lost.
    await userEvent.keyboard(UNDO.repeat(3));
    // Text alone is compared, since a pause may have put paragraphs around it.
    expect(editor.element.text()).toBe('ab');
  },
);

test('Ctrl+Y brings nothing back over what the page has put into the editor since', async () => {
  const editor = editorOf(NESTED);
  // Leaves a step waiting to be redone, which would put the old list over the page's new content
  // if it were kept.
  await userEvent.keyboard(LIST + UNDO);
  editor.element.html('<p>c</p>');
  await userEvent.keyboard(REDO.repeat(3));
  expect(editor.element.html()).toBe('<p>c</p>');
});

test('what was written in an empty editor comes back into no later record', async () => {
  const editor = editorOf('');
  await userEvent.keyboard('a');
  editor.element.html('<p>b</p>');
  // Undo could bring back the empty state and redo the letter "a"; both belong to content that the
  // page has replaced.
  await userEvent.keyboard(UNDO.repeat(3) + REDO.repeat(3));
  expect(editor.element.html()).toBe('<p>b</p>');
});

test.each([
  ['change', '<p>b</p>'],
  ['change', ''],
  ['input', '<p>b</p>'],
])('after "%s", Ctrl+Z and Ctrl+Y bring only what was written in this record: "%s"', async (told, html) => {
  const editor = editorOf('<p>a[]</p>');
  // Leaves steps on both sides, some to undo and one to redo, so that the new record could be
  // spoiled from either.
  await userEvent.keyboard(`${QUOTE}{Enter}x${UNDO}`);
  // The page replaces the content and then tells the editor by an event, as when a form loads
  // another record.
  editor.element.html(html).trigger(told);
  await userEvent.keyboard('{End}c');
  const written = editor.element.html();
  // Five presses outnumber what was typed since, so the undo must stop at the markup that the page
  // has set.
  await userEvent.keyboard(UNDO.repeat(5));
  editor.resetEmptyEditor(); // as a pause does
  expect(editor.element.html()).toBe(html);
  await userEvent.keyboard(REDO.repeat(5));
  expect(editor.element.html()).toBe(written);
});

test.each(['change', 'input'])(
  'typing is taken back by Ctrl+Z, also where the page tells "%s" of it',
  async (told) => {
    const editor = editorOf('<p>a[]</p>');
    await userEvent.keyboard('b');
    // The counterpart of the test before: the event comes without new content, so the history must
    // be kept.
    editor.element.trigger(told);
    await userEvent.keyboard(UNDO);
    expect(editor.element.html()).toBe('<p>a</p>');
  },
);

test.each([true, false])('a button formats and shows it (flex toolbar: %s)', async (useFlexToolbar) => {
  const editor = editorOf('<p>[a]b</p>', { useFlexToolbar });
  await press('Italic');
  await shows(editor, '<p><i>a</i>b</p>');
  await hasFocus(editor.element);
  // Reads the buttons in page order at the time of each call, so the same function serves before
  // and after the caret moves.
  const pressed = () => [...$('.editor-toolbar [aria-pressed="true"]')].map((each) => each.dataset.action);
  expect(pressed()).toEqual(['italic', 'justifyLeft']);
  // The caret goes behind "b", which is not italic, so the button has to be released though
  // nothing was formatted.
  await userEvent.keyboard('{End}');
  await expect.poll(pressed).toEqual(['justifyLeft']);
});

test('a heading is picked by keyboard alone, and stays when Enter comes up in the text', async () => {
  const editor = editorOf('<p>a[]</p>');
  // Shift+Tab leads from the text back into the toolbar, and Enter opens the list of styles.
  await userEvent.keyboard('{ArrowLeft}{Shift>}{Tab}{/Shift}{Enter}');
  await hasFocus($('.fontpicker-style a').eq(0));
  // Enter stays down while the choice is made and the focus returns. Its release then happens in
  // the text, where it must not split the new heading.
  await userEvent.keyboard('{ArrowDown}{Enter>}');
  await hasFocus(editor.element);
  await userEvent.keyboard('{/Enter}');
  await shows(editor, '<h3>a</h3>');
});

test('colours go on the selected text only, and the background can be cleared', async () => {
  const editor = editorOf('<p>[a]b<font style="background: red;">c</font></p>', {
    excludeButtons: { editor: [] },
  });
  const choose = async (button: string, swatch: string) => {
    await press(button);
    await userEvent.click($(`#colorpicker-menu a[data-value="${swatch}"]`)[0] as Element);
    await hasFocus(editor.element);
    // The menu has to be closed before the next button is pressed, or the next search for a swatch
    // would meet an open one.
    expect($('#colorpicker-menu.is-open').length).toBe(0);
  };
  // The part outside the selection has a background of its own; it is compared at every step and
  // must stay red.
  const rest = 'b<font style="background: red;">c</font></p>';
  await choose('Text Color', 'EFAA30');
  await shows(editor, `<p><font color="#efaa30">a</font>${rest}`);
  await choose('Background Color', 'EFAA30');
  // The browser writes the background as decimal numbers: EF is 239, AA is 170 and 30 is 48.
  await shows(editor, `<p><font color="#efaa30" style="background: rgb(239, 170, 48);">a</font>${rest}`);
  await choose('Background Color', '');
  await shows(editor, `<p><font color="#efaa30">a</font>${rest}`);
});

test('a link is made, changed, and left alone by a cancelled dialog', async () => {
  const editor = editorOf('<p>[pump] b</p>');
  const link = (href: string, url: string) =>
    `<p><a data-url="${url}" href="${href}" class="hyperlink" target="_blank">pump</a> b</p>`;
  const ask = async (keys: string) => {
    await press('Insert Link');
    await dialogIsReady(editor.modals?.url);
    await userEvent.keyboard(keys);
    await expect.poll(() => editor.modals?.url.is(':visible')).toBe(false);
    await hasFocus(editor.element);
  };
  await ask('a.example{Enter}');
  await shows(editor, link('http://a.example', 'http://a.example'));
  await page.getByRole('link', { name: 'pump' }).click();
  // The dialog opens with the link's present address, so typing at its end extends it instead of
  // replacing it.
  await ask('{End}/b{Enter}');
  await shows(editor, link('http://a.example/b', 'a.example/b'));
  await ask('c{Escape}');
  await shows(editor, link('http://a.example/b', 'a.example/b'));
  // One undo leads from the second address to the first, which shows that the cancelled dialog has
  // left no step behind.
  await userEvent.keyboard('{Control>}z{/Control}');
  await shows(editor, link('http://a.example', 'http://a.example'));
});

test.each(['<p>See []</p>', '<p>See [pump]</p>'])(
  'after a link in %s that can be clicked one types on, and it stays so when it is saved',
  async (content) => {
    const editor = editorOf(content, { anchor: { isClickable: true } });
    await press('Insert Link');
    await dialogIsReady(editor.modals?.url);
    // A blank counts as no address, and the dialog stays open with its message, so the next keys
    // still go into its input.
    await userEvent.keyboard(' {Enter}');
    expect(editor.modals?.url.find('.message-text').text()).toBe('Required');
    await userEvent.keyboard('geo:1,2{Enter}');
    expect(editor.modals?.url.text()).toContain('This is not a valid link address');
    // Selecting everything first replaces the refused address; otherwise the new one would be
    // added to it.
    await userEvent.keyboard('{Control>}a{/Control}a.example{Enter}');
    await expect.poll(() => editor.element.find('a[contenteditable="false"]').length).toBe(1);
    await hasFocus(editor.element);
    // The link cannot be edited inside, so the caret has to stand behind it for these keys to
    // arrive.
    await userEvent.keyboard(' b');
    // Parsing the textarea's value shows what would be saved, apart from what the editor displays.
    const saved = $('<div>').html(String(editor.textarea?.val()));
    // \s also matches a no-break space, which browsers often write for a blank at the end of a
    // text.
    await expect.poll(() => editor.element.find('p').text()).toMatch(/\w\sb$/);
    expect(saved.find('p > a[contenteditable="false"]').attr('href')).toBe('http://a.example');
  },
);

test('a link keeps a target that the dialog does not offer by itself', async () => {
  const editor = editorOf('<p><a href="http://a.example" target="_top">pu[]mp</a></p>');
  await press('Insert Link');
  await dialogIsReady(editor.modals?.url);
  // Just the address is changed, so the target must come through the dialog untouched.
  await userEvent.keyboard('{End}/b{Enter}');
  await expect.poll(() => editor.element.find('a').attr('href')).toBe('http://a.example/b');
  expect(editor.element.find('a').attr('target')).toBe('_top');
});

test('a link over two paragraphs keeps them apart', async () => {
  const editor = editorOf('<p>a [pump</p><p><b>seal]</b> b</p>');
  await press('Insert Link');
  await dialogIsReady(editor.modals?.url);
  await userEvent.keyboard('a.example{Enter}');
  // A link cannot sensibly span two paragraphs, so there is one in each, and the bold text keeps
  // its place in the second.
  await expect.poll(() => editor.element.find('a').length).toBe(2);
  // text() puts nothing between paragraphs, hence "pumpseal" although the two words stand apart on
  // the page.
  expect([
    editor.element
      .find('a')
      .map((_at, link) => link.textContent)
      .get(),
    editor.element.text(),
  ]).toEqual([['pump', 'seal'], 'a pumpseal b']);
  expect(editor.element.find('p')).toHaveLength(2);
});

test.each([true, false])(
  'typing goes on after a choice in the more menu (flex toolbar: %s)',
  async (useFlexToolbar) => {
    // At this width the command is reached through the more menu, whose use takes the focus out of
    // the text.
    await page.viewport(390, 800);
    const editor = editorOf('<p>a[]b</p>', { useFlexToolbar });
    await openMore();
    await page.getByRole('menuitem', { name: 'Center' }).click();
    await hasFocus(editor.element);
    await userEvent.keyboard('c');
    await shows(editor, '<p style="text-align: center;">acb</p>');
  },
);

test.each([true, false])(
  'on a phone, toolbar and colours stay in the page (flex toolbar: %s)',
  async (useFlexToolbar) => {
    await page.viewport(390, 800);
    // Right-to-left places the menus from the other side, where they could stick out of the
    // window.
    document.dir = 'rtl';
    editorOf('<p>[a]</p>', { useFlexToolbar });
    await openMore();
    await page.getByRole('menuitem', { name: 'Text Color' }).click();
    await expect.poll(() => $('#colorpicker-menu.is-open').length).toBe(1);
    // A wider page than the window would mean that something sticks out and the page scrolls
    // sideways.
    await expect.poll(() => document.documentElement.scrollWidth).toBeLessThanOrEqual(390);
  },
);

test('on a phone, the more menu inserts an image and leads to the source and back', async () => {
  await page.viewport(390, 800);
  // A data address spares the test a request to a server.
  const editor = editorOf('<p>a[]</p>', {
    image: { url: 'data:image/gif;base64,R0lG' },
    useSourceFormatter: true,
  });
  // The menu closes after a choice, so it is opened again for each one.
  const choose = async (name: string) => {
    await openMore();
    await page.getByRole('menuitem', { name }).click();
  };
  await choose('Insert Image');
  await press('Insert');
  await shows(editor, '<p>a<img src="data:image/gif;base64,R0lG"></p>');
  await choose('View Source');
  await hasFocus(editor.textarea);
  // Adds three line breaks and a letter to the source, so the count of lines has to grow while one
  // types.
  await userEvent.keyboard('{Enter}{Enter}{Enter}b');
  const [field] = editor.textarea ?? [];
  expect(editor.lineNumbers).toBeGreaterThanOrEqual(7);
  // There is one number for each counted line, and equal heights mean that the field has grown
  // with its text and does not scroll inside.
  expect([$('.line-numbers li').length, field?.scrollHeight]).toEqual([
    editor.lineNumbers,
    field?.clientHeight,
  ]);
  await choose('View Formatted Text');
  await hasFocus(editor.element);
  // Blanks and line breaks from the source are left out of the comparison; what matters is that
  // "a" and the "b" typed there both arrive.
  expect(editor.element.text().replace(/\s/g, '')).toBe('ab');
});
