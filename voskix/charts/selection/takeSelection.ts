import { type ChartRecord, pointsOf, type Series } from '../settings';

const isMarked = (record: ChartRecord): boolean => !!record.selected;
const hasMarks = (dataset: readonly Series[]): boolean =>
  dataset.some((series) => isMarked(series) || pointsOf(series).some(isMarked));

/** The fresh records that stand for the marked ones: those with their names, or without names with their positions. */
const successors = <R extends ChartRecord>(former: readonly R[], fresh: readonly R[]): (R | undefined)[] =>
  former.map((record, position) =>
    record.name ? fresh.find(({ name }) => name === record.name) : fresh[position],
  );

/** Marks in fresh data what is selected in the former, unless they bring marks. Tells whether all of it is still there. */
export function takeSelection(former: readonly Series[], fresh: readonly Series[]): boolean {
  if (!hasMarks(former) || hasMarks(fresh)) return true;
  const series = successors(former, fresh);
  const pairs = former.flatMap((each, index) => [
    [each, series[index]] as const,
    ...successors(pointsOf(each), pointsOf(series[index])).map(
      (point, position) => [pointsOf(each)[position] ?? {}, point] as const,
    ),
  ]);
  const chosen = pairs.filter(([record]) => isMarked(record)).map(([, successor]) => successor);
  if (!chosen.every((each) => each !== undefined)) return false;
  for (const record of chosen) record.selected = true;
  return true;
}
