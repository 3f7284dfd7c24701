/*
 * Decides which rows of a list accept typing, from the row's status values and its sync state. For
 * a child list, the layout's row link picks a rule from a table. That rule gets a reader bound to
 * the current row, so it can ask for columns by name without knowing the layout. Labor and travel
 * lists go through a separate check that looks at one row and answers for the whole list.
 */
import { RowLinks, ServiceLineStatus } from '../constants';
import { isDraftStatus } from '../constants/syncStatuses';
import { getValueFromFilterRow } from '../lists/rowValues';
import { refusedIn } from '../lists/transactionStatus';
import type { FilterContentResponse, FilterLayoutResponse, FilterRow } from '../records/lists';
import type { ColumnName } from '../records/tables';
import { ParseUtils } from '../utils/ParseUtils';
import { ISSUED_BY_PICK_LIST, isBeingPicked } from './awaitedMaterial';

type Rule = (numberOf: (column: ColumnName) => number, row: FilterRow, isRefused: boolean) => boolean;

const isDraft = ({ CacheStatus }: FilterRow): boolean => isDraftStatus(CacheStatus);

/**
 * The order of the tests matters. A deleted line stays locked even when the server refused it,
 * while a refused or not yet numbered line opens whatever its other statuses say.
 */
const isMaterialEditable: Rule = (numberOf, _, isRefused) => {
  const status = numberOf('ServiceLine.LineStatus');
  if (status === ServiceLineStatus.Deleted) return false;
  if (isRefused || numberOf('ServiceLine.ServiceLineNumber') === 0) return true;
  if (status < ServiceLineStatus.Definite || status > ServiceLineStatus.Closed) return false;
  const IssueMethod = numberOf('ServiceLine.IssueMethod');
  if (IssueMethod !== ISSUED_BY_PICK_LIST) return true;
  const PickingStatus = numberOf('ServiceLine.PickingStatus');
  // Relies on the numeric order of the statuses. At ReqPickList itself only a confirmed list opens
  // the line; beyond it the picking status no longer counts.
  return (
    status >= ServiceLineStatus.ReqPickList &&
    !isBeingPicked({ IssueMethod, LineStatus: status, PickingStatus })
  );
};

const RULES: Readonly<Record<string, Rule>> = {
  [RowLinks.expense]: (numberOf, row) =>
    numberOf('ServiceLine.LineStatus') === ServiceLineStatus.Definite && isDraft(row),
  [RowLinks.material]: isMaterialEditable,
};

/** Which rows of a child list can be typed into, in their order. */
export function checkListContentEditAllowable(
  layout: FilterLayoutResponse,
  content: FilterContentResponse | null | undefined,
): { PrimaryKey: string; isEditAllowed: boolean }[] {
  // A list whose row link has no rule gets no restriction: each of its rows comes out as editable.
  const rule = RULES[layout.RowLink ?? ''];
  return (content?.FilterRow ?? []).map((row) => {
    const numberOf = (column: ColumnName) => ParseUtils.parseInt(getValueFromFilterRow(layout, row, column));
    return {
      PrimaryKey: row.PrimaryKey,
      isEditAllowed: rule?.(numberOf, row, refusedIn(layout, row).length > 0) ?? true,
    };
  });
}

/** A labor or travel line that the server has is closed; what is still on this device can be changed. */
export function checkTimeReportEditAllowable(
  layout: FilterLayoutResponse | null | undefined,
  content: FilterContentResponse | null | undefined,
): boolean {
  // Only the first row is looked at, and an empty list counts as editable.
  const [row] = content?.FilterRow ?? [];
  const isTime = layout?.RowLink === RowLinks.labor || layout?.RowLink === RowLinks.travel;
  return !isTime || !row || isDraft(row) || row.CacheStatus === 'QM_SYNC_IN_PROGRESS';
}
