/** When work is to be done, in epoch ms; it may have no such times. */
export interface Plan {
  readonly start?: number;
  readonly finish?: number;
}

/**
 * The finish of work that now starts at another time. The one that was `chosen` holds as long as it lies after the start;
 * otherwise the work takes as long as was `planned`.
 */
export function finishFrom(start: number, planned: Plan, chosen?: number): number {
  if (chosen && chosen > start) return chosen;
  const { start: from = 0, finish: to = 0 } = planned;
  return from && to > from ? start + to - from : Math.max(start, to);
}
