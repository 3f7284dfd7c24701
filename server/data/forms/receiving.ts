/*
 * Defines the forms for taking in goods that were bought, transferred or packed. Each shows what
 * was ordered as read-only fields and below it what is reported on arrival. The helpers build on
 * one another: `arrival` gives the common fields, `form` the frame, and `orderLine` joins them for
 * a line that can be received in parts.
 */
import {
  dateTime,
  decimalNumber,
  file,
  mandatory,
  picked,
  quantity,
  readOnly,
  text,
} from '../../forms/fields';
import type { Field, Form } from '../../forms/formXml';
import { matching } from '../../forms/rules';
import type { DemoTable } from '../tables';

/** The fields of `table` that say where the goods are put, and when. */
const arrival = (table: DemoTable): readonly Field[] => [
  dateTime(`${table}.TransactionDATE`, 'Received on'),
  picked(`${table}.WarehouseLocationID`, 'Location', {
    Tbl: ['WarehouseLocation', 'Warehouse'],
    Col: ['WarehouseLocation.WarehouseLocation', 'Warehouse.Name'],
    Pk: 'WarehouseLocation.PrimaryKey',
    Join: [['WarehouseID', 'PrimaryKey']],
    OrderBy: 'WarehouseLocation.WarehouseLocation',
  }),
  text(
    `${table}.LotNumber`,
    'Lot number',
    matching(/^[A-Za-z0-9-]+$/, 'A lot number has letters, digits and hyphens.', 20),
  ),
];

/**
 * `name` serves as the form's name and as the title of its only tab, while `title` heads the
 * second section. The main table must have all five columns of the section "Ordered".
 */
const form = (
  name: string,
  mainTable: DemoTable,
  subTables: Form['subTables'],
  title: string,
  ...received: readonly Field[]
): Form => ({
  name,
  mainTable,
  subTables,
  groups: [
    {
      title: name,
      sections: [
        {
          title: 'Ordered',
          fields: [
            text(`${mainTable}.OrderNumber`, 'Order', readOnly),
            text(`${mainTable}.LineNumber`, 'Line', readOnly),
            text(`${mainTable}.ProductNo`, 'Item number', readOnly),
            decimalNumber(`${mainTable}.Qty`, 'Quantity', readOnly),
            decimalNumber(`${mainTable}.ReceivedQty`, 'Received so far', readOnly),
          ],
        },
        { title, fields: received },
      ],
    },
  ],
});

/**
 * Line and form share one table here, so what is reported lands in the line itself.
 */
const orderLine = (name: string, line: DemoTable, head: DemoTable): Form =>
  form(
    name,
    line,
    [head, 'Product'],
    'Received',
    quantity(`${line}.ReportQuantity`, 'Received now', mandatory),
    ...arrival(line),
    file(`${line}.DeliveryNote`, 'Photo of the delivery note'),
  );

/**
 * The package asks for no quantity and no photo. Its read-only fields come from PackageLine, but
 * date, location and lot number go to DistributionOrderLine.
 */
export const receivingForms: readonly Form[] = [
  orderLine('Purchased item', 'PurchaseOrderLine', 'PurchaseOrderHead'),
  orderLine('Delivery from the warehouse', 'DistributionOrderLine', 'DistributionOrderHead'),
  // A package is received as a whole: what is said of it stands in the line that it was packed for.
  form(
    'Package',
    'PackageLine',
    ['DistributionOrderLine', 'DistributionOrderHead', 'Product'],
    'Can only be received as a whole',
    ...arrival('DistributionOrderLine'),
  ),
];
