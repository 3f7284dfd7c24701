/** An event in the rows of its hours. */
export interface TimedEvent {
  readonly element: HTMLElement;
  /** The row that it begins in. */
  readonly row: number;
  readonly from: number;
  readonly to: number;
}

/** Events that begin in one row have no room there below each other, also when one follows the other. */
const meet = (a: TimedEvent, b: TimedEvent): boolean => a.row === b.row || (a.from < b.to && b.from < a.to);

/** Events that are tied together by others between them share the width alike. */
function groupsOf(events: readonly TimedEvent[]): TimedEvent[][] {
  let groups: TimedEvent[][] = [];
  for (const event of events) {
    const isMet = (group: TimedEvent[]): boolean => group.some((other) => meet(other, event));
    const apart = groups.filter((group) => !isMet(group));
    groups = [...apart, [...groups.filter(isMet).flat(), event]];
  }
  return groups;
}

/** Gives each event of a group the first column in which it covers none. */
function columnsOf(group: readonly TimedEvent[]): TimedEvent[][] {
  const columns: TimedEvent[][] = [];
  for (const event of group) {
    const free = columns.find((column) => !column.some((other) => meet(other, event)));
    if (free) free.push(event);
    else columns.push([event]);
  }
  return columns;
}

/** Lets the events of a day that go on at the same time stand side by side: one over the other would hide its name. */
export function standSideBySide(events: readonly TimedEvent[], side: 'left' | 'right'): void {
  for (const columns of groupsOf(events).map(columnsOf)) {
    if (columns.length < 2) continue;
    const share = 100 / columns.length;
    for (const [index, column] of columns.entries())
      for (const { element } of column) {
        element.style.width = `${share}%`;
        element.style[side] = index ? `${index * share}%` : '';
      }
  }
}
