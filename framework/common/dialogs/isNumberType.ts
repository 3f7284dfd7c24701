const NUMBER_TYPES: readonly string[] = ['int', 'bigint', 'double', 'float'];

/** Whether a column of this database type, in lower case, holds a number. */
export const isNumberType = (dbType = ''): boolean => NUMBER_TYPES.includes(dbType);
