import { ParseUtils } from './ParseUtils';

export const ArrayUtils = {
  /** Ascending; the list itself stays as it is. */
  getSortedArrayByNumericKey<T extends object>(list: readonly T[], key: keyof T): T[] {
    return list.toSorted((a, b) => ParseUtils.parseFloat(a[key]) - ParseUtils.parseFloat(b[key]));
  },
};
