/*
 * Builds one line of text for a map search from an address and the city, state, zip code and
 * country beside it. Both methods end in `complete` and differ in where it reads the columns: from
 * a record, or from a list's row by table and column name.
 */
import type { FilterLayoutResponse, FilterRow } from '../records/lists';
import type { EntityRecord } from '../records/uploads';
import { StringUtils } from '../utils/StringUtils';
import { getValueOfNamedColumn } from './rowValues';

type Codes = readonly EntityRecord[] | null | undefined;

function complete(address: string, read: (column: string) => unknown, countryCodes: Codes): string {
  const country = String(read('CountryCODE') ?? '');
  // The country appears by its description only. A code that is not in the list is left out, not
  // shown as it is.
  const code = countryCodes?.find(({ PrimaryKey }) =>
    StringUtils.equalsIgnoreCase(String(PrimaryKey), country),
  );
  const parts = [...['City', 'State', 'ZipCode'].map(read), code?.Description]
    .map((part) => String(part ?? '').trim())
    .filter((part) => !StringUtils.isNullOrEmptyOrNULLString(part));
  return [address, ...parts].join(', ');
}

/** Addresses as a map application looks for them. */
export const MapUtils = {
  setMapAddressDialog: (
    address: string,
    entity: EntityRecord | null | undefined,
    countryCodes: Codes,
  ): string => (entity ? complete(address, (column) => entity[column], countryCodes) : address),

  /**
   * Gives the map's address from the row's columns of that group; an equipment without a place of its own stands at
   * its account's.
   */
  setMapAddressFilterList(
    group: string,
    layout: FilterLayoutResponse,
    row: FilterRow,
    countryCodes: Codes,
  ): string | null {
    // City and country are read from the table that gave the address, so the places of equipment
    // and account never mix.
    for (const table of group === 'EquipmentLocation' ? [group, 'AccountAddress'] : [group]) {
      const read = (column: string) => getValueOfNamedColumn(layout, row, `${table}.${column}`);
      const address = read('Address');
      if (!StringUtils.isNullOrEmptyOrNULLStringWithTrim(address)) {
        return complete(String(address), read, countryCodes);
      }
    }
    return null;
  },
};
