import {
  choice,
  list,
  longText,
  mandatory,
  picked,
  readOnly,
  serviceHistory,
  text,
  wholeNumber,
} from '../../forms/fields';
import type { Field, Form } from '../../forms/formXml';
import { codeGroups } from '../codes';
import { listsOfBaseData as lists } from '../lists/ofBaseData';

const address = (table: string): readonly Field[] => [
  text(`${table}.Address`, 'Address', readOnly),
  text(`${table}.ZipCode`, 'Zip code', readOnly),
  text(`${table}.City`, 'City', readOnly),
  choice(`${table}.CountryCODE`, 'Country', codeGroups.country, readOnly),
];

/** Customers, machines, parts: looked up more than changed. */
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
            ],
          },
          { title: 'Address', fields: address('Account') },
        ],
      },
      {
        title: 'Contacts',
        sections: [{ title: '', fields: [list('Contacts', 'Contacts', lists.contacts)] }],
      },
      {
        title: 'Equipment',
        sections: [{ title: '', fields: [list('Equipment', 'Equipment', lists.machines)] }],
      },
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
              text('Equipment.ProductNo', 'Item number', readOnly),
              text('Equipment.SerialNumber', 'Serial number', readOnly),
              text('Equipment.ModelDescription', 'Model', readOnly),
              text('Equipment.AssetTag', 'Asset tag', readOnly),
              text('Equipment.ManufacturerSerialNumber', 'Maker’s serial number', readOnly),
              wholeNumber('Equipment.Status', 'Status', readOnly),
            ],
          },
          { title: 'Location', fields: address('EquipmentLocation') },
        ],
      },
      { title: 'Meters', sections: [{ title: '', fields: [list('Meters', 'Meters', lists.meters)] }] },
      {
        title: 'Service history',
        sections: [{ title: '', fields: [serviceHistory('ServiceHistory', 'Service history')] }],
      },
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
              wholeNumber('ProductWarehouse.StockQuantity', 'In stock', readOnly),
            ],
          },
        ],
      },
    ],
  },
  {
    name: 'Opportunity',
    mainTable: 'Opportunity',
    subTables: ['Account', 'Contact'],
    groups: [
      {
        title: 'Opportunity',
        sections: [
          {
            title: 'Opportunity',
            fields: [
              picked(
                'Opportunity.AccountID',
                'Customer',
                {
                  Tbl: 'Account',
                  Col: ['Account.Name1'],
                  Pk: 'Account.PrimaryKey',
                  OrderBy: 'Account.Name1',
                },
                mandatory,
              ),
              longText('Opportunity.Description', 'Description', mandatory),
            ],
          },
        ],
      },
    ],
  },
];
