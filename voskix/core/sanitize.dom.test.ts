/*
 * Tables of inputs and expected results for the text and markup helpers and for the two address
 * checks. The helpers are taken out of `xssUtils` and called bare, which works because none of
 * them reads `this`.
 */
import { expect, test } from 'vitest';
import { safeUrl } from './addresses';
import { plainText, xssUtils } from './sanitize';

const { ensureAlphaNumeric, escapeHTML, isUrlLocal, sanitizeHTML, stripTags, toCamelCase, unescapeHTML } =
  xssUtils;

// Removal repeats until nothing changes: `<<<b>b><b>b>x` becomes `<<b>b>x`, then `<b>x`, then `x`.
// `plainText` lets no tag run across another "<", so `<DN50 ` stays and `<b>` goes, where
// `stripTags` would take both as one tag. In `toCamelCase` the underscore is dropped before words
// are joined, hence `helloBigworld` with a small w.
test.each<[string, unknown, unknown]>([
  ['text keeps its signs', stripTags('a & b < c <i>d</i><!-- e -->'), 'a & b < c d'],
  [
    'a sign before a letter, where a text is shown',
    plainText('Pipe <DN50 <b>was</b> ordered'),
    'Pipe <DN50 was ordered',
  ],
  ['a tag that removals join together', stripTags('<<<b>b><b>b>x'), 'x'],
  ['allowed tags, in either case', stripTags('<b>a</b><I>c</I>', '<B>'), '<b>a</b>c'],
  [
    'allowed tags lose what could run',
    stripTags('<b onclick="x()" title="t">a</b>', '<b>'),
    '<b title="t">a</b>',
  ],
  ['numbers stay numbers', [stripTags(42), ensureAlphaNumeric(42)], [42, 42]],
  ['nothing', [stripTags(undefined), sanitizeHTML(null), xssUtils.stripHTML('')], ['', '', '']],
  ['an unclosed tag', xssUtils.stripHTML('a<>b<i>c<img src=x'), 'a<>bc'],
  [
    'plain names',
    [ensureAlphaNumeric('<b>a-1 é</b>'), toCamelCase('Hello big_world')],
    ['a-1', 'helloBigworld'],
  ],
  ['escaped text', escapeHTML(`<a b="c" d='e'>&\\`), '&lt;a b=&quot;c&quot; d=&apos;e&apos;&gt;&amp;&bsol;'],
  ['and back', unescapeHTML(`  ${escapeHTML(`<a b="c" d='e'>&\\`)}\n`), `  <a b="c" d='e'>&\\\n`],
  ['white space alone', unescapeHTML('  '), '  '],
  [
    'what is left unclosed or oddly named',
    ['a<img src=x onerror=y ', 'a<!-- b', 'a<x_y onclick=z>'].map((text) => stripTags(text)),
    ['a', 'a', 'a'],
  ],
  ['a plain value', sanitizeHTML('console.info & 1 < 2'), 'console.info & 1 < 2'],
  [
    'rows',
    sanitizeHTML('<tr onclick="x()"><td>a</td></tr><tr><td>b'),
    '<tr><td>a</td></tr><tr><td>b</td></tr>',
  ],
  [
    'cells',
    sanitizeHTML('<td><table><tbody></tbody></table></td>'),
    '<td><table><tbody></tbody></table></td>',
  ],
  ['allowed cells', stripTags('<tr><td><b>a</b></td></tr>', '<td>'), '<td>a</td>'],
  ['parts of a drawing', sanitizeHTML('7<tspan dy="2" onclick="x()">%</tspan>'), '7<tspan dy="2">%</tspan>'],
  [
    'fields keep their names, but none that would hide what every element has',
    sanitizeHTML(
      '<input id="title" name="name"><input id="role" name="part"><input name="tagName"><img name="title">',
    ),
    '<input id="title" name="name"><input id="role" name="part"><input><img>',
  ],
  [
    'addresses of the page and of other apps',
    sanitizeHTML('<img src="blob:a"><a href="geo:1,2">b</a><a href="xscript:c">c</a>'),
    '<img src="blob:a"><a href="geo:1,2">b</a><a>c</a>',
  ],
  ['console calls', sanitizeHTML('<p>a console.log("x", 1); b</p>'), '<p>a  b</p>'],
])('%s', (_, result, expected) => {
  // The results are worked out while the table is built, so a helper that throws stops the whole
  // file and not just its own row.
  expect(result).toEqual(expected);
});

test.each([
  ['#top', true],
  ['/', true],
  ['/home', true],
  ['~/x', true],
  ['//other.example', false],
  ['/\\other.example', false],
  ['/\t/other.example', false],
  ['\u0001/home', true],
  ['https://other.example', false],
  ['', false],
])('the address "%s" is local: %s', (url, local) => {
  expect(isUrlLocal(url)).toBe(local);
});

// A scheme counts only at the start of the address, so `javascript:` in a query or after `../` is
// harmless text. Case, tabs and line breaks do not hide it.
test.each([
  ['https://other.example/?next=javascript:x', true],
  ['tel:+4670', true],
  ['../javascript:x', true],
  ['data:image/png;base64,AA', true],
  ['javascript:x()', false],
  [' \u0001JaVa\tscript\n:x()', false],
  ['VBScript:x', false],
  ['data:text/html,x', false],
  ['data:,x', false],
])('the address %j may be used: %s', (url, isSafe) => {
  // An accepted address must come back unchanged, and a refused one gives way to the fallback,
  // here `#`.
  expect(safeUrl(url, '#')).toBe(isSafe ? url : '#');
});
