/*
 * Turns a database row into the card of a list by looking up its type in one table, which also
 * holds the name of each list. Because that table is a Record over GenericBaseDataType, a new type
 * does not compile until it has its name and texts here.
 */
import { FilterFieldTypes, type GenericBaseDataType } from '../../../common/constants';
import { cardViewTextConversion } from '../../../common/lists/cardText';
import type { EntityRecord } from '../../../common/records/uploads';
import { StringUtils } from '../../../common/utils/StringUtils';
import { text } from '../../kit/text';
import { cardFrom } from '../cards/cardOf';
import type { Card } from '../rowTypes';

/**
 * Empty values fall out before the joining, so a product number without a serial number stands
 * alone, with no ' | ' behind it. With a single value the separator plays no part, and the call
 * turns a missing value into ''.
 */
const joined = (separator: string, ...values: readonly unknown[]): string =>
  values.filter((value) => !StringUtils.isNullOrEmptyOrNULLString(value)).join(separator);

interface Kind {
  readonly name: readonly [key: string, fallback: string];
  /** The heading of a row, then its lines. */
  texts(row: EntityRecord): readonly string[];
}
const KINDS: Readonly<Record<GenericBaseDataType, Kind>> = {
  CUSTOMER: {
    name: ['Navigation_Customers', 'Customers'],
    // A missing value leaves '' in its place, so a customer has three texts in any case.
    texts: (row) => [
      joined('', row.Name1),
      joined('', row.AccountNumber),
      joined(' ', row.City, row.ZipCode),
    ],
  },
  EQUIPMENT: {
    name: ['Navigation_Equipment', 'Equipment'],
    // The status is stored as a value to be converted, so it goes through cardViewTextConversion
    // instead of joined.
    texts: (row) => [
      joined(' | ', row.ProductNo, row.SerialNumber),
      joined('', row.ModelDescription),
      joined('', row.City),
      cardViewTextConversion('Equipment.Status', FilterFieldTypes.text, row.Status),
    ],
  },
  VAN_INVENTORY: {
    name: ['Navigation_VanInventory', 'Van Inventory'],
    texts: (row) => [
      joined(' | ', row.ProductNo, row.ProductName),
      joined('', row.ProductDescription),
      joined(' | ', row.ProductGroupNo, row.ItemCategory),
    ],
  },
};

/** The card of a row of customers, equipment or the van's inventory. */
export const rowOfType = (type: GenericBaseDataType, row: EntityRecord): Card =>
  cardFrom(String(row.PrimaryKey), KINDS[type].texts(row));

/** What the menu calls the list of that type. */
export const getNavigationMenuString = (type: GenericBaseDataType): string => text(...KINDS[type].name);
