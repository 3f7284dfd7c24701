/*
 * Checks that `emit` lets the later handlers run before it throws the error of an earlier one.
 */
import { expect, test } from 'vitest';
import { EventEmitter } from './eventEmitter';

test('a handler that fails keeps nobody else from hearing', () => {
  const emitter = new EventEmitter();
  const heard: string[] = [];
  emitter.on('online', () => {
    throw new Error('broken');
  });
  emitter.on('online', () => heard.push('queues'));
  expect(() => emitter.emit('online')).toThrow('broken');
  expect(heard).toEqual(['queues']);
});
