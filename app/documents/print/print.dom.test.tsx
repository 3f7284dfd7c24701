/*
 * Tests the address check, the contact list and the whole path through both print dialogs. The
 * last test replaces only the reading of contacts and the final print call, so ticks, messages and
 * retries run through the real components. Labels without a default text appear as their keys,
 * which is why the test looks for names such as Button_Print.
 */
import 'tavrin-common/ui/testing/jsdom';
import { cleanup, fireEvent, render, screen } from '@testing-library/react';
import { checkPrintableDocuments } from 'tavrin-common/common/validation/printableDocuments';
import { BaseDataDbService } from 'tavrin-common/services/basedata/BaseDataDbService';
import { PrintDocumentService } from 'tavrin-common/services/PrintDocumentService';
import { afterEach, expect, test, vi } from 'vitest';
import { PrintDocumentDialog } from './PrintDocumentDialog';
import { contactList, isEmailAddress } from './recipients';

afterEach(cleanup);

// One letter after the last dot is too short, two are enough. The last address has 122 characters
// and no dot after the @.
test.each([
  ['a.b-c@plant.example.info', true],
  ['a@b.de', true],
  ['a@b.c', false],
  ['a..b@c.de', false],
  ['a b@c.de', false],
  [`${'a'.repeat(60)}@${'b'.repeat(60)}!`, false],
])('the address %s passes: %s', (address, passes) => expect(isEmailAddress(address)).toBe(passes));

test('contacts are listed by name, without those that the server cannot be told of', () => {
  const rows = [
    { ContactIdentifier: 'B', Title: 'NULL', FirstName: 'Zoe', Surname: 'Ray', EMail: 'null' },
    { ContactIdentifier: 'NULL', FirstName: 'Max' },
    { ContactIdentifier: 'A', Title: 'Dr', Surname: 'Oko', EMail: 'o@k.de' },
  ];
  // An empty entry comes first, so that no contact can be chosen. Max is dropped for the
  // identifier NULL, while a NULL title or e-mail only becomes empty, as in Zoe's entry.
  expect(contactList(rows).map(Object.values)).toEqual([
    ['', '', ''],
    ['A', 'Dr Oko', 'o@k.de'],
    ['B', 'Zoe Ray', ''],
  ]);
});

test('a request that cannot be queued is no success, and the second try sends only what is missing', async () => {
  // An empty result still counts as read contacts, so the e-mail field appears.
  vi.spyOn(BaseDataDbService, 'fetchTableByColumnFromDb').mockResolvedValue([]);
  const queued: string[] = [];
  const fails = new Set(['OrderConfirmation', 'Quotation']);
  vi.spyOn(PrintDocumentService, 'printDocument').mockImplementation(async (_, type, to) => {
    // delete gives true only while the type is in the set, so each of the two fails once and then
    // succeeds.
    if (fails.delete(type)) throw new Error('Full');
    return String(queued.push(`${type} ${to?.email ?? ''}`));
  });
  const press = async (name: string) => fireEvent.click(await screen.findByText(name));
  const read = async (message: string) => {
    await screen.findByText(message);
    // The dialog behind may have a Close button too; the message is rendered after it, so the last
    // one is meant.
    fireEvent.click(screen.getAllByText('Button_Close').at(-1) as HTMLElement);
  };
  const printable = checkPrintableDocuments('Assigned', true, 0);
  render(
    <PrintDocumentDialog
      printableDocuments={printable}
      serviceAssignmentID="J"
      accountID="A"
      onClose={vi.fn()}
    />,
  );

  for (const type of ['WorkOrder', 'OrderConfirmation', 'Quotation']) await press(`PrintDocument_${type}`);
  await press('Button_Print');
  await read('MessageBox_PrintFailed. Full');
  await press('Button_Print');
  await screen.findByLabelText('Email');
  // The confirmation is queued by now and has lost its tick. The next Print must therefore bring
  // up only the work order and the quotation.
  fireEvent.click(screen.getAllByText('Button_Cancel').at(-1) as HTMLElement);
  await press('Button_Print');
  fireEvent.change(await screen.findByLabelText('Email'), { target: { value: 'a@b.info' } });
  await press('Button_Submit');
  await read('MessageBox_ErrorFailedToPrint');
  // The first submit queued the work order and failed at the quotation. This one skips the former
  // and sends the latter.
  await press('Button_Submit');
  await screen.findByText('An order confirmation is never mailed: the office prints it.');
  // Closing this message also closes the mail dialog, because it has a title; the failure before
  // had none and left the dialog open.
  await read('The office sends this to a@b.info once it has your request.');
  expect(screen.queryByText('Label_SendPrintTo')).toBeNull();
  await screen.findByText(/^Requested: .*WorkOrder, .*OrderConfirmation, .*Quotation$/);
  await press('Button_Print');
  await read('Please select an item to print');
  // Each document was queued exactly once in spite of two failures and a Cancel, and the
  // confirmation has no address.
  expect(queued).toEqual(['OrderConfirmation ', 'WorkOrder a@b.info', 'Quotation a@b.info']);
});
