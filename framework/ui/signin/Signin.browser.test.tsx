/*
 * Drives the sign-in screen in a real browser through the keyboard, with requests answered by a
 * server object in the same page. The user starts without a server address, is led from the error
 * to the connection settings, corrects the address, and then corrects a wrong password. Each step
 * starts from the focus and the field contents that the step before has left, so the order of the
 * key presses matters.
 */
import 'voskix/css/index.css';
import { render } from '@testing-library/react';
import { createServer } from 'tavrin-server/server';
import { expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { ApplicationActionCreator } from '../../actions/ApplicationActionCreator';
import { startBrowserEnvironment } from '../../common/device/browserEnvironment';
import { setEnvironment } from '../../core/environment';
import { SettingsService } from '../../services/SettingsService';
import { SigninStore } from '../../stores/SigninStore';
import { Signin } from './Signin';

const field = (name: string) => page.getByLabelText(name);
const focused = () => document.activeElement?.getAttribute('name');

test('a new user finds the way in with the keyboard alone', async () => {
  const server = createServer();
  await startBrowserEnvironment();
  setEnvironment({ fetch: server.fetch });
  await ApplicationActionCreator.initializeApp({ applicationId: 'VOKL', formFactor: '2' });
  await SettingsService.setIsORREXAPI(false);
  await SettingsService.setEndpointUrl('');
  await SettingsService.setOrrexApiClientId(''); // other files of this browser may have signed in at a gateway
  render(<Signin />);

  await expect.element(field('Username')).toBeVisible();
  await userEvent.keyboard('{Tab}mlind{Tab}wrong{Enter}');
  await expect.element(page.getByText('No Server Url entered')).toBeVisible();
  // The problem dialog offers Close first and Connection Settings second, so one Tab reaches the
  // way on.
  await userEvent.keyboard('{Tab}{Enter}');
  await expect.element(field('Server URL to connect to.')).toBeVisible();
  await userEvent.keyboard('{Tab}server.test/REST{Enter}');
  await expect.element(page.getByText(/An address looks like/)).toBeVisible();
  await userEvent.keyboard('{Home}https://{Enter}');
  await vi.waitFor(() => expect(document.querySelector('dialog')).toBeNull());
  expect(await SettingsService.getEndpointUrl()).toBe('https://server.test/REST');

  expect(focused()).toBe('signin-password');
  // The password field still holds 'wrong', so Enter alone sends it.
  await userEvent.keyboard('{Enter}');
  await expect.element(page.getByText('Invalid username and/or password')).toBeVisible();
  await userEvent.keyboard('{Enter}');
  await vi.waitFor(() => expect(focused()).toBe('signin-password'));
  // Leaving the field and tabbing back selects its content, so 'demo' replaces 'wrong' instead of
  // being added to it.
  await userEvent.keyboard('{Shift>}{Tab}{/Shift}{Tab}demo{Enter}');
  await vi.waitFor(() => expect(SigninStore.getCurrentUser()?.user.LoginName).toBe('mlind'));
});
