/*
 * Checks the clean-up of markup as text in and text out, one table row for each kind of input, and
 * then the simpler stripping of attributes by pattern.
 */
import { expect, test } from 'vitest';
import { getCleanedHtml } from './cleanHtml';
import { stripAttribute } from './styles';

/**
 * The outer span's text, a dot and two spaces, trims to the bare bullet that `listBullets` looks
 * for.
 */
const bullet = (text: string) =>
  `<p class=MsoList><span style="font-family:Symbol"><span>·<span>&nbsp; </span></span></span>${text}</p>`;

// Among the empty elements, `b` and the link stay because their opening tags hold a `b` or a
// slash, while `i` goes. The address in `background` splits at its colons into three parts, so
// that declaration is dropped.
test.each([
  ['nothing', undefined, ''],
  ['text', '1 < 2  &  3', '1 &lt; 2 &amp; 3'],
  [
    'attributes',
    '<ol start="3" ng-if="a" onclick="a()"><li>a</li></ol><ul class="x"><li>b</li></ul>',
    '<ol><li>a</li></ol><ul><li>b</li></ul>',
  ],
  [
    'styles',
    '<p style="margin:0; color: red;background:url(http://a/b)">a</p><b style="top:0">b</b>',
    '<p style="color: red;">a</p><b>b</b>',
  ],
  ['a page', '<html><head>\n<title>t</title><style>p{}</style></head><body><!-- c -->a</body></html>', 'a'],
  ['forms', 'a<style>p{}</style><form action="/x">b<input name="c"></form>', 'ab'],
  ['forms in a cell', '<td><form>b</form></td>', '<td>b</td>'],
  [
    'empty elements',
    'a<p> </p>b<p><span></span></p><ul><li></li></ul><i></i><b></b><a href="/"></a><br>',
    'a b<b></b><a href="/"></a><br>',
  ],
  [
    'empty cells',
    '<table><tbody><tr><td></td><td>a</td></tr></tbody></table>',
    '<table><tbody><tr><td></td><td>a</td></tr></tbody></table>',
  ],
  ['addresses that do not last', '<img src="blob:a" alt="b">', '<img alt="b">'],
  ['code', '<pre>a\n    b</pre>', '<pre>a\n    b</pre>'],
  ['text that looks like markup', '<p>a · b &gt; c style="x" ng-d</p>', '<p>a · b &gt; c style="x" ng-d</p>'],
  [
    'a word processor',
    '<p class=MsoNormal>a\nb<o:p></o:p><s>c</s><img src="file:///a.png"><span style="mso-spacerun: yes">    </span>d<applet>e</applet></p>',
    '<p>a b<strike>c</strike> &nbsp; d</p>',
  ],
  [
    'an online document',
    '<b style="font-weight:normal"><p>a</p></b><b style="mso-bidi-font-weight:normal">b</b>',
    '<p>a</p><b>b</b>',
  ],
  ['bullets', `${bullet('a')}\n${bullet('b')}<p>c</p>`, '<ul><li>a</li><li>b</li></ul><p>c</p>'],
])('cleaning %s', (_name, html, cleaned) => {
  // `isPasted` is left at its default of true, which is why the first list loses its `start`.
  expect(getCleanedHtml(html)).toBe(cleaned);
});

// The pattern finds the attribute, and the name only decides between removal and reduction.
// Nothing is parsed, so the open `p` stays open.
test('stripping an attribute from a text removes it, but only reduces a style', () => {
  const html = '<p start="1" style="margin:0;color:red">';
  expect(stripAttribute(html, 'start', / start=".*?"/g)).toBe('<p style="margin:0;color:red">');
  expect(stripAttribute(html, 'style', / style=".*?"/g)).toBe('<p start="1" style="color:red;">');
});
