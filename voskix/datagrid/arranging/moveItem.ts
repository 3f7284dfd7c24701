/** Takes an item out of a list and puts it in at another index. The result is the list itself. */
export function moveItem<T>(list: T[], from: number, to: number): T[] {
  list.splice(to, 0, ...list.splice(from, 1));
  return list;
}
