/*
 * Both labels get the same words, so the result doesn't depend on which hindrance applies; a full
 * stop is added only where the text lacks one.
 */
import { expect, test } from 'vitest';
import { setTexts } from '../facts/texts';
import { noConnectionText } from './noConnectionText';

test.each(['You are offline', 'You are offline.'])(
  '"%s" is a sentence of its own before the next one',
  (why) => {
    setTexts(
      ['Label_NoInternetConnection', 'Label_OfficeNotReached'].map((KeyValue) => ({
        KeyValue,
        Description: why,
      })),
    );
    expect([noConnectionText(), noConnectionText('Try again later.')]).toEqual([
      why,
      'You are offline. Try again later.',
    ]);
  },
);
