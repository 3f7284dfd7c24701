import type { GenericBaseDataType } from '../../common/constants';

export interface ListQuery {
  readonly sql: string;
  /** In the order of the "?" in the statement. */
  readonly values: readonly (string | null)[];
}

interface List {
  /** What a row shows. The search looks for its text in them, in this order and joined by blanks. */
  readonly texts: readonly string[];
  readonly others: readonly string[];
  readonly from: string;
  /** A further condition, whose "?" is the technician's own warehouse. */
  readonly ofWarehouse?: string;
  readonly orderBy: string;
}

const LISTS: Readonly<Record<GenericBaseDataType, List>> = {
  CUSTOMER: {
    texts: ['Account.Name1', 'Account.AccountNumber', 'Account.City', 'Account.ZipCode'],
    others: ['Account.PrimaryKey'],
    from: 'Account',
    orderBy: 'Account.Name1 COLLATE NOCASE, Account.PrimaryKey',
  },
  EQUIPMENT: {
    texts: ['Product.ProductNo', 'Equipment.SerialNumber', 'Equipment.ModelDescription', 'Equipment.City'],
    others: ['Equipment.PrimaryKey', 'Equipment.Status'],
    from: 'Equipment LEFT JOIN Product ON Product.PrimaryKey = Equipment.ProductID',
    orderBy: 'Product.ProductNo COLLATE NOCASE, Equipment.SerialNumber COLLATE NOCASE, Equipment.PrimaryKey',
  },
  VAN_INVENTORY: {
    texts: [
      'Product.ProductNo',
      'ProductDescription.ProductName',
      'ProductDescription.ProductDescription',
      'ProductGroup.ProductGroupNo',
      'ProductGroup.ItemCategory',
    ],
    others: ['Product.PrimaryKey'],
    from: `Product
      LEFT JOIN ProductDescription ON ProductDescription.ProductID = Product.PrimaryKey
      LEFT JOIN ProductGroup ON ProductGroup.PrimaryKey = Product.ProductGroupID`,
    // The warehouse has a row for each serial number; the list has one for each product.
    ofWarehouse: `Product.PrimaryKey IN
      (SELECT ProductWarehouse.ProductID FROM ProductWarehouse WHERE ProductWarehouse.WarehouseID = ? COLLATE NOCASE)`,
    orderBy: 'Product.ProductNo COLLATE NOCASE, Product.PrimaryKey',
  },
};

/** The name that the rows of a browse screen have for the column by which they are ordered first. */
export const pageColumnOf = (type: GenericBaseDataType): string => LISTS[type].orderBy.split(/[. ]/)[1] ?? '';

/** The rows of a browse screen that contain the text; all of them for an empty one. */
export function listQuery(
  type: GenericBaseDataType,
  searchString: string,
  warehouseId: string | undefined,
): ListQuery {
  const { texts, others, from, ofWarehouse, orderBy } = LISTS[type];
  const columns = [...others, ...texts].map((column) => `${column} AS ${column.split('.')[1]}`);
  const searched = texts.map((column) => `ifnull(${column}, '')`).join(" || ' ' || ");
  const conditions = [`${searched} LIKE ? ESCAPE '\\'`, ...(ofWarehouse ? [ofWarehouse] : [])];
  return {
    sql: `SELECT ${columns.join(', ')} FROM ${from} WHERE ${conditions.join(' AND ')} ORDER BY ${orderBy}`,
    values: [
      `%${searchString.trim().replace(/[\\%_]/g, '\\$&')}%`,
      ...(ofWarehouse ? [warehouseId ?? null] : []),
    ],
  };
}
