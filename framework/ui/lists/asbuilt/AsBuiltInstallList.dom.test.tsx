/*
 * Renders the list with a search, picks the one card that is left and checks what the form's
 * callbacks receive.
 */
import { cleanup, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import { atWork } from '../../../actions/testing/atWork';

afterEach(cleanup);

test('a component is searched for in any letter case, and fills the two columns that were named at the start', async () => {
  // The component is imported only after this has finished, so modules first loaded by that import
  // run in the prepared state.
  await atWork();
  const { AsBuiltInstallList } = await import('./AsBuiltInstallList');
  const [named, filled, closed] = [vi.fn(), vi.fn(), vi.fn()];
  render(
    <AsBuiltInstallList
      selection={{ transactionCode: 3, asBuiltStructure: {}, serviceAssignment: {} }}
      searchKey="tr-01 trolley"
      setClearColumnList={named}
      onSetValueOfCustomizedComboBox={filled}
      onCloseAsBuiltItemsForInstallClicked={closed}
    />,
  );
  const [product, serial] = ['AsBuiltStructure.ComponentProductNo', 'AsBuiltStructure.ComponentSerialNumber'];
  expect(named).toHaveBeenCalledWith([product, serial]);
  // `findByRole` waits until the read has ended, and fails if more than one button is there: the
  // search must leave a single card.
  fireEvent.click(await screen.findByRole('button'));
  expect(filled).toHaveBeenCalledWith([
    { ColumnName: product, Value: 'TROLLEY-5' },
    { ColumnName: serial, Value: 'TR-0102' },
  ]);
  // A pick also closes the list, after the values have been handed over.
  expect(closed).toHaveBeenCalled();
});
