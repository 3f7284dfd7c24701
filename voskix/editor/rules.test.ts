/*
 * Checks the editor's text rules with tables of input and expected output: which toolbar entries
 * survive an exclusion, what a link target resolves to, which address a typed text becomes, and
 * how markup is broken into lines. The functions are called directly with plain values, so no
 * editor is built.
 */
import { expect, test } from 'vitest';
import { fixLinkFormat } from './commands/linkValues';
import { withLinkDefaults, withoutExcluded } from './prepare';
import { breakLines, formatHtml } from './source/formatHtml';

// Without "c", the second separator would follow the first and is dropped. Excluding the separator
// itself changes nothing, because separators are judged only by what was kept before them.
test.each([
  ['b', 'a | c | d |'],
  ['c', 'a b | d |'],
  ['a b d', 'c |'],
  ['|', 'a b | c | d |'],
])('excluding "%s" from "a b | c | d |" leaves "%s"', (excluded, left) => {
  const names = (text: string) => text.replaceAll('|', 'separator').split(' ');
  expect(withoutExcluded(names('a b | c | d |'), names(excluded))).toEqual(names(left));
});

// Names match in either case, a blank target falls back to SameWindow, and an unknown name such as
// "manuals" serves as its own value.
test.each([
  ['NewWindow', '_blank', 'NewWindow'],
  ['samewindow', '', 'samewindow'],
  [' ', '', 'SameWindow'],
  ['manuals', 'manuals', 'manuals'],
])('the target "%s" gives links "%s"', (target, defaultTarget, defaultTargetText) => {
  expect(withLinkDefaults({ target })).toMatchObject({
    target: defaultTarget,
    defaultTarget,
    defaultTargetText,
  });
});

test.each([
  [' pumps.example/a ', 'http://pumps.example/a'],
  ['depot:8080/a', 'http://depot:8080/a'],
  ['https://a.example', 'https://a.example'],
  ['tel:112', 'tel:112'],
  ['/manuals', '/manuals'],
  ['ann@a.example', 'mailto:ann@a.example'],
  ['erp://order/1', ''],
  ['java\tscript:alert(1)', ''],
])('the typed address "%s" links to "%s"', (typed, url) => {
  expect(fixLinkFormat(typed)).toBe(url);
});

test.each([
  ['<ul><li>a  b</li></ul>', '<ul>\n  <li>\n    a b\n  </li>\n</ul>'],
  ['<p>a<br>b</p>', '<p>\n  a\n  <br>\n    b\n</p>'],
  ['<colgroup><col></colgroup><hr>', '<colgroup>\n  <col>\n</colgroup>\n<hr>'],
  ['<p>a<b>1 > 0</b> <i>c</i></p>', '<p>\n  a<b>1 > 0</b> <i>c</i>\n</p>'],
  ['<div>a<pre>b\n\n  c</pre></div>', '<div>\n  a\n  <pre>b\n\n  c</pre>\n</div>'],
])('%s is indented and loses nothing', (html, text) => {
  expect(formatHtml(html, 2)).toBe(text);
});

// White space shrinks to one space first, so only a paragraph followed by space gets the empty
// line.
test('the source breaks after spaced paragraphs, breaks and quotations, and leaves a pre alone', () => {
  expect(breakLines(' <p>a</p>\n <p>b<br />c</p><blockquote>d</blockquote> <pre>e\n  f</pre>')).toBe(
    '<p>a</p>\n\n<p>b<br>\nc</p><blockquote>d</blockquote>\n\n<pre>e\n  f</pre>',
  );
});
