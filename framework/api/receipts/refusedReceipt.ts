// The receipts that the office has refused. Each stays as it was entered until it is corrected or given up.
import { RowLinks } from '../../common/constants/screens';
import { isReceivedInParts, OF_RECEIPT } from '../../common/entities/receipt';
import { getValueFromFilterRow } from '../../common/lists/rowValues';
import { refusedIn } from '../../common/lists/transactionStatus';
import type { FilterLayoutResponse, FilterRow } from '../../common/records/lists';
import { FilterSelectedItemLocalStorage } from '../../common/storage/FilterSelectedItemLocalStorage';
import { StringUtils } from '../../common/utils/StringUtils';
import type { ReadMode } from '../../core/types';
import { refusalStatus } from '../../services/executor/errorText';
import { ViewTransactionService } from '../../services/ViewTransactionService';
import { FilterListStore } from '../../stores/FilterListStore';
import { NavigationStore } from '../../stores/NavigationStore';
import type { LoadedEntity } from '../EntityAPI';
import { aftermathOf } from '../transactions/failedTransactions';
import { lastReport } from './lastReport';

/** The layout of the list from which the line was opened, and its row there. */
function openedRow(key: unknown): [FilterLayoutResponse | undefined, FilterRow | undefined] {
  const { filterGroupId = '' } = NavigationStore.getSelectedStartMenu() ?? {};
  const row = FilterSelectedItemLocalStorage.row(filterGroupId).get() as FilterRow | null;
  const isOwn = row && StringUtils.equalsIgnoreCase(row.PrimaryKey, String(key));
  return [FilterListStore.getLayout(filterGroupId), isOwn ? row : undefined];
}
/**
 * Lists what the office has refused of the receipt of the row that was opened, and tells when that was given up, in epoch ms; 0
 * if it was not. The row may still call it refused, or under way.
 */
export async function refusedOf(key: unknown) {
  const row = openedRow(key);
  const id = getValueFromFilterRow(...row, 'ORREXRequestTable.ORREXRequestTableID');
  const { state, since } = await aftermathOf({ id: id ? String(id) : undefined });
  return state === 'GIVEN UP'
    ? { refused: [], givenUpAt: since }
    : { refused: refusedIn(...row), givenUpAt: 0 };
}

/**
 * Gives a line with what one of its refused receipts says, from which the correction begins. The request keeps that: on the line,
 * the next receipt takes its place. A correction that is still on this device goes on as it was entered, and a server that keeps
 * nothing leaves the line as it is. Rejects without an answer.
 */
export async function withRefusedReceipt(
  table: string,
  loaded: LoadedEntity,
  requestId: string | null | undefined,
  mode?: ReadMode,
): Promise<LoadedEntity> {
  const { Entity } = loaded;
  if (!isReceivedInParts(table) || !requestId) return loaded;
  const last = await lastReport(table, Entity[table]?.PrimaryKey);
  if (last?.corrects === requestId && !last.hasLeft) return loaded;
  const request = await ViewTransactionService.getReadableRequestData(requestId, mode).catch(
    (error: unknown) => {
      if (refusalStatus(error) === undefined) throw error;
      return null;
    },
  );
  const receipt = OF_RECEIPT.flatMap((column) => {
    const name = [`${table}.${column}`, column].find((each) => request && each in request);
    return name ? [[column, request?.[name]] as const] : [];
  });
  return { ...loaded, Entity: { ...Entity, [table]: { ...Entity[table], ...Object.fromEntries(receipt) } } };
}

const LISTS_OF_GOODS: readonly unknown[] = [
  RowLinks.orderLines,
  RowLinks.purchaseOrderLine,
  RowLinks.distributionOrderLine,
];
/** Has the refused receipts that a list tells of ready for whoever corrects them without a network. */
export function keepRefusedReceipts(rows: readonly FilterRow[], layout: FilterLayoutResponse): void {
  if (!LISTS_OF_GOODS.includes(layout.RowLink)) return;
  for (const { id } of rows.flatMap((row) => refusedIn(layout, row)))
    if (id) ViewTransactionService.getReadableRequestData(id).catch(() => undefined);
}
