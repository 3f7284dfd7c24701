/*
 * Follows a photo and a signature that the server refuses, from upload to removal in the document
 * list. Both are sent and refused before the dialog is rendered, so the rows come from what the
 * device has kept. Each is then given up in its row, and the end state must hold nothing left to
 * send.
 */
import 'tavrin-common/ui/testing/jsdom';
import { act, cleanup, fireEvent, render, screen, waitFor } from '@testing-library/react';
import { afterEach, expect, test } from 'vitest';
import { DOCS, signatureOf, withDocuments } from '../testing/withDocuments';

afterEach(cleanup);

test('a refused photo and signature are listed with the reason, and given up there', async () => {
  const work = await withDocuments({ features: { HandlingMultipleSignatures: true } });
  const { KabroActionCreators, LocalCache, server, device, id, letArrive } = work;
  const { StatusFlowLocalStorage } = await import('../../base/state/StatusFlowLocalStorage');
  StatusFlowLocalStorage.saveCustomerSignatureMultipleEnabledStorage(true);
  const failure = { kind: 'error', status: 400, text: 'Too large' } as const;
  // The failure is not used up by the first upload, so the signature meets the same 400 as the
  // photo.
  server.failures.order({ on: '/api/items?', times: 'always', failure });
  await KabroActionCreators.uploadImageToKabro({
    ...{ ...work.assignment, timestamp: '05-01-2026 09:00:00', description: 'The pump', base64Image: 'SlBH' },
    ...{ filename: 'photo', mimetype: 'image/jpeg' },
  });
  await KabroActionCreators.uploadSignatureToKabro(work.assignment, signatureOf('Ines'));
  await letArrive();

  const { ViewDocumentDialog } = await import('./ViewDocumentDialog');
  render(
    <ViewDocumentDialog
      assignmentId={id}
      docParams={{ ...DOCS, serviceAssignment: { serviceAssignmentID: id } }}
      onClose={() => undefined}
    />,
  );
  await act(() => device.advance(1_000));
  // The photo is found by its timestamp as the list shows it, the signature by the name of its
  // signee.
  for (const document of ['01/05/2026 9:00 AM', 'Ines']) {
    const row = (await screen.findByText(document)).closest('li') as HTMLElement;
    expect(row.textContent).toContain('Too large');
    // The button is looked up again for each of the two clicks, as the first may have changed the
    // row.
    for (let taps = 2; taps > 0; taps--)
      fireEvent.click(row.querySelector('button:not([disabled])') as Element);
    await act(() => device.advance(1_000));
    await waitFor(() => expect(screen.queryByText(document)).toBeNull());
  }
  // A vanished row is not enough: a leftover record or queue entry could still be sent later.
  expect(await LocalCache.getCachedTransactionsPerAssignment(id)).toEqual([]);
  expect(await work.zelk.queueManager.getQueueIdForAllNonEmptyQueues()).toEqual([]);
});
