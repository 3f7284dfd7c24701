/*
 * Builds the rows for customers, their addresses, agreements and contacts, starting from one list
 * of places. The customer number ties the tables together: the key functions turn it into keys, so
 * a row points to its customer by passing the same number to account. addressOf returns a new
 * object for each call, so a row can overwrite part of it without touching another.
 */
import { account, agreement, contact, other } from './keys';
import { rows, type Tables } from './rows';

/**
 * By position: number, account number, name, street, city, state, zip code, phone. The readers
 * unpack by position, so a new column in the middle shifts the later ones.
 */
const places = [
  [1, 'C-1001', 'Northgate Dairy', '12 Creamery Lane', 'Northgate', '', '4711', '+1 555 0101'],
  [2, 'C-1002', 'Harbour Logistics', '3 Quay Road', 'Port Ellis', '', '4820', '+1 555 0102'],
  [3, 'C-1003', 'Mill Street School', '80 Mill Street', 'Northgate', '', '4712', '+1 555 0103'],
  [4, 'C-1004', 'Cedar Hill Hospital', '1 Cedar Hill', 'Westbrook', '', '4930', '+1 555 0104'],
  [5, 'C-1005', 'Bright Foods', '45 Mason Avenue', 'Port Ellis', '', '4822', '+1 555 0105'],
  [6, 'C-1006', 'Lakeside Hotel', '7 Shore Drive', 'Westbrook', '', '4931', '+1 555 0106'],
  [7, 'C-1007', 'Orchard Paper Mill', '200 River Road', 'Northgate', '', '4715', '+1 555 0107'],
  [8, 'C-1008', 'City Baths', '9 Fountain Square', 'Port Ellis', '', '4821', '+1 555 0108'],
] as const;

/** Where a delivery address comes from. Clients know the number of the typed one. */
export const AddressSource = { customer: 1, machine: 2, typed: 6 } as const;

/** The address of the n-th customer, which many tables copy. */
export function addressOf(customer: number) {
  // Customer 2 gives '3 Quay Road', 'Port Ellis' and '4820'. An unknown number falls back to an
  // empty list, so these values are undefined and nothing is thrown.
  const [, , , Address, City, State, ZipCode] = places.find(([n]) => n === customer) ?? [];
  return { Address, City, State, ZipCode, CountryCODE: 'US' };
}

/**
 * Address keys are 100 plus the customer number, 101 to 108 here, and the second address of
 * customer 1 takes 121. Its own Address has to follow the spread, or '12 Creamery Lane' would win.
 */
export const customers: Tables = {
  Account: places.map(([n, AccountNumber, Name1, , , , , Phone]) => ({
    PrimaryKey: account(n),
    AccountNumber,
    Name1,
    Phone,
    EMail: `service${n}@example.com`,
    Responsible: 'BCARTER',
    ...addressOf(n),
  })),
  AccountAddress: [
    ...places.map(([n, , Name]) => ({
      PrimaryKey: other(100 + n),
      AccountID: account(n),
      Name,
      ...addressOf(n),
    })),
    {
      PrimaryKey: other(121),
      AccountID: account(1),
      Name: 'Northgate Dairy, goods entrance',
      ...addressOf(1),
      Address: '2 Depot Road',
    },
  ],
  AddressSource: rows(
    'PrimaryKey Name',
    [AddressSource.customer, 'Address of the customer'],
    [AddressSource.machine, 'Where the machine stands'],
    [AddressSource.typed, 'Another address'],
  ),
  // The school has none.
  AgreementHeader: [1, 2, 4, 5, 6, 7, 8].map((n) => ({
    PrimaryKey: agreement(n),
    AccountID: account(n),
    AgreementNumber: `AG-200${n}`,
    CurrencyCODE: 'EUR',
  })),
  Contact: rows(
    'PrimaryKey AccountID ContactIdentifier Title FirstName Surname Phone CellPhone EMail',
    [
      contact(1),
      account(1),
      'Ines Okafor',
      'Plant manager',
      'Ines',
      'Okafor',
      '+1 555 0111',
      '+1 555 0161',
      'ines.okafor@example.com',
    ],
    [
      contact(2),
      account(2),
      'Tomas Reyes',
      'Shift lead',
      'Tomas',
      'Reyes',
      '+1 555 0112',
      '+1 555 0162',
      'tomas.reyes@example.com',
    ],
    [
      contact(4),
      account(4),
      'Ada Novak',
      'Facility manager',
      'Ada',
      'Novak',
      '+1 555 0114',
      '+1 555 0164',
      'ada.novak@example.com',
    ],
    [
      contact(6),
      account(6),
      'Leo Marsh',
      'House technician',
      'Leo',
      'Marsh',
      '+1 555 0116',
      '+1 555 0166',
      'leo.marsh@example.com',
    ],
  ),
};
