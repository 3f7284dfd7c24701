import { getString } from '../facts/texts';
import { isNumbered } from './isNumbered';

/** What a job is called until the office has numbered it. */
export const noNumberYet = (): string => getString('Label_NoNumberYet', 'No number yet');

/** Names a job by the numbers of its order, operation and element. Elements are counted before the office numbers their operation. */
export function jobNumber(
  [order, operation, element]: readonly unknown[],
  separator: ' | ' | '-' = ' | ',
): string {
  const numbers = [order, operation, isNumbered(operation) && element].filter(isNumbered);
  return numbers.join(separator) || noNumberYet();
}
