/*
 * Sends paste events made by script to editors in a real browser and compares the content that
 * results, so the expected markup is the joint outcome of cleaning, insertion and tidying. Later
 * tests hold a paste up or move the focus, to show that the insertion and the caret each end up in
 * the right place. The last one feeds hostile markup through pasting and through the source view.
 * In a starting text, [] marks the caret.
 */
import $ from 'jquery';
import { afterEach, expect, test, vi } from 'vitest';
import { userEvent } from 'vitest/browser';
import { ATTACKS } from '../testing/attacks';
import type { Editor } from './Editor';
import { editorOf, removeEditors } from './testing/editorOf';

/**
 * The browser inserts nothing by itself for an event made by script, so what arrives was put there
 * by the editor. The event must bubble, because image files are taken by a listener on the
 * document.
 */
function paste(editor: Editor, data: Record<string, string> | File): void {
  const clipboardData = new DataTransfer();
  if (data instanceof File) clipboardData.items.add(data);
  else for (const [type, text] of Object.entries(data)) clipboardData.setData(`text/${type}`, text);
  editor.element[0]?.dispatchEvent(
    new ClipboardEvent('paste', { clipboardData, bubbles: true, cancelable: true }),
  );
}
afterEach(removeEditors);

// With the setting on, text is split at each \r and \n and empty pieces yield nothing: 'a <
// b\r\n\r\nc' gives five pieces, three of them empty, hence two paragraphs.
test.each([
  [true, { plain: 'a < b\r\n\r\nc', html: '<b>x</b>' }, '<p>a &lt; b</p><p>c</p>'],
  [true, { plain: 'data:image/a".PNG' }, '<img src="data:image/a&quot;.PNG">'],
  [true, { plain: 'See plan.png' }, '<p>See plan.png</p>'],
  [false, { plain: '<b>a</b>' }, '<p>&lt;b&gt;a&lt;/b&gt;</p>'],
  [false, { plain: 'a\r\n\r\nb < c\n' }, '<p>a</p><p>b &lt; c</p>'],
  [
    false,
    { plain: 'x', html: '<span style="color:red;top:0">a</span>' },
    '<p><span style="color:red;">a</span></p>',
  ],
  [false, { html: '<img alt="a" id="b" style="color:red">' }, '<img alt="a">'],
])('as plain text: %s, %j arrives as %s', async (pasteAsPlainText, data, html) => {
  const editor = editorOf('', { pasteAsPlainText });
  paste(editor, data);
  await Promise.resolve(); // the watcher of insertions has had its turn
  expect(editor.element.html()).toBe(html);
});

test.each([
  ['white', 'background-color: #121212', false],
  ['white', 'background: #121212', true],
  ['#8b0000', 'background-color: white', true],
])('a text in %s with "%s" keeps its colour on a white page: %s', (color, ground, isKept) => {
  const editor = editorOf('');
  paste(editor, { html: `<p style="${ground}"><span style="color: ${color}">Seal leaks</span></p>` });
  expect(editor.element.text()).toBe('Seal leaks');
  expect(editor.element.find('span[style*="color"]').length > 0).toBe(isKept);
});

// The blanks outside the fragment go, but the tags there stay, since a copied row needs its table.
// In the first row the bare span is unwrapped after insertion.
test.each([
  ['<p>wa[]er</p>', '', '<span>t</span>', '', '<p>water</p>'],
  [
    '',
    '<table>\r\n',
    '<tr><td>a b</td></tr>',
    '\r\n</table>',
    '<table><tbody><tr><td>a b</td></tr></tbody></table>',
  ],
])(
  'into %s comes only what was copied, without the blanks around it',
  (text, before, copied, after, html) => {
    const editor = editorOf(text);
    const fragment = `<!--StartFragment-->${copied}<!--EndFragment-->`;
    paste(editor, { html: `<html>\r\n<body>\r\n${before}${fragment}${after}\r\n</body>\r\n</html>` });
    expect(editor.element.html()).toBe(html);
  },
);

// The editor saves its selection before it waits, so 'b' lands between 'a' and 'c'. The second
// editor's caret is put back afterwards, which is why 'y' follows 'x'.
test('a paste that a handler holds up lands at its place, wherever the focus has gone', async () => {
  const editor = editorOf('<p>a[]c</p>');
  const [held, after] = [$.Deferred(), vi.fn()];
  editor.element.on('beforepaste', () => held).on('afterpaste', (_event, data) => after(data));
  paste(editor, { html: 'b' });
  const other = editorOf('<p>x[]</p>');
  expect(editor.element.text()).toBe('ac');
  held.resolve();
  // Settling the deferred resumes the paste in a later task, so the result has to be polled for.
  await expect.poll(() => after.mock.calls).toEqual([[{ pastedData: 'b' }]]);
  await userEvent.keyboard('y');
  expect([editor.element.text(), other.element.text(), editor.pastedData]).toEqual(['abc', 'xy', null]);
});

test('who leaves at once after a paste, or before one is allowed, writes on where he is', async () => {
  const editor = editorOf('a[]');
  const input = $('<input>').appendTo('main');
  paste(editor, { html: 'b' });
  await userEvent.keyboard('{Tab}1');
  expect([input.val(), editor.textarea?.val()]).toEqual(['1', '<p>ab</p>']);
  const held = $.Deferred();
  editor.element.on('beforepaste', () => held);
  paste(editor, { html: 'c' });
  held.resolve();
  await expect.poll(() => editor.pastedData).toBeNull();
  await userEvent.keyboard('2');
  expect([input.val(), editor.element.text()]).toEqual(['12', 'abc']);
});

// Both editors listen on the document, and only the one that contains the event's target may act.
// The single byte 'x' is 'eA==' in base64.
test('an image file goes once into the plain-text editor that it was pasted into', async () => {
  const other = editorOf('<p>[]a</p>', { pasteAsPlainText: true });
  const editor = editorOf('<p>[]a</p>', { pasteAsPlainText: true });
  paste(editor, new File(['x'], 'a.png', { type: 'image/png' }));
  await expect.poll(() => editor.element.html()).toBe('<p><img src="data:image/png;base64,eA==">a</p>');
  expect(other.element.html()).toBe('<p>a</p>');
});

/** Markup that is harmless until a clean-up takes something out of it. */
const SPLICED = [
  '<img src=x on<!-- -->error=RUN>',
  '<p title=" start="><img alt="" title="><img src=x onerror=RUN>"></p>',
  '<p class=MsoNormal><a title="<!--">a</a><a title="--><img src=x onerror=RUN>">b</a></p>',
  '<a href="java<i></i>script:RUN">a</a>',
  '<a href="javaconsole.log(1);script:RUN">a</a>',
  '<td><form action="/away"><input name=a></form><style>*{display:none}</style>',
];
const DANGEROUS =
  'script, iframe, object, embed, frame, link, meta, base, animate, set, foreignObject, style, form, input';
/**
 * Blanks and control characters are dropped before the scheme is tested, because a browser ignores
 * tabs and line breaks inside an address.
 */
const isDangerous = (element: Element): boolean =>
  element.matches(DANGEROUS) ||
  [...element.attributes].some(
    ({ name, value }) =>
      name.startsWith('on') ||
      (/href|src|action|data/.test(name) &&
        /^(?:(?:java|vb)script:|data:text)/i.test(value.replace(/[\s\p{Cc}]/gu, ''))),
  );

const WAYS: Record<string, (editor: Editor, html: string) => void> = {
  pasted: (editor, html) => paste(editor, { html }),
  'pasted from a word processor': (editor, html) =>
    paste(editor, { html: `<p class=MsoNormal>a</p>${html}` }),
  'pasted as text': (editor, plain) => paste(editor, { plain }),
  'typed as source and left': (editor, html) => editor.textarea?.val(html).triggerHandler('blur'),
  'typed as source and shown': (editor, html) => {
    editor.element.addClass('source-view-active');
    editor.textarea?.val(html);
    editor.toggleSource();
  },
};

test.each(Object.keys(WAYS))('no known attack survives being %s', async (way) => {
  const editor = editorOf('', { buttons: {}, showHtmlView: way.includes('source') });
  const left: string[] = [];
  // Counts the samples whose 'ok' came through; without it, a way that inserted nothing at all
  // would pass.
  let arrived = 0;
  for (const attack of [...ATTACKS, ...SPLICED]) {
    editor.element.empty()[0]?.focus();
    WAYS[way]?.(editor, `ok${attack.replaceAll('RUN', 'window.attacked=1')}`);
    if (editor.element.text().includes('ok')) arrived++;
    if ([...editor.element.find('*')].some(isDangerous)) left.push(`${attack} left ${editor.element.html()}`);
  }
  // A handler on a broken image runs only once loading has failed, so one more failing image is
  // awaited before window.attacked is looked up.
  await new Promise((done) => Object.assign(new Image(), { onerror: done, src: 'x' }));
  expect([left, arrived, 'attacked' in window]).toEqual([[], ATTACKS.length + SPLICED.length, false]);
});
