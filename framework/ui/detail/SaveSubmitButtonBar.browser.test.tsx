/*
 * Checks with real layout which buttons receive a tap right after the offline banner comes or
 * goes.
 */
import { act, render } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { setOfflineMode } from '../../core/net/connectivity';
import { OfflineBanner } from '../kit/notices/OfflineBanner';
import { SaveSubmitButtonBar } from './SaveSubmitButtonBar';

test('what the offline banner pushes takes no tap for a moment, and "Save" on the lower edge does', async () => {
  const { getByText } = render(
    <>
      <OfflineBanner />
      <button type="button">Form</button>
      <SaveSubmitButtonBar />
    </>,
  );
  const taking = () =>
    ['Form', 'Save', 'Cancel'].filter((name) => {
      // `elementFromPoint` gives the topmost element, so a covered button drops out of the list.
      const { x, y } = getByText(name).getBoundingClientRect();
      return document.elementFromPoint(x + 4, y + 4)?.textContent === name;
    });
  for (const isOffline of [true, false]) {
    act(() => setOfflineMode(isOffline));
    // Read directly after the change, while "Form" has just moved; `waitFor` then polls until it
    // takes taps again.
    expect(taking()).toEqual(['Save', 'Cancel']);
    await vi.waitFor(() => expect(taking()).toEqual(['Form', 'Save', 'Cancel']));
  }
});
