/*
 * Checks the order in which listeners hear an action when one waits for another, and that waiting
 * outside a dispatch throws.
 */
import { expect, test } from 'vitest';
import { ActionDispatcher } from './CommonDispatcher';

test('a listener that waits for a later one hears the action after it, and each hears it once', () => {
  const dispatcher = new ActionDispatcher<{ SAVED: undefined }>();
  const heard: string[] = [];
  dispatcher.register(() => {
    // `list` is assigned below, before the dispatch first runs this listener.
    dispatcher.waitFor([list]);
    heard.push('count');
  });
  const list = dispatcher.register(() => heard.push('list'));
  dispatcher.dispatch('SAVED');
  expect(heard).toEqual(['list', 'count']);
  expect(() => dispatcher.waitFor([list])).toThrow('while an action is dispatched');
});
