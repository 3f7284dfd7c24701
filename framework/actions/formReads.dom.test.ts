/*
 * Checks reads and lookups that supply forms: dialogs, pages of sales people, signatures and
 * mapped values. The tests share no data and start from different creators; those that need the
 * device's stores call withChanges before they import anything else.
 */
import { expect, test, vi } from 'vitest';
import { TableIDs } from '../common/constants';
import { withChanges } from './testing/withChanges';

test('a form comes from the device, else from the server; one that neither has fails once', async () => {
  const { during, reads, actions } = await withChanges();
  const { DialogActionCreator } = await import('./DialogActionCreator');
  const { DialogAPI } = await import('../api/DialogAPI');
  const { DetailStore } = await import('../stores/DetailStore');
  // Forgets the reads made during the setup, so that the empty list below proves that the dialog
  // came from the device.
  reads.length = 0;
  await DialogActionCreator.fetchDialog(TableIDs.ServiceLine, '2', true);
  expect([actions, reads]).toEqual([['FETCH_DIALOG_FOR_INLINE_EDIT_DONE'], []]);

  // From here on the device has no dialog to offer, and the next one can only come from the
  // server.
  vi.spyOn(DialogAPI, 'getParsedDialogMeta').mockRejectedValue(new Error('Not in the base data'));
  await during(DialogActionCreator.fetchDialog(TableIDs.ServiceLine, '2'));
  expect(DetailStore.getMainTableName()).toBe('ServiceLine');
  await during(DialogActionCreator.fetchDialog('UNKNOWN', '2'));
  // The first action belongs to the inline edit above. The unknown table adds a single failure.
  expect(actions.slice(1)).toEqual(['FETCH_DIALOG_DONE', 'FETCH_DIALOG_FAILED']);
});

test('a page of sales people that is asked for twice is appended once', async () => {
  await withChanges();
  const { SalesPersonResponsibleActionCreator: picker } = await import(
    './SalesPersonResponsibleActionCreator'
  );
  const { SalesPersonResponsibleStore: store } = await import('../stores/SalesPersonResponsibleStore');
  await picker.fetchSalesPerson('', 4);
  // Both calls start before either has an answer. Two pages of 4 make 8 different people;
  // appending the page twice would give 12.
  await Promise.all([picker.fetchSalesPersonNextPage('', 4), picker.fetchSalesPersonNextPage('', 4)]);
  const identifiers = store.getSearchResult().map(({ Identifier }) => Identifier);
  expect([identifiers.length, new Set(identifiers).size, store.getPageNumber()]).toEqual([8, 8, 2]);
  // A new search starts again at the first page.
  await picker.fetchResponsible('', 4);
  expect(store.getPageNumber()).toBe(1);
});

test('a signature is read from its document, and one without its attributes is a failure', async () => {
  const { KabroActionCreator } = await import('./KabroActionCreator');
  const { KabroService } = await import('../services/KabroService');
  const read = (attr: { name: string; value: string }[]) => {
    const item = [{ id: '1', pid: 'P', createdTS: 'T', resrs: { res: [{ url: 'U' }] }, attrs: { attr } }];
    vi.spyOn(KabroService, 'searchItemInKabro').mockResolvedValue({ items: { searchCount: '1', item } });
    return KabroActionCreator.getTechSignatureInKabro('1');
  };
  // An empty text is still an attribute and gives empty comments, whereas leaving it out makes the
  // read fail.
  const label = { name: 'VOKL_Label', value: 'J. Smith' };
  expect(await read([label, { name: 'VOKL_Text', value: '' }])).toEqual({
    ok: true,
    result: { url: 'U', pid: 'P', signedDate: 'T', signedByName: 'J. Smith', comments: '' },
  });
  expect(await read([label])).toMatchObject({ ok: false });
});

test('a choice hands the other fields the values that its definition names', async () => {
  const { ChangeValuesActionCreator } = await import('./ChangeValuesActionCreator');
  const definition = { SupportedTypes: [{ Value: 'A', Columns: { 'Account.City': 'Oslo' } }] };
  // The choice 'a' finds the type 'A' regardless of case, and Account.City is handed on as City,
  // without its table. 'B' matches no type and fails.
  expect(await ChangeValuesActionCreator.setMappedValues(definition, 'a', 'Account.TypeCODE')).toEqual({
    ok: true,
    result: { City: 'Oslo', controlName: 'Account.TypeCODE' },
  });
  expect(await ChangeValuesActionCreator.setMappedValues(definition, 'B', '')).toMatchObject({ ok: false });
});
