/** When work is to be done, in epoch ms; it may have no such times. */
export interface Plan {
  readonly start?: number;
  readonly finish?: number;
}

const lengthOf = ({ start, finish }: Plan): number => (start && finish ? finish - start : 0);

/**
 * The plan with one end moved, which doesn't pass the other. Work that starts at another time takes as long as was `planned`,
 * unless its finish was chosen too.
 */
export function movedPlan(plan: Plan, end: keyof Plan, time: number, planned: Plan): Plan {
  const { start = time, finish = time } = plan;
  if (end === 'finish') return { start: Math.min(time, start), finish: time };
  const length = lengthOf(planned);
  const keepsLength = length > 0 && (lengthOf(plan) === length || finish <= time);
  return { start: time, finish: keepsLength ? time + length : Math.max(time, finish) };
}
