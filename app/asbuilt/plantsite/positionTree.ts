import type { PlantSitePosition } from 'tavrin-common/services/PlantSiteService';

/** A place of the plant with the places in it. Its first line names it; the second tells more. */
export interface Position {
  readonly lines: readonly string[];
  readonly children: readonly Position[];
}

const line = (...parts: readonly (string | null | undefined)[]): string => parts.filter(Boolean).join(' | ');
/** Compares by character codes, so that capitals come first. */
const byName = (a: PlantSitePosition, b: PlantSitePosition): number =>
  Number(a.Name > b.Name) - Number(a.Name < b.Name);

/** Builds the tree under the first top position, with the site itself as its root. Undefined without positions. */
export function positionTree(
  rows: readonly PlantSitePosition[],
  modelSite: string,
  description: string,
): Position | undefined {
  const top = rows.find((row) => row.HigherPositionID === null) ?? rows[0];
  if (!top) return undefined;
  // The top is nobody's child, and each row is placed once: positions that name each other cannot loop.
  const unplaced = new Map<string | null, PlantSitePosition[]>();
  for (const row of rows)
    if (row !== top) unplaced.set(row.HigherPositionID, [...(unplaced.get(row.HigherPositionID) ?? []), row]);

  function place(row: PlantSitePosition): Position {
    const children = unplaced.get(row.ModelSitePositionID) ?? [];
    unplaced.delete(row.ModelSitePositionID);
    return {
      lines: [line(row.Name, row.ProductNo), line(row.Description, row.Status)],
      children: children.sort(byName).map(place),
    };
  }
  return { lines: [line(modelSite, description)], children: [place(top)] };
}
