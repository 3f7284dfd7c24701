/** Readable keys for the demo records: the third assignment is `assignment(3)`. */
const keys =
  (prefix: string) =>
  (number: number): string =>
    `${prefix}-0000-4000-8000-${String(number).padStart(12, '0')}`;

/**
 * A prefix is eight hexadecimal digits, which gives the whole key the form of a GUID: account(3)
 * is 'ACC00000-0000-4000-8000-000000000003'. Each prefix must be used once, or records of two
 * tables would share keys.
 */
export const account = keys('ACC00000');
export const agreement = keys('A64E0000');
export const asBuiltMeter = keys('A5B10000');
export const asBuiltPart = keys('A5B00000');
export const asBuiltType = keys('A5B20000');
export const assignment = keys('A5500000');
export const checkList = keys('E1F00000');
export const checkResult = keys('E1FC0000');
export const checkTask = keys('E1FB0000');
export const code = keys('C0DE0000');
export const contact = keys('C0470000');
export const dialog = keys('D1A10000');
export const document = keys('D0C00000');
export const element = keys('E1E00000');
export const elementValue = keys('E1FA0000');
export const equipment = keys('E0000000');
export const facility = keys('FAC00000');
/**
 * Lists take the numbers 1 to 25. A part of a list adds 100 or 200 to the number of its list: list
 * 13 has the parts 113 and 213. A new list needs a free number.
 */
export const filterGroup = keys('F17E0000');
export const language = keys('1A460000');
export const line = keys('11E00000');
export const meter = keys('AE7E0000');
export const meterKind = keys('AE7F0000');
export const order = keys('04DE0000');
export const product = keys('940D0000');
export const request = keys('0E0E0000');
export const service = keys('5E410000');
export const timeReport = keys('71E00000');
export const user = keys('C0FFEE00');
export const warehouse = keys('BA5E0000');
/** Keys for records of all remaining tables. */
export const other = keys('0DDB0000');
