import type { Resources } from '../Demo';
import type { DemoTable } from '../data/tables';
import { parameter } from '../http/input';
import { Refusal } from '../http/Refusal';
import { JoinedRow } from '../lists/JoinedRow';
import { pageOf } from '../lists/page';
import type { Store } from '../store/Store';
import type { Fields } from '../store/Table';

interface Index {
  /** The name in the address of a search. */
  readonly kind: string;
  /** The name by which its records are counted. */
  readonly type: string;
  /** The first table gives the records; the others add their columns. */
  readonly tables: readonly [DemoTable, ...DemoTable[]];
}
const INDEXES: readonly Index[] = [
  { kind: 'Item', type: 'pokrel', tables: ['Product', 'ProductDescription', 'ProductGroup'] },
  { kind: 'ItemProduct', type: 'product', tables: ['Product', 'ProductDescription'] },
  { kind: 'ItemProductGroup', type: 'productgroup', tables: ['ProductGroup'] },
  {
    kind: 'ItemWarehouse',
    type: 'pokzan',
    tables: ['ProductWarehouse', 'Product', 'ProductDescription', 'Warehouse'],
  },
  { kind: 'Location', type: 'pokwid', tables: ['WarehouseLocation', 'Warehouse'] },
];

const flat = (row: JoinedRow, tables: readonly string[]): Fields =>
  Object.fromEntries(
    tables.flatMap((table) =>
      Object.entries(row.record(table) ?? {}).map(([column, value]) => [`${table}_${column}`, value]),
    ),
  );

/** Says how much of an item lies in a warehouse: beside that one's name, a number alone would tell nothing. */
function stockIn(row: JoinedRow, store: Store): Fields {
  const quantity = row.value('ProductWarehouse.StockQuantity');
  const unit = store.table('Code').get(row.value('Product.BasicUnitCODE'))?.GlobalCodeId ?? '';
  return quantity === null ? {} : { ProductWarehouse_StockQuantity: `In stock: ${quantity} ${unit}`.trim() };
}

/** Whether a record has that value in a column of that name. A name that is no column selects nothing out. */
function hasValue(record: Fields, column: string, wanted: string): boolean {
  const values = Object.entries(record).filter(([name]) => name.endsWith(`_${column}`));
  return !wanted || !values.length || values.some(([, value]) => String(value) === wanted);
}

/** The words of a record. Its keys are left out: their digits would match most numbers. */
export const searchedText = (record: Fields): string =>
  Object.entries(record)
    .filter(([name]) => !/(PrimaryKey|ID|CODE)$/.test(name))
    .map(([, value]) => value)
    .join(' ')
    .toLowerCase();

/** The search indexes. Their records are flat: "Table_Column". */
export const search: Resources = (server, { store }) => {
  server.get('/Search/GetTypeCount', (c) => {
    const index = INDEXES.find(({ type }) => type === parameter(c, 'Type')?.toLowerCase());
    return c.json(index ? store.table(index.tables[0]).all().length : 0);
  });

  server.get('/Search/:group/:kind', (c) => {
    const kind = c.req.param('kind');
    const { tables } = INDEXES.find((index) => index.kind === kind) ?? {};
    if (!tables) throw new Refusal(404, `${kind} cannot be searched`);
    const words = (c.req.queries('SearchWord') ?? []).map((word) => word.toLowerCase());
    const found = store
      .table(tables[0])
      .all()
      .map((record) => new JoinedRow(store, tables[0], record))
      .map((row) => ({ ...flat(row, tables), ...(kind === 'ItemWarehouse' && stockIn(row, store)) }))
      .filter((record) =>
        Object.entries(c.req.query()).every(([name, value]) => hasValue(record, name, value)),
      )
      .filter((record) => words.every((word) => searchedText(record).includes(word)));
    return c.json(pageOf(c, found, { usualSize: 20 }));
  });
};
