/*
 * Checks the tag control in a DOM, from its making through clicks to its removal. Tags are made
 * either from an element of the page through the jQuery plugin or from a record through the
 * constructor, and are then judged by their markup, their settings and the events they send. The
 * tests share the document's body, which is emptied after each one, so that counts and lookups by
 * id find only the tags of the test that runs.
 */
import $ from 'jquery';
import { afterEach, expect, test, vi } from 'vitest';
import { controlOf } from '../../core/Control';
import '../../locale/english';
import { Tag } from './Tag';

afterEach(() => void $('body').empty());
const add = (markup: string) => $(markup).appendTo('body');
/**
 * Gives false if a handler cancelled the click and true if the browser may follow it. A missing
 * element gives undefined, which fails both expectations.
 */
const click = (element?: Element | null) =>
  element?.dispatchEvent(new MouseEvent('click', { bubbles: true, cancelable: true }));

test('a bare element becomes the content, and gives its id, classes and audible text to the tag', () => {
  // The escaped b must stay text all the way through; if it were parsed on the move into the tag,
  // the markup compared below would differ.
  const link = add('<a id="own" class="info alert" href="#job"><i class="audible">Job </i>&lt;b&gt;7</a>');
  link.tag({ id: 'other', content: 'ignored' });
  const tag = controlOf(link, 'tag');
  expect(tag?.settings).toMatchObject({ id: 'other', style: 'info', href: '#job', audibleContent: 'Job ' });
  // The element's own id wins over the given one on the tag, although the settings keep 'other'.
  // Of its two classes only info is taken over as the style.
  expect(link.parent().is('span#own.tag.info:not(.alert)')).toBe(true);
  expect(link.parent().html()).toBe(
    '<span class="audible">Job </span><a class="tag-content" href="#job">&lt;b&gt;7</a>',
  );

  // A second call changes the existing tag instead of wrapping it again: the count stays 1, the
  // new style replaces info, and the empty content leaves the old text.
  link.tag({ content: '', style: 'good' });
  expect([$('.tag').length, $('.tag.good:not(.info)').text()]).toEqual([1, '<b>7']);
});

test('a tag from a record: content is cleaned, its address checked, its state kept', () => {
  const content = '<b>Pump</b><img src="x" onerror="alert(1)">';
  const tag = new Tag(null, {
    content,
    href: 'javascript:alert(1)',
    id: 'pump',
    parent: document.body,
    disabled: true,
  });
  // Harmless markup survives the cleaning, and only the onerror handler is dropped from the image.
  expect($('#pump .tag-content').html()).toBe('<b>Pump</b><img src="x">');
  expect([tag.contentElement?.hasAttribute('href'), tag.disabled, 'id' in tag.settings]).toEqual([
    false,
    true,
    false,
  ]);
  expect(new Tag().element.textContent).toBe(' ');
});

// A link is followed unless its handler returns false or its address is a bare '#'.
test.each([
  ['#job', undefined, true],
  ['#job', false, false],
  ['#', undefined, false],
])('a click on the link %s whose handler gives %s is let through: %s', (href, answer, isFollowed) => {
  const clickHandler = vi.fn(() => answer);
  const tag = new Tag(null, { href, clickHandler, parent: document.body });
  expect(click(tag.contentElement)).toBe(isFollowed);
  expect(click(tag.element.querySelector('.btn-linkable'))).toBe(isFollowed);
  // Two clicks, one on the content and one on the linkable button, call the handler once each with
  // the tag.
  expect(clickHandler.mock.calls).toEqual([[tag], [tag]]);
});

test('it is dismissed by its button or by Backspace, unless it is disabled', () => {
  const parent = add('<div>');
  const heard: unknown[] = [];
  // Whether the tag is still connected shows the order: the first event comes while it is in the
  // page, the second when it is gone.
  parent.on('beforetagremove aftertagremove', ({ type }, tag: Tag) =>
    heard.push([type, tag.element.isConnected]),
  );
  const dismissHandler = vi.fn();
  const tag = new Tag(null, { href: '#', dismissible: true, dismissHandler, parent: parent[0] });
  const press = (key: string) => parent.find('a').trigger($.Event('keydown', { key }));
  tag.disable();
  press('Backspace');
  click(tag.dismissibleBtn);
  expect(tag.contentElement?.tabIndex).toBe(-1);
  tag.enable();
  press('Delete');
  // Still empty after three attempts: Backspace and the button while disabled, and Delete while
  // enabled.
  expect(heard).toEqual([]);
  press('Backspace');
  expect(heard).toEqual([
    ['beforetagremove', true],
    ['aftertagremove', false],
  ]);
  expect(dismissHandler).toHaveBeenCalledExactlyOnceWith(tag);
});
