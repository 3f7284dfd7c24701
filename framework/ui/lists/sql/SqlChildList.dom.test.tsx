/*
 * Renders SQL child lists side by side, with `atWork` started first: four statements that must be
 * refused each show a failure of their own, while a proper list next to them loads, opens a row
 * and follows the record of its form.
 */
import { cleanup, fireEvent, render, screen, within } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import { atWork } from '../../../actions/testing/atWork';

afterEach(cleanup);

const CUSTOMERS = {
  sql: "SELECT PrimaryKey, Name1 FROM Account WHERE City = '{0}'",
  params: ['ParentPrimaryKey'],
  headerCol: 'Name1',
  mainTableId: 'ACCOUNT',
};

test('a list follows its record, and a statement that does more than read base data fails alone', async () => {
  await atWork([], () => undefined);
  const { SqlChildList } = await import('./SqlChildList');
  const onListItemClick = vi.fn();
  // In turn: a plain write, a write behind a harmless first statement, a write behind a WITH, and
  // a mere read of a table outside the base data.
  const harmful = [
    'DELETE FROM Account',
    'SELECT 1; DELETE FROM NewBasedata_Account',
    'WITH x AS (SELECT 1) UPDATE NewBasedata_Account SET City = NULL',
    'SELECT value AS Name1 FROM Settings',
  ];
  const form = (city: string) => (
    <>
      {harmful.map((sql) => (
        <section key={sql} aria-label={sql}>
          <SqlChildList controlName={sql} parentPrimaryKey="" userDefinedData={{ ...CUSTOMERS, sql }} />
        </section>
      ))}
      <SqlChildList
        controlName="Own"
        parentPrimaryKey={city}
        userDefinedData={CUSTOMERS}
        onListItemClick={onListItemClick}
      />
    </>
  );
  const { rerender } = render(form('Westbrook'));
  for (const name of harmful)
    await within(screen.getByRole('region', { name })).findByText('This could not be loaded');
  fireEvent.click(await screen.findByRole('button', { name: /Lakeside Hotel/ }));
  expect(onListItemClick).toHaveBeenCalledWith('ACCOUNT', expect.stringMatching(/^[\dA-F-]{36}$/));

  // Pasted into the text, this value would make the condition true for every row. Bound as a value
  // it is only compared with City, so the list comes up empty.
  rerender(form("x' OR '1'='1"));
  await screen.findByText('Nothing here.');
  rerender(form('Northgate'));
  await screen.findByRole('button', { name: /Northgate Dairy/ });
});
