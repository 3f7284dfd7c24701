/*
 * Runs the two form fields against a test server, from the button through the dialog to the values
 * handed back. The helpers record each requested address and open the index search, so a test can
 * check both what was asked and what the form receives.
 */
import '../../testing/jsdom';
import { cleanup, fireEvent, render, screen, waitFor } from '@testing-library/react';
import { filterGroup } from 'tavrin-server/data/keys';
import { afterEach, expect, test, vi } from 'vitest';
import { atWork } from '../../../actions/testing/atWork';

afterEach(cleanup);

/**
 * Mock factories are lifted above the imports, so the object they read has to be hoisted too.
 * Tests set the next scanned code in it.
 */
const camera = vi.hoisted(() => ({ sees: '' }));
vi.mock('../../kit/device', () => ({ scanCode: async () => ({ text: camera.sees }) }));

const press = (name: string | RegExp) => fireEvent.click(screen.getByRole('button', { name }));
function searchFor(value: string): void {
  fireEvent.change(screen.getByRole('searchbox'), { target: { value } });
  fireEvent.keyDown(screen.getByRole('searchbox'), { key: 'Enter' });
}

/** The technician online, with every address that is read. */
async function online() {
  const work = await atWork();
  const asked: URL[] = [];
  // The address is noted before the request is passed on, so failed requests are recorded as well.
  work.device.fetch = (request) => {
    asked.push(new URL(request.url));
    return work.server.fetch(request);
  };
  return { ...work, asked };
}

/**
 * "Warehouse.FacilityID" and "Nothing.Here" have no value on purpose: the first must drop out of
 * the request, the second must write null into its target.
 */
const ITEMS = {
  ESType: 'Item',
  ESSubType: 'ItemProduct',
  ESParams: { Unit: 'ServiceLine.ProductID', Missing: 'Warehouse.FacilityID' },
  Cols: [['Product.ProductNo'], ['Nothing.Here'], ['ProductDescription.ProductName']],
  SetVal: ['Product.ProductNo=ServiceLine.ProductNo', 'Nothing.Here=ServiceLine.Remark'],
  barcodeEnabled: 'true',
};

async function searchField(definition: object = {}) {
  const work = await online();
  const { ElasticSearchControl } = await import('./ElasticSearchControl');
  // The open record holds one lower-case key. Its column ends in "ID", so it has to be sent as
  // "ABC".
  vi.spyOn(work.DetailStore, 'getCurrentEntities').mockReturnValue({ ServiceLine: { ProductID: 'abc' } });
  const filled = vi.fn();
  render(
    <ElasticSearchControl
      label="Items"
      userDefinedData={{ ...ITEMS, ...definition }}
      onSetValueOfCustomizedComboBox={filled}
    />,
  );
  press('Items');
  return { ...work, filled };
}

test('an index is searched by words and values of the open record, and a result fills the form', async () => {
  const { asked, filled } = await searchField();
  // Opening the dialog sends nothing, because an index search lists no rows until something is
  // searched for.
  expect(asked).toEqual([]);
  searchFor(' Shaft SEAL ');
  fireEvent.click(await screen.findByRole('button', { name: /SEAL-12/ }));
  expect(asked.at(-1)?.search).toBe('?Unit=ABC&SearchWord=shaft&SearchWord=seal&PageSize=20&PageNumber=1');
  expect(filled).toHaveBeenCalledWith([
    { ColumnName: 'ServiceLine.ProductNo', Value: 'SEAL-12' },
    { ColumnName: 'ServiceLine.Remark', Value: null },
  ]);
  expect(screen.queryByRole('dialog')).toBeNull();
});

test('a search that nothing answers says so long before it is given up', async () => {
  const { device } = await searchField();
  // A promise that never settles keeps the search loading, the state in which the message has to
  // name the lost connection instead.
  device.fetch = () => new Promise(() => undefined);
  searchFor('seal');
  await device.advance(10_000);
  await screen.findByText('The office cannot be reached.');
});

test('a scanned code takes its result only when there is no other, and no other item whose code is longer', async () => {
  const { filled } = await searchField();
  // "FUSE-1" brings up FUSE-16, whose card shows no value equal to the code, so even as a single
  // result it must not be taken.
  for (const [code, found] of [
    ['bolt', /^BOLT/],
    ['FUSE-1', /^FUSE-16/],
  ] as const) {
    camera.sees = code;
    press('Scan barcode');
    await screen.findAllByRole('button', { name: found });
    expect(filled).not.toHaveBeenCalled();
  }
  camera.sees = 'SEAL-12';
  press('Scan barcode');
  await waitFor(() => expect(filled).toHaveBeenCalledOnce());
});

// In the first case the count is zero and the read stops there. In the second the missing type
// skips the count, and the search call itself fails. Neither may send any search words.
test.each([
  [{ ESSubType: 'Unknown' }, /^The server has nothing to search in yet/],
  [{ ESType: undefined }, 'Invalid params'],
])('the definition %j ends in "%s"', async (definition, message) => {
  const { asked } = await searchField(definition);
  searchFor('seal');
  await screen.findByText(message);
  expect(asked.filter(({ search }) => search.includes('SearchWord'))).toEqual([]);
});

test('a list is browsed: a failed page is told and read again, a row is picked, and reset empties its columns', async () => {
  const { server, asked } = await online();
  const { FilterBrowseListControl } = await import('./FilterBrowseListControl');
  const picked = vi.fn();
  // Makes the first read of a page fail, so that the Reload button appears; the 20 rows below
  // prove that the retry worked.
  server.failures.order({
    on: 'GetFilterContentByPage',
    failure: { kind: 'error', status: 400, text: 'No' },
  });
  render(
    <FilterBrowseListControl label="Stock" filterGroupId={filterGroup(24)} onFilterBrowseSelect={picked} />,
  );
  // The clear button needs the layout's columns, and the layout arrives only after the dialog has
  // been opened.
  expect(screen.queryByRole('button', { name: 'Clear' })).toBeNull();

  press('Stock');
  fireEvent.click(await screen.findByRole('button', { name: 'Reload' }));
  expect(await screen.findAllByRole('listitem')).toHaveLength(20);
  searchFor('seal');
  const [card] = await screen.findAllByRole('button', { name: /^SEAL-12/ });
  expect(asked.map(({ searchParams }) => searchParams.get('SearchKey'))).toContain('%seal%');
  if (card) fireEvent.click(card);
  press('Clear');
  // The first call comes from the picked card, the second from the clear button. Both must name
  // the same columns, but the second passes null for the row.
  const [[columns, row], reset] = picked.mock.calls as [unknown[], unknown[]];
  expect(JSON.stringify(row)).toContain('SEAL-12');
  expect(reset.slice(0, 2)).toEqual([columns, null]);
});
