/*
 * Tests a list of tags in the DOM: how it gathers them from markup, records and instances, and
 * where the focus goes as they are dismissed. The lists stand in the body, since an element
 * outside the document takes no focus. Texts are read from the page and lengths from the list, so
 * the two can differ while a tag is not yet drawn.
 */
import $ from 'jquery';
import { afterEach, expect, test } from 'vitest';
import '../../locale/english';
import { Tag } from '../tag/Tag';
import { TagList } from './TagList';

afterEach(() => void $('body').empty());
/**
 * Each character becomes one dismissible tag, so 'ab' gives two. The shared settings are spread
 * last and win over the others.
 */
const listOf = (contents: string, shared = {}, markup = '') =>
  new TagList($('<div>').html(markup).appendTo('body')[0] as HTMLElement, {
    tags: [...contents].map((content) => ({ content, dismissible: true, ...shared })),
  });
const shown = (list: TagList) => $(list.element).find('.tag-content').text();

test('tags in the markup take the place of the given ones, also after an update', () => {
  // The link is only a content, so a new span is put around it, while the second element is a
  // whole tag and is used as it stands.
  const list = listOf(
    'z',
    {},
    '<a class="tag">a</a><span class="tag is-dismissible"><span class="tag-content">b</span></span>',
  );
  list.updated();
  expect([shown(list), list.length]).toEqual(['ab', 2]);
  list.tags[1]?.dismissibleBtn?.click();
  expect(shown(list)).toBe('a');
  list.updated({ tags: [] });
  expect([shown(list), list.element.className]).toEqual(['', 'empty']);
});

test('adds records and tags, and removes by content', () => {
  const list = listOf('ab');
  // The instance has no parent and enters the page only with render, so three texts show although
  // the list already holds four tags.
  const [, own] = list.add([{ content: 'c' }, new Tag(null, { content: 'd' })]);
  expect(shown(list)).toBe('abc');
  // The list already holds this instance, so adding it again makes no second entry.
  list.add(own as Tag);
  list.render();
  expect([shown(list), list.length]).toEqual(['abcd', 4]);
  expect(list.remove({ content: 'x' }, true)).toBeUndefined();
  list.remove({ content: 'b' }, true);
  expect([shown(list), list.length]).toEqual(['acd', 3]);
});

test.each([
  ['links', { href: '#' }],
  ['plain tags', {}],
])('the focus stays among %s that are dismissed', (_kind, shared) => {
  const list = listOf('abcd', shared);
  // Dismissed tags keep their index in the list. Pressing c focuses b; a has nothing before it, so
  // the first tag left, again b, is taken; from d the search goes back past the dismissed c to b.
  const focused = [2, 0, 3].map((index) => {
    list.tags[index]?.dismissibleBtn?.click();
    return document.activeElement?.closest('.tag')?.querySelector('.tag-content')?.textContent;
  });
  expect(focused).toEqual(['b', 'b', 'b']);
});

test('after a press with the pointer the list has the focus, and no neighbour: Enter would remove it', () => {
  const list = listOf('abc');
  // A call of click() has a detail of 0 and counts as the keyboard, so the pointer needs an event
  // with a detail of 1.
  list.tags[1]?.dismissibleBtn?.dispatchEvent(new MouseEvent('click', { bubbles: true, detail: 1 }));
  expect([shown(list), document.activeElement]).toEqual(['ac', list.element]);
});

test('beside a tag that takes no focus, the next one gets it', () => {
  const list = listOf('abc');
  // With neither a link nor a button, the first tag has nothing to focus, and the search falls
  // back to the first stop in the whole list.
  list.tags[0]?.updated({ dismissible: false });
  list.tags[1]?.dismissibleBtn?.click();
  expect(document.activeElement).toBe(list.tags[2]?.dismissibleBtn);
});

test('a dismiss handler may renew the list', () => {
  // The handler runs after b has left and before the focus moves. The two removals are b itself
  // and a, which goes when the list is renewed; b is not reported again.
  const list = listOf('ab', { dismissHandler: () => list.updated({ tags: [{ content: 'n', href: '#' }] }) });
  let removals = 0;
  $(list.element).on('aftertagremove', () => void removals++);
  list.tags[1]?.dismissibleBtn?.click();
  expect([document.activeElement?.textContent, removals]).toEqual(['n', 2]);
});

test.each<[string, () => unknown]>([
  ['TagList base element must be defined', () => new TagList($('<div>') as never)],
  ['No object was provided', () => listOf('').add(null as never)],
  ['no unique keys', () => listOf('').add({})],
  ['x is not an HTMLElement', () => listOf('').focusPreviousElement('x' as never)],
  ['does not exist within this TagList', () => listOf('').focusPreviousElement(document.body)],
])('it fails with "%s"', (message, run) => expect(run).toThrow(message));
