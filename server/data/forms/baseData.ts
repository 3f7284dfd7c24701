/*
 * Describes four look-up forms, for customers, contacts, machines and items. The fields declared
 * here are read-only, and related records appear in tabs of their own, each wrapping one list. A
 * form may show columns of its main table and its sub-tables only, which is why Contact names
 * Account: it shows the customer's name. The tests also demand at least two sub-tables per form,
 * so an entry that no field mentions, such as AccountAddress in Contact, cannot simply be dropped.
 */
import {
  choice,
  list,
  longText,
  picked,
  readOnly,
  responsible,
  rowChoice,
  serviceHistory,
  tabOf,
  text,
} from '../../forms/fields';
import type { Field, Form } from '../../forms/formXml';
import { codeGroups } from '../codes';
import { listsOfBaseData as lists } from '../lists/ofBaseData';
import { sameModel, stockPlaces, warranties } from './sqlLists';

/**
 * The machine form offers these rows as the choices for Equipment.Status and shows them by name.
 */
export const EQUIPMENT_STATUSES = { Tbl: 'EquipmentStatus', Col: 'EquipmentStatus.Name' };

/**
 * Describes how a customer is picked: people see name and number, while Pk names the key that
 * matches an AccountID column. The assignment form uses it too, for the customer of an order, so a
 * change to the columns shows in both places.
 */
export const CUSTOMERS = {
  Tbl: 'Account',
  Col: ['Account.Name1', 'Account.AccountNumber'],
  Pk: 'Account.PrimaryKey',
};

/**
 * Fits any table that has these four columns under the same names; here that is Account and
 * EquipmentLocation. For the latter, the city field becomes EquipmentLocation.City. The country is
 * stored as a code and goes through the country code group to be shown in words. The table passed
 * in must be the form's main table or one of its sub-tables.
 */
const address = (table: string): readonly Field[] => [
  text(`${table}.Address`, 'Address', readOnly),
  text(`${table}.ZipCode`, 'Zip code', readOnly),
  text(`${table}.City`, 'City', readOnly),
  choice(`${table}.CountryCODE`, 'Country', codeGroups.country, readOnly),
];

/** The forms of customers, machines and parts, which technicians only look up. */
export const baseDataForms: readonly Form[] = [
  {
    name: 'Customer',
    mainTable: 'Account',
    subTables: ['AccountAddress', 'AgreementHeader'],
    groups: [
      {
        title: 'Customer',
        sections: [
          {
            title: 'Customer',
            fields: [
              text('Account.Name1', 'Name', readOnly),
              text('Account.AccountNumber', 'Customer number', readOnly),
              text('Account.Phone', 'Phone', readOnly),
              text('Account.EMail', 'E-mail', readOnly),
              responsible('Account.Responsible', 'Looked after by', readOnly),
            ],
          },
          { title: 'Address', fields: address('Account') },
        ],
      },
      tabOf('Contacts', list('Contacts', 'Contacts', lists.contacts)),
      tabOf('Equipment', list('Equipment', 'Equipment', lists.machines)),
      tabOf('Sales leads', list('Opportunities', 'Sales leads', lists.opportunities)),
    ],
  },
  {
    name: 'Contact',
    mainTable: 'Contact',
    subTables: ['Account', 'AccountAddress'],
    groups: [
      {
        title: 'Contact',
        sections: [
          {
            title: 'Contact',
            fields: [
              text('Contact.FirstName', 'First name', readOnly),
              text('Contact.Surname', 'Last name', readOnly),
              text('Contact.Title', 'Title', readOnly),
              text('Contact.Phone', 'Phone', readOnly),
              text('Contact.CellPhone', 'Mobile phone', readOnly),
              text('Contact.EMail', 'E-mail', readOnly),
              text('Account.Name1', 'Customer', readOnly),
            ],
          },
        ],
      },
    ],
  },
  {
    name: 'Equipment',
    mainTable: 'Equipment',
    subTables: ['EquipmentLocation', 'EquipmentAccount'],
    groups: [
      {
        title: 'Equipment',
        sections: [
          {
            title: 'Machine',
            fields: [
              text('Equipment.ProductNo', 'Model', readOnly),
              text('Equipment.SerialNumber', 'Our number', readOnly),
              text('Equipment.ModelDescription', 'Description', readOnly),
              picked('EquipmentAccount.AccountID', 'Customer', CUSTOMERS, readOnly),
              text('Equipment.AssetTag', 'Asset tag', readOnly),
              text('Equipment.ManufacturerSerialNumber', 'Serial number on the type plate', readOnly),
              rowChoice('Equipment.Status', 'Status', EQUIPMENT_STATUSES, readOnly),
            ],
          },
          { title: 'Location', fields: address('EquipmentLocation') },
        ],
      },
      tabOf('Meters', list('Meters', 'Meters', lists.meters)),
      tabOf('Service history', serviceHistory('ServiceHistory', 'Service history')),
      tabOf('Technical data', list('Attributes', 'Technical data', lists.attributes)),
      tabOf('Warranties', warranties),
      tabOf('Same model', sameModel),
    ],
  },
  {
    name: 'Item',
    mainTable: 'Product',
    subTables: ['ProductDescription', 'ProductWarehouse'],
    groups: [
      {
        title: 'Item',
        sections: [
          {
            title: 'Item',
            fields: [
              text('Product.ProductNo', 'Item number', readOnly),
              text('ProductDescription.ProductName', 'Name', readOnly),
              longText('ProductDescription.ProductDescription', 'Description', readOnly),
              choice('Product.BasicUnitCODE', 'Unit', codeGroups.unit, readOnly),
              stockPlaces,
            ],
          },
        ],
      },
    ],
  },
];
