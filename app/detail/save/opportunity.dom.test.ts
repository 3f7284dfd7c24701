import { expect, test } from 'vitest';
import { inDetail } from '../testing/inDetail';

const OPPORTUNITIES = 22;

test.each(['at once', 'as a draft'])(
  'a new opportunity that is saved %s is created on the server',
  async (how) => {
    const app = await inDetail(3);
    const { sendChange } = await import('tavrin-common/api/upload/senders');
    const P1 = app.onServer('Account').all()[0]?.PrimaryKey;
    app.ParamLocalStorage.addParams({ P1 });
    await app.open(OPPORTUNITIES);
    app.type('Opportunity', { Description: 'A second boiler' });
    const key = app.record().current.Opportunity?.PrimaryKey;

    await (how === 'at once' ? app.upload() : app.save());
    const kept = await app.stored(key);
    if (kept?.status === 'CACHED_NEW') await app.during(sendChange(kept));
    await app.sync();
    expect(app.onServer('Opportunity').where({ Description: 'A second boiler' })).toMatchObject([
      { AccountID: P1 },
    ]);
  },
);
