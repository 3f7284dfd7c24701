export const PHONES = ['CellPhone', 'Phone', 'ContactNumber', 'Fax'] as const;
export const MAIL = 'EMail';

/** Whether the column says how somebody can be reached. Unlike a price, that goes with whoever is chosen. */
export const isContactDetail = (columnName: string): boolean =>
  [...PHONES, MAIL].some((column) => columnName.endsWith(`.${column}`));
