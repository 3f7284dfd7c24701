/*
 * Drives real editors in a DOM and checks them from outside: by their markup, their toolbar, the
 * text of the source view and the events they raise. The helpers read the toolbar and the font
 * picker, or record each "change" that reaches the container. Time is faked for every test, so a
 * delayed "change" arrives when a test moves the clock. Several tests go from the element to the
 * source view and back, since both hold the same content and neither may overwrite newer text in
 * the other.
 */
import $ from 'jquery';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { controlOf } from '../core/Control';
import '../fields/trackdirty/Trackdirty';
import { Editor } from './Editor';
import { editorOf, removeEditors } from './testing/editorOf';

/**
 * `which` is glued to the selector, so `:enabled` narrows the result to buttons that can be
 * pressed. An editor without a toolbar gives an empty list.
 */
const actionsOf = (editor: Editor, which = '') =>
  [...(editor.toolbar?.find(`.buttonset > button${which}`) ?? [])].map((button) => button.dataset.action);
const stylesOf = (editor: Editor) => controlOf(editor.fontPickerElem, 'fontpicker')?.supportedTagNames;
/**
 * Call it before the step under test, since earlier events are not counted. The handler sits on
 * the container, which an update keeps, so one count can span several builds.
 */
function changesOf(editor: Editor) {
  const heard = vi.fn();
  editor.container?.on('change', heard);
  return heard;
}
beforeEach(() => void vi.useFakeTimers());
afterEach(() => {
  // The editors go while the clock is still fake, so that a teardown meets the same timers that
  // the test started.
  removeEditors();
  vi.useRealTimers();
});

test('outside a field, header entries become a font picker and the editor still has a name', () => {
  const element = $('<main><div class="editor"></div></main>').appendTo('body').children();
  const editor = new Editor(element, {
    buttons: { editor: ['header1', 'header2', 'separator', 'bold', 'nonsense'] },
  });
  // Builds a second time from settings that the first build has already rewritten. The picker must
  // neither vanish nor double its styles.
  editor.updated();
  expect([actionsOf(editor), stylesOf(editor)]).toEqual([
    ['fontStyle', 'bold'],
    ['p', 'h1', 'h2'],
  ]);
  // `settle` takes the given `buttons` whole, so a list that the caller left out is not filled in
  // from the defaults.
  expect(editor.settings.buttons.source).toBeUndefined();
  expect([element.attr('aria-label'), element.attr('aria-labelledby')]).toEqual([
    'Rich Text Editor',
    undefined,
  ]);
});

test('a deprecated header setting becomes a style, with one warning', () => {
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {});
  // The editor is built twice here, by `editorOf` and by `updated`, yet the count below allows one
  // warning for both.
  expect(stylesOf(editorOf('', { secondHeader: 'h5' }).updated())).toEqual(['p', 'h5']);
  expect(warn).toHaveBeenCalledOnce();
  warn.mockRestore();
});

test('automation attributes reach the toolbar and the dialogs', () => {
  const editor = editorOf('', { attributes: [{ name: 'data-id', value: () => 'r' }] });
  const parts = [
    editor.toolbar,
    editor.modals?.url.find('input').last(),
    editor.modals?.image.find('button'),
  ];
  expect(parts.map((part) => part?.attr('data-id'))).toEqual([
    'r-editor-toolbar',
    'r-editor-modal-input1',
    'r-editor-modal-button0',
  ]);
});

/** An "input" as the browser tells it. */
const typed = () => $.Event('input', { originalEvent: new InputEvent('input', { inputType: 'insertText' }) });

test('a record that the page fills in by "input" does not count as modified later', () => {
  const editor = editorOf('<p>a</p>');
  const element = editor.element.attr('data-trackdirty', 'true').trackdirty();
  // This event has no `originalEvent`, unlike `typed()`. A "change" told after `resetdirty` would
  // mark the record as modified again, so the clock then runs well past the delay.
  element.html('<p>b</p>').trigger('input').trigger('resetdirty');
  vi.advanceTimersByTime(1000);
  expect([editor.textarea?.val(), element.hasClass('dirty')]).toEqual(['<p>b</p>', false]);
});

test('a burst of keys gives one "change", also after an H, with Ctrl, and under a dialog', () => {
  const editor = editorOf('<p>a</p>');
  const [heard, { element }] = [changesOf(editor), editor];
  element.attr('data-trackdirty', 'true').trackdirty().html('<p>ah</p>');
  $('<div class="modal is-visible">').appendTo('main');
  element.trigger(typed()).trigger($.Event('keyup', { which: 72, ctrlKey: true }));
  // At 399 ms the "change" is still waiting; by 1399 ms exactly one has come, though both an input
  // and a keyup were sent.
  vi.advanceTimersByTime(399);
  expect(heard).not.toHaveBeenCalled();
  vi.advanceTimersByTime(1000);
  expect([heard.mock.calls.length, editor.textarea?.val(), element.hasClass('dirty')]).toEqual([
    1,
    '<p>ah</p>',
    true,
  ]);
});

// In the second row the three inline nodes before the block share one new `p`, while the white
// space after it stays bare. With `br` as separator, loose text still gets a block, a `div`.
test.each([
  ['<p><br></p>', 'p', ''],
  ['a <b>b</b> c<p>d</p> ', 'p', '<p>a <b>b</b> c</p><p>d</p> '],
  ['a', 'br', '<div>a</div>'],
])('the reset makes of %s, parted by %s, "%s"', (html, paragraphSeparator, result) => {
  const editor = editorOf(html, { paragraphSeparator });
  editor.resetEmptyEditor();
  expect(editor.element.html()).toBe(result);
});

// No answer shows the element's own markup, and a text replaces it. A false value, the word in
// capitals or a rejection keeps the view shut, which the table writes as `undefined`.
test.each([
  [undefined, '<p>a</p>'],
  ['<i>b</i>', '<i>b</i>'],
  [Promise.resolve('c'), 'c'],
  ['FALSE', undefined],
  [0, undefined],
  [Promise.resolve(false), undefined],
  [$.Deferred().reject(), undefined],
])('the answer %j to "beforesourcemode" shows %j', async (answer, text) => {
  const editor = editorOf('<p>a</p>');
  editor.element.on('beforesourcemode', () => answer);
  editor.toggleSource();
  // The async form also lets promise callbacks run between timers; the plain one would check
  // before a promised answer had arrived.
  await vi.advanceTimersByTimeAsync(10);
  expect(editor.sourceViewActive() ? editor.textarea?.val() : undefined).toBe(text);
});

test('the source view tells of each input, and its text comes back cleaned', () => {
  const editor = editorOf('', { showHtmlView: true });
  const [heard, after] = [changesOf(editor), vi.fn()];
  editor.element.on('afterpreviewmode', (_event, html) => after(html));
  expect([actionsOf(editor, ':enabled'), editor.container?.hasClass('is-disabled')]).toEqual([
    ['visual'],
    false,
  ]);
  // In the source view the command writes tags into the text area. Its "change" is counted without
  // moving the clock, so it must be told at once.
  editor.execAction('bold');
  expect([editor.textarea?.val(), heard.mock.calls.length]).toEqual(['<b></b>', 1]);
  editor.textarea?.val('<ol type="A" start="2"><li>a</li></ol><p></p>');
  editor.execAction('visual');
  vi.advanceTimersByTime(0);
  // `start` survives because only pasted markup loses it; the empty `p` is dropped in both cases.
  expect(after).toHaveBeenCalledWith('<ol type="A" start="2"><li>a</li></ol>');
  expect(editor.element.attr('class')).toBe('editor type-u-alpha');
});

test('each "change" of the source view is told once, when the content is in place', () => {
  const editor = editorOf('<p>pu<b>m</b>p<br>a</p>', { useSourceFormatter: true });
  const told: string[] = [];
  // Records the markup at the moment of each event, so a "change" told before the element is
  // filled would show old content.
  editor.container?.on('change', () => void told.push(editor.element.html()));
  // Compared by identity later: a visit to the source view without an edit must bring back the
  // same nodes, not a fresh parse of the formatted text.
  const paragraph = editor.element[0]?.firstChild;
  editor.toggleSource();
  editor.textarea?.trigger('blur');
  editor.toggleSource();
  expect([told, editor.element[0]?.firstChild]).toEqual([[], paragraph]);
  editor.toggleSource();
  editor.textarea?.val('<p>b</p>').trigger('input').trigger('blur');
  editor.toggleSource();
  expect(told).toEqual(['<p>b</p>']);
});

test('the source view shows the next record that the page fills in, and keeps what is typed as it is', () => {
  const editor = editorOf('<p>a</p>');
  editor.toggleSource();
  // The parser closes the first `p` when the second opens, so the element gets two paragraphs
  // while the text area keeps the unfinished text.
  const source = editor.textarea?.val('<p>a<p> b').trigger('input');
  expect([source?.val(), editor.element.html()]).toEqual(['<p>a<p> b', '<p>a</p><p> b</p>']);
  editor.element.html('<p>c</p>').trigger('change');
  expect(source?.trigger('blur').val()).toBe('<p>c</p>');
  editor.toggleSource();
  expect(editor.element.html()).toBe('<p>c</p>');
});

test('an update loses neither typed source nor a waiting "change", and keeps the first link values', () => {
  const editor = editorOf('<p>a</p>');
  const heard = changesOf(editor);
  editor.element.trigger(typed());
  editor.settings.anchor.url = 'http://last.example';
  // No event follows this new text, so only the teardown in the next update can find it. That
  // makes the second "change"; the first was the typed input, flushed by this update.
  editor.updated({ showHtmlView: true }).textarea?.val('<p>b</p>');
  editor.updated({ showHtmlView: false });
  expect([heard.mock.calls.length, editor.element.html(), editor.sourceViewActive()]).toEqual([
    2,
    '<p>b</p>',
    false,
  ]);
  expect(editor.settings.anchor).toMatchObject({
    defaultUrl: 'https://www.example.com',
    defaultTargetText: 'NewWindow',
  });
});

test('read-only lasts over an update, and a preview leaves the source view', () => {
  const editor = editorOf('<p>a</p>');
  editor.readonly();
  // `build` finds the state again in the class `is-readonly`, which the teardown leaves on the
  // element.
  editor.updated({ showHtmlView: true });
  expect([editor.element.attr('contenteditable'), actionsOf(editor, ':enabled')]).toEqual(['false', []]);
  editor.setPreviewMode();
  expect([editor.element.attr('class'), editor.element.attr('role'), editor.element.html()]).toEqual([
    'editor',
    undefined,
    '<p>a</p>',
  ]);
  expect(editor.container?.hasClass('is-preview')).toBe(true);
  expect(editorOf('', { preview: true }).toolbar).toBeUndefined();
});

test('a click on a link of the content goes to `onLinkClick`', () => {
  const onLinkClick = vi.fn();
  const editor = editorOf('<a href="#" data-url="a.example">a</a>', { onLinkClick });
  const click = $.Event('click');
  editor.element.find('a').trigger(click);
  // The address comes from `data-url`, not from the `href` of `#`.
  expect([onLinkClick.mock.calls[0]?.[1].url, click.isDefaultPrevented()]).toEqual(['a.example', true]);
});
