import { EquipmentStatus, FilterFieldTypes, type GenericBaseDataType } from '../../common/constants';
import { cardViewTextConversion } from '../../common/lists/cardText';
import type { IndexRecord } from '../../common/records/baseData';
import { UserLocalStorage } from '../../common/storage/UserLocalStorage';
import { type Condition, containsText } from '../../common/utils/containsText';
import { StringUtils } from '../../common/utils/StringUtils';

export interface ListQuery {
  readonly sql: string;
  /** The bound values, in the order of the "?" in the statement. */
  readonly values: readonly unknown[];
}

/** A page fills the tallest screen several times. */
export const LIST_PAGE_SIZE = 50;

export const userLanguage = (): string => UserLocalStorage.crmUser.get()?.LanguageID ?? '';
/** Joins one description to each product: that in the user's language ("?"), else any. */
export const PRODUCT_DESCRIPTION = `LEFT JOIN ProductDescription ON ProductDescription.PrimaryKey = (
  SELECT Own.PrimaryKey FROM ProductDescription AS Own WHERE Own.ProductID = Product.PrimaryKey
    ORDER BY Own.LanguageID IS ? DESC LIMIT 1)`;

interface Part {
  /** A "?" in it is the user's language. */
  readonly from: string;
  readonly where?: string;
  /** The table whose rows are listed, while the others only describe them. */
  readonly described?: string;
  /** Follows one of `LIST_INDEXES`, so that a page is read without sorting the table. */
  readonly orderBy: string;
}
interface List {
  /** What a row shows. The search looks for its text in them, in this order and joined by blanks. */
  readonly texts: readonly string[];
  readonly others: readonly string[];
  /** Gives the condition for what a row shows in words that the device's tables lack. */
  readonly foundByWords?: (searchString: string) => string;
  /** Listed one after the other. A "?" in their condition is the technician's own warehouse. */
  readonly parts: readonly [Part, ...Part[]];
}

/** A machine's status is stored as a number. */
function hasStatusNamed(searchString: string): string {
  const named = Object.values(EquipmentStatus).filter((status) =>
    StringUtils.contains(
      cardViewTextConversion('Equipment.Status', FilterFieldTypes.text, status),
      searchString,
    ),
  );
  return `CAST(Equipment.Status AS INTEGER) IN (${named.join()})`;
}

const LISTS: Readonly<Record<GenericBaseDataType, List>> = {
  CUSTOMER: {
    texts: ['Account.Name1', 'Account.AccountNumber', 'Account.City', 'Account.ZipCode'],
    others: ['Account.PrimaryKey'],
    parts: [{ from: 'Account', orderBy: 'Account.Name1 COLLATE NOCASE, Account.rowid' }],
  },
  EQUIPMENT: {
    texts: ['Product.ProductNo', 'Equipment.SerialNumber', 'Equipment.ModelDescription', 'Equipment.City'],
    others: ['Equipment.PrimaryKey', 'Equipment.Status'],
    foundByWords: hasStatusNamed,
    // No index gives the order of an outer join, so machines of an unknown product come in a part of their own.
    parts: [
      {
        from: 'Product CROSS JOIN Equipment ON Equipment.ProductID = Product.PrimaryKey COLLATE NOCASE',
        orderBy: `Product.ProductNo COLLATE NOCASE, Product.rowid,
          Equipment.SerialNumber COLLATE NOCASE, Equipment.rowid`,
      },
      {
        from: 'Equipment LEFT JOIN Product ON Product.PrimaryKey = Equipment.ProductID',
        where: `Product.PrimaryKey IS NULL
          AND ifnull(Equipment.ProductID, '') COLLATE NOCASE NOT IN (SELECT PrimaryKey FROM Product)`,
        orderBy: 'Equipment.SerialNumber COLLATE NOCASE, Equipment.rowid',
      },
    ],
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
    parts: [
      {
        from: `Product
          ${PRODUCT_DESCRIPTION}
          LEFT JOIN ProductGroup ON ProductGroup.PrimaryKey = Product.ProductGroupID`,
        // The warehouse has a row for each serial number; the list has one for each product.
        where: `Product.PrimaryKey IN
          (SELECT ProductWarehouse.ProductID FROM ProductWarehouse WHERE ProductWarehouse.WarehouseID = ? COLLATE NOCASE)`,
        described: 'Product',
        // A van holds little of a large catalogue: its items are found first, and then sorted.
        orderBy: 'Product.ProductNo COLLATE NOCASE, Product.rowid',
      },
    ],
  },
};

const indexOn = (tableName: string, columns: readonly string[], caseInsensitive = true): IndexRecord => ({
  tableName,
  indices: [
    {
      name: [tableName, ...columns, ...(caseInsensitive ? ['NoCase'] : [])].join('_'),
      columns,
      unique: false,
      caseInsensitive,
      reverseOrder: false,
    },
  ],
});
/** The indexes with which the first page of a long list costs no more than that of a short one. */
export const LIST_INDEXES: readonly IndexRecord[] = [
  indexOn('Account', ['Name1']),
  indexOn('Product', ['ProductNo']),
  indexOn('Equipment', ['ProductID', 'SerialNumber']),
  indexOn('ProductWarehouse', ['WarehouseID']),
  indexOn('ProductDescription', ['ProductID'], false),
];

/** The name that the rows of a browse screen have for the column by which they are ordered first. */
export const pageColumnOf = (type: GenericBaseDataType): string =>
  LISTS[type].parts[0].orderBy.split(/[. ]/)[1] ?? '';

/** All conditions but one that must not hold. */
const allBut = ([not, ...excluded]: Condition, ...all: readonly Condition[]): Condition => [
  [...all.map(([sql]) => sql), `NOT ${not}`].join(' AND '),
  ...all.flatMap(([, ...values]) => values),
  ...excluded,
];

/**
 * One page of the rows of a browse screen that contain the text; of all rows for an empty one. Those that have it as a
 * whole value come first: "P-7" also finds each "PUMP-70". Those that have its words in different places come last. Pages
 * count from 1.
 */
export function listQuery(
  type: GenericBaseDataType,
  searchString: string,
  { WarehouseID, LanguageID }: { readonly WarehouseID?: string; readonly LanguageID?: string } = {},
  pageNumber = 1,
): ListQuery {
  const { texts, others, foundByWords, parts } = LISTS[type];
  const wanted = searchString.trim();
  const columns = [...others, ...texts].map((column) => `${column} AS ${column.split('.')[1]}`).join(', ');
  const joinedBy = (separator: string): string =>
    texts.map((column) => `ifnull(${column}, '')`).join(` || ${separator} || `);
  const isWhole = containsText(`(char(10) || ${joinedBy('char(10)')} || char(10))`, `\n${wanted}\n`);
  function shows(text: string): Condition {
    const [contains, ...pattern] = containsText(`(${joinedBy("' '")})`, text);
    return [foundByWords ? `(${contains} OR ${foundByWords(text)})` : contains, ...pattern];
  }
  const words = wanted.split(/\s+/);
  const searches: readonly (Condition | undefined)[] = wanted
    ? [
        isWhole,
        allBut(isWhole, shows(wanted)),
        ...(words.length > 1 ? [allBut(shows(wanted), ...words.map(shows))] : []),
      ]
    : [undefined];
  const end = pageNumber * LIST_PAGE_SIZE;
  /** Without a search the rows of a page are picked before they are described: SQLite would describe all of them. */
  function conditionOf({ where = '1', described, orderBy }: Part, search?: Condition): Condition {
    const own = where.includes('?') ? [WarehouseID ?? null] : [];
    if (search) return [`${search[0]} AND ${where}`, ...search.slice(1), ...own];
    if (!described) return [where, ...own];
    const picked = `SELECT ${described}.rowid FROM ${described} WHERE ${where} ORDER BY ${orderBy} LIMIT ?`;
    return [`${described}.rowid IN (${picked})`, ...own, end];
  }
  const selectOf = (part: Part, search?: Condition): Condition => {
    const [condition, ...values] = conditionOf(part, search);
    const language = part.from.includes('?') ? [LanguageID ?? ''] : [];
    // A sub-query keeps its order only with a limit of its own.
    const sql = `SELECT * FROM (SELECT ${columns} FROM ${part.from}
      WHERE ${condition} ORDER BY ${part.orderBy} LIMIT ?)`;
    return [sql, ...language, ...values, end];
  };
  const selects = searches.flatMap((search) => parts.map((part) => selectOf(part, search)));
  return {
    sql: `${selects.map(([sql]) => sql).join(' UNION ALL ')} LIMIT ${LIST_PAGE_SIZE} OFFSET ?`,
    values: [...selects.flatMap(([, ...values]) => values), end - LIST_PAGE_SIZE],
  };
}
