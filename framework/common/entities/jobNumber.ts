import { getString } from '../facts/texts';
import { isNumbered } from './isNumbered';

/** What stands for the number of a job or a line until the office has given it one. */
export const noNumberYet = (): string => getString('Label_NoNumberYet', 'No number yet');

/**
 * Names a job by the numbers of its order, operation and element. Most operations have one element, whose number says
 * nothing. Elements are counted before the office numbers their operation.
 */
export function jobNumber(
  [order, operation, element]: readonly unknown[],
  separator: ' | ' | '-' = ' | ',
): string {
  const isOneOfMany = isNumbered(operation) && Number(element) > 1;
  const numbers = [order, operation, isOneOfMany && element].filter(isNumbered);
  return numbers.join(separator) || noNumberYet();
}

/** Names a job in the same way out of all three numbers, as the server's log joins them: "4711-10" of "4711-10-1". */
export const jobNumberOf = (joined: string): string => joined.replace(/^(.+-.+)-1$/, '$1');

/** Names a job as the transaction manager does: by its numbers, and as long as its operation has none, also by what it is about. */
export function jobName(numbers: readonly unknown[], description: unknown): string {
  const number = jobNumber(numbers, '-');
  return isNumbered(numbers[1]) || !description ? number : `${number}: ${description}`;
}
