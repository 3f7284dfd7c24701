/*
 * Plays an installation through the rendered form: a selection is dispatched, a part is picked
 * from the dialog, and both the visible field and the store are checked.
 */
import 'tavrin-common/ui/testing/jsdom';
import { fireEvent, render, screen, waitFor } from '@testing-library/react';
import { atWork } from 'tavrin-common/actions/testing/atWork';
import { AsBuiltTransactionCodes } from 'tavrin-common/common/constants';
import { expect, test } from 'vitest';

test('whoever installs a part picks it from the list, and the form has its number and serial number', async () => {
  const { dispatch, DetailStore } = await atWork([], () => undefined);
  const { AsBuiltRemoveInstallContainer } = await import('./AsBuiltRemoveInstallContainer');
  // Has to come before `render`, since the container reads the selection once, at its first
  // render.
  dispatch('SET_AS_BUILT_REMOVE_INSTALL', {
    transactionCode: AsBuiltTransactionCodes.Install,
    asBuiltStructure: {},
    serviceAssignment: {},
  });
  render(<AsBuiltRemoveInstallContainer onLeave={() => undefined} />);
  const serial = await screen.findByLabelText<HTMLInputElement>(/^Serial number/);
  fireEvent.click(screen.getByRole('button', { name: 'Select the part to install' }));
  fireEvent.click(await screen.findByRole('button', { name: /TR-0102/ }));
  // The picked value travels through the store back into the field, so the check repeats until it
  // has arrived.
  await waitFor(() => expect(serial.value).toBe('TR-0102'));
  // `queryByRole` gives null for a missing dialog, where `getByRole` would throw.
  expect(screen.queryByRole('dialog')).toBeNull();
  expect(DetailStore.getCurrentEntities(true).AsBuiltStructure).toMatchObject({
    ComponentProductNo: 'TROLLEY-5',
    ComponentSerialNumber: 'TR-0102',
  });
});
