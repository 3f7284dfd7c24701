/*
 * Fills small templates through `Tmpl.compile` and compares the whole markup, with the template
 * itself as the title of each case.
 */
import { expect, test } from 'vitest';
import { Tmpl } from './Tmpl';

const items = [{ name: 'a' }, { name: 'b' }];
/**
 * The kids have no `row` of their own and find it in the context of the root. Each needs its own
 * `kids`, even if empty or 0: without it, a kid would inherit the list that it is in, and `row`
 * would call itself without end.
 */
const tree = {
  name: 'root',
  row: '<i>{{name}}</i>{{#kids}}{{>row}}{{/kids}}',
  kids: [
    { name: 'x', kids: [{ name: 'y', kids: [] }] },
    { name: 'z', kids: 0 },
  ],
};

test.each<[string, unknown, string]>([
  ['{{#items}}{{name}},{{/items}}{{^items}}none{{/items}}', { items }, 'a,b,'],
  ['{{#items}}{{name}},{{/items}}{{^items}}none{{/items}}', { items: [] }, 'none'],
  ['{{#list}}{{.}};{{/list}}', { list: ['x', 'y'] }, 'x;y;'],
  [
    '{{x}} {{{x}}} {{&x}}{{! a note }}',
    { x: `<b a="1">'` },
    `&lt;b a=&quot;1&quot;&gt;&apos; <b a="1">' <b a="1">'`,
  ],
  ['{{a.b}}{{#a.b}}no{{/a.b}}{{^a.b}}yes{{/a.b}}', {}, 'yes'],
  ['{{a.b.c}} {{n}}', { a: { b: { c: 1 } }, n: 0 }, '1 0'],
  [
    '{{#set}}{{#value}} value="{{value}}"{{/value}}{{label}};{{/set}}',
    { set: [{ value: '1', label: 'a' }, { label: 'b' }] },
    ' value="1"a;b;',
  ],
  ['{{#a}}1{{#a}}2{{/a}}3{{/a}}', { a: true }, '123'],
  [
    '{{#wrap}}{{name}}{{/wrap}}',
    { name: 'n', wrap: (body: string, fill: (text: string) => string) => `<b>${fill(body)}</b>` },
    '<b>n</b>',
  ],
  ['{{>row}}', tree, '<i>root</i><i>x</i><i>y</i><i>z</i>'],
  ['<li>{{name}}</li>', items, '<li>a</li><li>b</li>'],
])('%s', (template, data, expected) => {
  expect(Tmpl.compile(template, data)).toBe(expected);
});
