import { ServiceLineActionCreator } from '../../../actions/ServiceLineActionCreator';
import { flagNameOf, type WarrantyLine } from '../../../api/lines/itemWarranty';
import { getValueFromFilterRow } from '../../../common/lists/rowValues';
import type { FilterLayoutResponse, FilterRow } from '../../../common/records/lists';

/** The flags of lines that need no look-up: the answer is no, it is yes, or it is on its way. */
const SETTLED: readonly unknown[] = [0, 1, 2];

/** Warranty flags by the names that `flagNameOf` gives them. */
export type WarrantyFlags = Readonly<Record<string, number>>;

/** Adds flags to those that are known: a look-up tells only of the lines that it was asked about. */
export const withFlags = (known: WarrantyFlags | undefined, flags: WarrantyFlags): WarrantyFlags => ({
  ...known,
  ...flags,
});

/** Gives a row's line with its part, as the server is asked about it. */
const lineOf = (layout: FilterLayoutResponse, row: FilterRow): WarrantyLine => ({
  serviceLineID: String(getValueFromFilterRow(layout, row, 'ServiceLine.ServiceLineID') ?? row.PrimaryKey),
  productID: String(getValueFromFilterRow(layout, row, 'ServiceLine.ProductID') ?? ''),
});
export const flagOf = (
  layout: FilterLayoutResponse,
  row: FilterRow,
  flags: WarrantyFlags | undefined,
): number | undefined => flags?.[flagNameOf(lineOf(layout, row))];

/** Asks the server about the lines that have no flag yet, or whose look-up has failed. */
export async function fetchMissingFlags(
  assignmentId: string,
  { layout, rows }: { readonly layout: FilterLayoutResponse; readonly rows: readonly FilterRow[] },
  known: WarrantyFlags | undefined,
): Promise<void> {
  const lines = rows
    .filter((row) => !SETTLED.includes(flagOf(layout, row, known)))
    .map((row) => lineOf(layout, row));
  if (lines.length) await ServiceLineActionCreator.fetchItemWarrantyFromNetwork(assignmentId, lines);
}
