import { TableIDs, TransactionStatus } from '../../common/constants';
import { sumOfQuantities } from '../../common/entities/lineQuantities';
import { isRecord } from '../../core/isRecord';
import type { Leaving } from '../../core/queue/hooks';
import type { StoredEvent } from '../../core/queue/storedEvent';
import { EntityService } from '../EntityService';
import { address } from '../executor/queueWrite';
import { ViewTransactionService } from '../ViewTransactionService';
import { isPatient } from './isPatient';
import { isBeingMended } from './resending';

/** What the server calls the correction of a receipt, by the table of its line. */
const CORRECTIONS = { PurchaseOrderLine: 'ChangePOLine', DistributionOrderLine: 'ChangeDOLine' } as const;
const RECEIPT = /^\/((?:Purchase|Distribution)OrderLine)\/Update/;

/** What a receipt says of all its goods. */
const OF_GOODS = ['LotNumber', 'WarehouseLocationID'] as const;

/**
 * Says how goods leave that came before the technician could know that the office has refused the receipt before them. Their
 * line has one quantity, and theirs would take the place of the refused one: they correct that receipt, as one of all that
 * has come. Null while the technician's own word on that receipt is still to arrive. Undefined for any other event, and for
 * goods of another lot or place.
 */
export async function afterRefusedReceipt(event: StoredEvent): Promise<Leaving | undefined> {
  const { url, ajaxOptions, openPosts, inheritedPosts } = event;
  const [, name] = RECEIPT.exec(url) ?? [];
  const { data: receipt } = ajaxOptions;
  if (!name || !isRecord(receipt) || !Number(receipt.ReportQuantity)) return undefined;
  const table = name as keyof typeof CORRECTIONS;
  const key = String(receipt.PrimaryKey);
  const line = await EntityService.get(table, key, false, 'WAIT_FOR_NETWORK');
  if (!line) return undefined;
  // Posted again, it would be counted beside the corrected one. No other receipt has its time.
  const hasArrived = line.TransactionDATE === receipt.TransactionDATE;
  if (openPosts > 1 && !inheritedPosts && hasArrived) return 'NEEDLESS';
  const refused = Number(line.ReportQuantity);
  if (!refused || OF_GOODS.some((column) => (receipt[column] ?? line[column]) !== line[column]))
    return undefined;
  const { ORREXRequestTableID } = await ViewTransactionService.getORREXRequestIDOfFailedTimeReport(
    TableIDs[table],
    key,
    TransactionStatus.failed.value,
    'WAIT_FOR_NETWORK',
  );
  if (!ORREXRequestTableID) return undefined;
  if (isPatient(event) && (await isBeingMended(ORREXRequestTableID, event))) return null;
  const ReportQuantity = sumOfQuantities(refused, Number(receipt.ReportQuantity));
  return {
    ...ajaxOptions,
    urlResource: address(['Transaction', CORRECTIONS[table], 'Correction'], { ORREXRequestTableID }),
    data: { ...line, ...receipt, ReportQuantity },
  };
}
