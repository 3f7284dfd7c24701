/** Takes the entry at one position out of a list and inserts it at another. */
export function arrayIndexMove<T>(list: T[], from: number, to: number): void {
  list.splice(to, 0, ...list.splice(from, 1));
}
