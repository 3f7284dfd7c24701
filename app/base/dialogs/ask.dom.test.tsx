/*
 * Renders the real dialog host and checks that a sign-out treats dialogs differently, depending on
 * whether authenticated requests were locked when each was opened.
 */
import 'tavrin-common/ui/testing/jsdom';
import { act, render, screen } from '@testing-library/react';
import { dispatch } from 'tavrin-common/common/dispatch/CommonDispatcher';
import { settings } from 'tavrin-common/core/settings';
import { DialogHost } from 'tavrin-common/ui/kit/dialogs/DialogHost';
import { expect, test } from 'vitest';
import { ask, tell } from './ask';

test('a sign-out closes what was open without an answer, and leaves the notice that says why', async () => {
  render(<DialogHost />);
  const question = ask({ message: 'Delete it?' });
  // Must stand between the two dialogs: the question is already registered for closing, while the
  // notice, opened under the lock, is not.
  settings.remember('authenticatedRequestsLocked', 'TRUE');
  void tell('Sign in again');
  act(() => dispatch('SIGNOUT_DONE'));
  expect(await question).toBeUndefined();
  await screen.findByText('Sign in again');
  expect(screen.queryByText('Delete it?')).toBeNull();
});
