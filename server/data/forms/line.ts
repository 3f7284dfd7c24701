/*
 * Builds one form for lines of every type out of sections, and hides on loading those that do not
 * suit the line's type. Three item sections write to the same columns of ServiceLine and differ in
 * the items they offer. Picking an item fills in its key, name, unit and price through FROM_ITEM,
 * and the search in all warehouses does the same but sets the warehouse too. Sections that a
 * trigger hides carry a fixed id, since the trigger finds them by it.
 */
import {
  checkBox,
  choice,
  dateTime,
  decimalNumber,
  longText,
  mandatory,
  onlineBrowse,
  onlineSearch,
  picked,
  readOnly,
  rowChoice,
  text,
} from '../../forms/fields';
import type { Field, Form, Section, Trigger } from '../../forms/formXml';
import { condition, limited, onlyWhile, rules } from '../../forms/rules';
import { codeGroups } from '../codes';
import { AddressSource } from '../customers';
import { dialog } from '../keys';
import { stockBrowse } from '../lists/stock';
import { costs, hours } from '../products';

/** What a line takes over from its item. */
const FROM_ITEM = [
  'Product.PrimaryKey=ServiceLine.ProductID',
  'ProductDescription.ProductName=ServiceLine.ProductName',
  'Product.BasicUnitCODE=ServiceLine.QtyBasicUnitCODE',
  'Product.SalesPrice=ServiceLine.SalesPrice',
  'Product.InventoryAccounting=Product.InventoryAccounting',
  'ProductWarehouse.StockQuantity',
];

/**
 * Items with 0 here pass the filter below whatever the line's warehouse, but only if their
 * NonMaterialType is 0 as well.
 */
const withoutStock = { Ftr: 'Product.InventoryAccounting=', Val: '0' };

/**
 * Material lies in the line's warehouse, or is kept in none and bought on the way. The row of the item that the line has is
 * that of its warehouse too: the ordered quantity is compared with that row's stock.
 */
const MATERIAL = {
  BTreeFilter: {
    Op: 'OR',
    Left: { Ftr: 'ProductWarehouse.WarehouseID=', Val: 'ServiceLine.WarehouseID' },
    Right: { Op: 'AND', Left: withoutStock, Right: { Ftr: 'Product.NonMaterialType=', Val: '0' } },
  },
  DisregardDefaultFtr: true,
  Ftr: ['Product.ProductNo=', 'ProductWarehouse.WarehouseID='],
  Val: ['ServiceLine.ProductNo', 'ServiceLine.WarehouseID'],
  Op: ['AND'],
};

/**
 * Builds an item section around one picker. What `offered` holds is spread in the middle: it can
 * replace the tables, columns, key and joins above it, but not the order, search column or SetVal
 * below. The picker works with the item's number, so ServiceLine.ProductID is filled by FROM_ITEM
 * alone. `satisfies` keeps `id` a plain string in the type, which `hiding` asks for.
 */
const itemOf = (id: string, offered: object, ...more: readonly Field[]) =>
  ({
    id,
    title: 'Item',
    fields: [
      picked(
        'ServiceLine.ProductNo',
        'Item number',
        {
          Tbl: ['Product', 'ProductDescription', 'ProductWarehouse'],
          Col: ['Product.ProductNo', 'ProductDescription.ProductName'],
          Pk: 'Product.ProductNo',
          LeftJoin: [
            ['PrimaryKey', 'ProductID'],
            ['ProductID', 'ProductID'],
          ],
          ...offered,
          OrderBy: 'Product.ProductNo',
          SearchCol: 'ProductDescription.ProductName',
          SetVal: FROM_ITEM,
          barcodeEnabled: true,
        },
        mandatory,
      ),
      text('ServiceLine.ProductName', 'Name', readOnly),
      ...more,
    ],
  }) satisfies Section;
/**
 * FROM_ITEM lists this column as well, without a target.
 */
const STOCK = 'ProductWarehouse.StockQuantity';
/**
 * The stock is for looking at only, and shows just while there is a figure. In the merged rules a
 * key of onlyWhile would win over the same key of readOnly.
 */
const part = itemOf(
  dialog(907),
  MATERIAL,
  decimalNumber(STOCK, 'Last known stock', { ...readOnly, ...onlyWhile('Show', [STOCK, '!=', null]) }),
);
/**
 * Offers the items of a single product group, with no regard to warehouses.
 */
const ofGroup = (group: string) => ({ BTreeFilter: { Ftr: 'Product.ProductGroupID=', Val: group } });
/**
 * For line type 2.
 */
const cost = itemOf(dialog(908), ofGroup(costs));
/**
 * Labour and travel, types 3 and 4, share this section and so choose from the same group.
 */
const work = itemOf(dialog(909), ofGroup(hours));

/**
 * Used by both quantity sections. It is read-only because the unit comes with the item, from
 * Product.BasicUnitCODE.
 */
const unit = choice('ServiceLine.QtyBasicUnitCODE', 'Unit', codeGroups.unit, readOnly);
/** What a job needs is ordered for it or lies in the van. It is reported once it is used. */
const material = {
  id: dialog(904),
  title: 'Quantity',
  fields: [
    decimalNumber('ServiceLine.Qty', 'Needed for the job', mandatory),
    decimalNumber('ServiceLine.UsedQty', 'Used', limited({ AllowNegative: true })),
    unit,
    checkBox('ServiceLine.IsComplete', 'No more of this part is needed'),
  ],
} satisfies Section;
/** A cost has one quantity. Labour and travel may say when they began and ended instead. */
const amount = {
  id: dialog(905),
  title: 'Quantity',
  fields: [
    decimalNumber(
      'ServiceLine.UsedQty',
      'Quantity',
      onlyWhile('Mandatory', ['ServiceLine.LineType', '==', 2]),
    ),
    unit,
  ],
} satisfies Section;

/**
 * Has no id and is named by no trigger, so it shows for every line type. The price arrives with
 * the item and can be changed here.
 */
const more: Section = {
  title: 'More',
  fields: [
    decimalNumber(
      'ServiceLine.SalesPrice',
      'Price per unit in EUR',
      limited({ AllowNegative: false, MaxDec: 2 }),
    ),
    longText('ServiceLine.Remark', 'Remark'),
  ],
};
/**
 * Keeps the choice to the user's own facility, for the line's warehouse and for the sending one
 * alike.
 */
const WAREHOUSES = {
  Tbl: 'Warehouse',
  Col: ['Warehouse.WarehouseIdentifier', 'Warehouse.Name'],
  Pk: 'Warehouse.PrimaryKey',
  Ftr: 'Warehouse.FacilityID=CRMUser.FacilityID',
};
/** Which piece it is, and the warehouse that it is taken from or ordered to. */
const place = {
  id: dialog(910),
  title: 'Warehouse',
  fields: [
    picked('ServiceLine.WarehouseID', 'Warehouse', WAREHOUSES),
    onlineBrowse('WarehouseStock', 'Stock of this warehouse', stockBrowse, {
      Params: { WarehouseID: 'ServiceLine.WarehouseID' },
    }),
    text('ServiceLine.SerialNumber', 'Serial number'),
  ],
} satisfies Section;
/** The warehouse that sends what a distribution order brings to the line's own. */
const sender = {
  id: dialog(911),
  title: 'Comes from',
  fields: [picked('ServiceLineAddress.FromWarehouseID', 'Other warehouse', WAREHOUSES, mandatory)],
} satisfies Section;

/**
 * Left visible for types 3 and 4 only. Neither time is mandatory, and for these types the quantity
 * is not either.
 */
const time = {
  id: dialog(901),
  title: 'Time',
  fields: [
    dateTime('ServiceLine.ActualStartDATE', 'Start'),
    dateTime('ServiceLine.ActualFinishDATE', 'Finish'),
  ],
} satisfies Section;

/** The item's own list has what lies in the line's warehouse, which a new line has from the technician's van. */
const elsewhere = {
  id: dialog(902),
  title: 'Not in your van? Search here',
  isCollapsible: true,
  fields: [
    onlineSearch('ServiceLine.ProductID', 'Search all warehouses', {
      ESType: 'Item',
      ESSubType: 'ItemWarehouse',
      ESParams: { FacilityID: 'Warehouse.FacilityID' },
      Cols: [
        ['Product.ProductNo'],
        ['ProductDescription.ProductName'],
        ['Warehouse.Name', 'ProductWarehouse.StockQuantity'],
      ],
      PairColumn: 'ServiceLine.ProductID',
      SetVal: [
        ...FROM_ITEM,
        'Product.ProductNo=ServiceLine.ProductNo',
        'Warehouse.PrimaryKey=ServiceLine.WarehouseID',
      ],
      barcodeEnabled: 'true',
    }),
  ],
} satisfies Section;

/**
 * The row choice, the list of addresses and the conditions all turn on this column.
 */
const SOURCE = 'ServiceLineAddress.AddressSource';
/**
 * Kept as a bare condition so that the zip code can join it with its formats in one FormatField
 * rule.
 */
const isTyped = condition('Enable', [SOURCE, '==', AddressSource.typed]);
/**
 * The same condition as a rule of its own, for street and city.
 */
const whenTyped = rules('Condition', isTyped);

/**
 * The kind of address chosen first decides which table the second choice reads: AccountAddress by
 * the order's account, or EquipmentLocation by the assignment's machine. Picking a row there fills
 * name, street, zip code and city of the line's address. The typed kind has no entry in Switch;
 * street, zip code and city are enabled for it instead, and the recipient becomes mandatory.
 */
const delivery = {
  id: dialog(903),
  title: 'Deliver to',
  isCollapsible: true,
  fields: [
    rowChoice(SOURCE, 'Kind of address', { Tbl: 'AddressSource', Col: 'AddressSource.Name' }),
    rowChoice('ServiceLineAddress.Place', 'Which address', {
      Cmp: SOURCE,
      Col: ['Address', 'City'],
      SetTbl: 'ServiceLineAddress',
      SetVal: ['Name', 'Address', 'ZipCode', 'City'],
      Switch: {
        [AddressSource.customer]: ['AccountAddress', 'AccountID=ServiceOrderHead.AccountID', '=,=,=,='],
        [AddressSource.machine]: [
          'EquipmentLocation',
          'EquipmentID=ServiceAssignment.EquipmentID',
          '!=,=,=,=',
        ],
      },
    }),
    text('ServiceLineAddress.Name', 'Recipient', onlyWhile('Mandatory', [SOURCE, '==', AddressSource.typed])),
    text('ServiceLineAddress.Address', 'Street', whenTyped),
    text(
      'ServiceLineAddress.ZipCode',
      'Zip code',
      rules('FormatField', { Format: ['nnnn', 'nnnnn'], ...isTyped }),
    ),
    text('ServiceLineAddress.City', 'City', whenTyped),
  ],
} satisfies Section;

/**
 * Makes a trigger that hides the sections when the line type meets the comparison. It runs on
 * loading only, and nothing shows a section again, so each type is left with what no trigger
 * hides. Type 2 keeps cost, amount and more; type 3 keeps work, amount, time and more; type 13
 * keeps part, elsewhere, material, sender, place, more and delivery. Type 10 has the same as 13
 * without the sender. A new type needs to be traced through all six triggers.
 */
const hiding = (operator: string, value: string, ...sections: readonly { id: string }[]): Trigger => ({
  event: 'onload',
  when: { column: 'ServiceLine.LineType', operator, value },
  set: sections.map(({ id }) => ({ type: 'section', id, action: 'hide' })),
});

/** One form serves costs (line type 2), labour (3), travel (4) and material (10 and up). */
export const lineForm: Form = {
  name: 'Part or cost',
  mainTable: 'ServiceLine',
  subTables: ['ServiceLineAddress', 'Product', 'ProductWarehouse', 'Warehouse'],
  groups: [
    {
      title: 'Part or cost',
      sections: [part, cost, work, elsewhere, material, amount, time, sender, place, more, delivery],
    },
  ],
  triggers: [
    hiding('lessthan', '10', part, material, place, elsewhere, delivery),
    hiding('notequal', '13', sender),
    hiding('greaterthanorequal', '10', amount),
    hiding('greaterthan', '2', cost),
    hiding('lessthan', '3', work, time),
    hiding('greaterthan', '4', work, time),
  ],
};
