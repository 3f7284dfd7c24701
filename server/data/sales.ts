/*
 * Creates the sales people as users without login names, and two leads that refer to them by their
 * short names. Those short names are derived from the full names, so renaming a person can break
 * the link from a lead.
 */
import { account, contact, other, product, user } from './keys';
import type { At, Tables } from './rows';

/** More than one page of a picker. Mo Haddad has left the company. */
const SALES_PEOPLE = `Anna Weiss, Ben Carter, Carla Mendes, Dev Rao, Elin Strand, Femi Adeyemi, Greta Holm,
  Hugo Laurent, Iris Tanaka, Kai O'Neill, Lena Brandt, Mo Haddad`.split(/,\s+/);

/**
 * Keys follow the order of the names, so a name put in the middle changes the keys of those after
 * it. 2000 belongs to the sales desk.
 */
const salesPeople = SALES_PEOPLE.map((name, index) => {
  const [FirstName = '', Surname = ''] = name.split(' ');
  // Anna Weiss becomes AWEISS and AWE, the SalesPerson of the first lead; `\W` drops the
  // apostrophe, so Kai O'Neill becomes KONEILL.
  const alias = `${FirstName[0]}${Surname}`.replace(/\W/g, '').toUpperCase();
  return {
    PrimaryKey: user(2001 + index),
    FirstName,
    Surname,
    SalesPersonIdentifier: alias.slice(0, 3),
    UserAlias: alias,
    Inactive: Surname === 'Haddad' ? 1 : 0,
  };
});
const salesDesk = {
  PrimaryKey: user(2000),
  FirstName: 'Sales',
  Surname: 'Desk',
  SalesPersonIdentifier: 'DSK',
  UserAlias: 'SALES',
};

/** The sales people, who cannot sign in, and two sales leads at Northgate Dairy. */
export const sales = (at: At): Tables => ({
  CRMUser: [salesDesk, ...salesPeople],
  Opportunity: [
    {
      PrimaryKey: other(2401),
      AccountID: account(1),
      ContactID: contact(1),
      Description: 'A spare pump for filling line 2',
      ProductID: product(71),
      Amount: 4200,
      SalesPerson: 'AWE',
      Responsible: 'BCARTER',
      Phone: '+1 555 0111',
      EMail: 'ines.okafor@example.com',
      CallBack: 1,
      StartDATE: at(2, '10:00'),
      OutlookReminderDATE: at(2, '09:45'),
      CreateDATE: at(-5, '12:00'),
    },
    {
      PrimaryKey: other(2402),
      AccountID: account(1),
      Description: 'A service agreement for the cooling plant',
      ProductText: 'Agreement for three years',
      Amount: 9600,
      SalesPerson: 'MHA',
      CreateDATE: at(-40, '15:00'),
    },
  ],
});
