/*
 * Turns the rows of a list response into agenda cards and reads values back out of them. For each
 * row, cardRecords looks up the earlier card by its key and keeps that very object when
 * isUnchanged finds no difference; otherwise cardRecord joins the row's values with the columns of
 * the layout. Both rely on ownFields, so a field added there is copied and compared alike.
 */
import { type JobQuery, queryOfJob } from 'tavrin-common/api/transactions/serverRows';
import { TableIDs } from 'tavrin-common/common/constants';
import { IsFeatureEnabled } from 'tavrin-common/common/facts/features';
import { getValueFromFilterRow } from 'tavrin-common/common/lists/rowValues';
import type { FilterLayoutResponse } from 'tavrin-common/common/records/lists';
import type { AgendaRow } from '../../base/state/AgendaList';
import { COLUMN, type Column } from '../columns';
import type { AgendaCard, CardCell } from './AgendaCard';

export const cellOf = ({ Content }: AgendaCard, columnName: string): CardCell | undefined =>
  Content.find(({ ColumnName }) => ColumnName === columnName);

/** Gives a card's stored value as text; empty when it has none. */
export const textOn = (card: AgendaCard, column: Column): string =>
  String(cellOf(card, COLUMN[column])?.Value ?? '');

export const isAssignment = ({ MainTableId }: AgendaCard): boolean =>
  MainTableId?.toUpperCase() === TableIDs.ServiceAssignment;

/**
 * An empty number on the card falls through to the cell too, and so does the undefined that
 * ownFields sets while the feature is off.
 */
export const internalOrderNumberOf = (card: AgendaCard): string =>
  card.ServiceOrderHeadInternalOrderNumber || textOn(card, 'internalOrderNumber');

/** Gives the query that finds the card's requests in the server's log. */
export const logQueryOf = (card: AgendaCard): JobQuery | undefined =>
  queryOfJob({
    orderNumber: textOn(card, 'orderNumber'),
    operationNumber: textOn(card, 'operationNumber'),
    internalOrderNumber: internalOrderNumberOf(card),
  });

function ownFields(layout: FilterLayoutResponse, row: AgendaRow): Omit<AgendaCard, 'Content'> {
  // Only null or undefined leads to the column here: an empty number on the row stays empty.
  const internalNumber =
    row.ServiceOrderHeadInternalOrderNumber ?? getValueFromFilterRow(layout, row, COLUMN.internalOrderNumber);
  return {
    FilterGroupId: layout.FilterGroupID,
    PrimaryKey: row.PrimaryKey,
    MainTableId: layout.MainTableID,
    CacheStatus: row.CacheStatus,
    ParentQueueId: row.ParentQueueId,
    ParentCacheStatus: row.ParentCacheStatus,
    ParentErrorMsg: row.ParentErrorMsg,
    ErrorMsg: row.ErrorMsg,
    ServiceOrderHeadStatus: row.ServiceOrderHeadStatus,
    ServiceAssignmentStatus: row.ServiceAssignmentStatus,
    ElementSyncStatus: row.elementSyncStatus,
    isRefusedWork: row.isRefusedWork,
    hasNextVisit: row.hasNextVisit,
    ServiceOrderHeadInternalOrderNumber: IsFeatureEnabled('HandleFailedCreateWOOrWRTransactions')
      ? String(internalNumber ?? '')
      : undefined,
  };
}

/** Makes the card of a row: each value stands with its column of the layout. */
export function cardRecord(layout: FilterLayoutResponse, row: AgendaRow): AgendaCard {
  const columns = new Map(layout.ColumnList.map((column) => [column.ColumnOrder, column]));
  // A value whose ColumnOrder the layout lacks becomes a cell with nothing but its Value, so no
  // lookup by column name finds it.
  const Content = row.Row.map(({ ColumnOrder, Value }) => ({ ...columns.get(ColumnOrder), Value }));
  return { ...ownFields(layout, row), Content };
}

function isUnchanged(
  { Content, ...fields }: AgendaCard,
  layout: FilterLayoutResponse,
  row: AgendaRow,
): boolean {
  // The fields are compared by position, not by name. This works because cardRecord spreads
  // ownFields first and adds Content last, so the rest of the card has the same order as this
  // list. A card built in another order would look changed and be made anew.
  const now = Object.values(ownFields(layout, row));
  return (
    Object.values(fields).every((value, index) => value === now[index]) &&
    Content.length === row.Row.length &&
    row.Row.every(({ ColumnOrder, Value }, index) => {
      const cell = Content[index];
      // A cell without a ColumnOrder, made from a value the layout does not know, is compared by
      // its value alone.
      return cell?.Value === Value && (cell?.ColumnOrder ?? ColumnOrder) === ColumnOrder;
    })
  );
}

/**
 * Makes the cards of the rows. A row that has not changed keeps its card among the `earlier` ones of the same layout, and
 * so is not drawn again.
 */
export function cardRecords(
  layout: FilterLayoutResponse,
  rows: readonly AgendaRow[],
  earlier: readonly AgendaCard[] = [],
): AgendaCard[] {
  const known = new Map(earlier.map((card) => [card.PrimaryKey, card]));
  return rows.map((row) => {
    const card = known.get(row.PrimaryKey);
    return card && isUnchanged(card, layout, row) ? card : cardRecord(layout, row);
  });
}
