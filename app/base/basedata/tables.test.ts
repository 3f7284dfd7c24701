import { BaseDataDbService } from 'tavrin-common/services/basedata/BaseDataDbService';
import { expect, it, vi } from 'vitest';
import { readTableNames } from './tableDescriptions';

it('only names that are not known yet are read', async () => {
  const read = vi
    .spyOn(BaseDataDbService, 'fetchTableDescriptions')
    .mockImplementation(async (ids) =>
      ids.map((PrimaryKey) => ({ PrimaryKey, SimpleName: `Name ${PrimaryKey}` })),
    );
  await readTableNames(['A']);
  expect(await readTableNames(['a', 'B'])).toEqual({ a: 'Name A', B: 'Name B' });
  // The second call reads only 'B', because 'a' matches the 'A' kept by the first.
  expect(read.mock.calls).toEqual([[['A']], [['B']]]);
});
