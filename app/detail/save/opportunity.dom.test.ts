/*
 * Follows a new opportunity from the customer's form to the server. It is uploaded directly, saved
 * and then sent by the upload of cached transactions, or saved offline and sent once the
 * connection is back. All three have to end in one record under the same customer.
 */
import { expect, test } from 'vitest';
import { inDetail } from '../testing/inDetail';

const OPPORTUNITIES = 22;

test.each(['at once', 'as a draft', 'without a network'])(
  'a new opportunity that is saved %s is created on the server',
  async (how) => {
    const app = await inDetail(3);
    const { uploadAllCacheTransactions } = await import(
      'tavrin-common/actions/transactions/transactionUploads'
    );
    // Set before the form opens, because the save files the opportunity under this parameter.
    const P1 = app.onServer('Account').all()[0]?.PrimaryKey;
    app.ParamLocalStorage.addParams({ P1 });
    await app.open(OPPORTUNITIES);
    // The form offers the contacts of this customer.
    expect(app.record().current.Opportunity?.AccountID).toBe(P1);
    app.type('Opportunity', { Description: 'A second boiler' });
    const Key = String(app.record().current.Opportunity?.PrimaryKey);

    if (how === 'without a network') app.device.setConnection('none');
    await (how === 'at once' ? app.upload() : app.save());
    // A draft is sent by the transaction manager's upload alone.
    if (how === 'as a draft')
      await app.during(uploadAllCacheTransactions([{ Key, ServiceAssignmentID: null }]));
    app.device.setConnection('wifi');
    await app.device.advance(60_000);
    expect(app.onServer('Opportunity').where({ Description: 'A second boiler' })).toMatchObject([
      { AccountID: P1 },
    ]);
  },
);
