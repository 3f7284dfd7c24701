import type { Send } from '../../common/cache/queueAndMark';
import { TransactionType } from '../../common/constants';
import { splitColumnName } from '../../common/entities/entityMaps';
import type { EntityRecord, EntityUploadRecord } from '../../common/records/uploads';
import { RequestError } from '../../core/errors';
import type { Correction, RequestKind } from '../upload/kinds/Kind';
import { correctionOf } from '../upload/kinds/kinds';

/** Finds the correction by the `Value` of a `TransactionType`. */
function correctionOfType(transactionType: string): Correction | undefined {
  const kinds = Object.keys(TransactionType) as RequestKind[];
  const kind = kinds.find((key) => TransactionType[key].Value === transactionType);
  return kind && correctionOf(kind);
}

/** The tables in which a change corrects a request of that kind (`Value` of a `TransactionType`), each under its own name. */
export const getSelectedEntities = (transactionType: string): Record<string, string> =>
  Object.fromEntries((correctionOfType(transactionType)?.tables ?? []).map((table) => [table, table]));

/** Whether the record is shared by several kinds of requests, as a job's own is. */
export const isOfJob = (transactionType: string): boolean =>
  correctionOfType(transactionType)?.others !== undefined;

/**
 * Gives the requests that correct the failed one. `changes` are the technician's, by "Table.Column". Throws for a kind
 * that cannot be corrected, and for a record that lacks what the request needs.
 */
export function requestsOf(
  transactionType: string,
  requestId: string,
  { entityMap }: Pick<EntityUploadRecord, 'entityMap'>,
  changes: Readonly<EntityRecord>,
): [Send, ...Send[]] {
  const correction = correctionOfType(transactionType);
  if (!correction) throw new RequestError('Invalid transaction type');
  const { needed = [], others = {}, correct } = correction;
  const missing = needed.filter((table) => !entityMap[table]?.PrimaryKey);
  if (missing.length) throw new RequestError(`Missing: ${missing.join(', ')}`);
  const changed = new Set(Object.keys(changes).map((column) => splitColumnName(column)[0]));
  const following = Object.entries(others).flatMap(([table, send]) => (changed.has(table) ? send : []));
  return [correct(requestId), ...following];
}
