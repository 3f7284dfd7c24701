import { TableIDs, WebApiModes } from '../../common/constants';
import { withoutColumns } from '../../common/entities/entityMaps';
import type { EntityMap, EntityUpload } from '../../common/records/uploads';
import { ServiceAssignmentLocalStorage } from '../../common/storage/ServiceAssignmentLocalStorage';
import { settleAll } from '../../common/utils/PromiseUtils';
import { readPartUse } from '../../common/validation/usedQuantity';
import { DialogService, type DialogTables } from '../../services/DialogService';
import { unreportedQuantity } from '../../services/transactions/pendingLines';
import { EntityAPI } from '../EntityAPI';
import { sendLine } from './sendLine';

/** The change that saves a line in its assignment's list of material. */
export function getEntityForCache(entityMap: EntityMap): EntityUpload {
  const { PrimaryKey, ServiceAssignmentID } = entityMap.ServiceLine ?? {};
  return {
    entityId: String(PrimaryKey),
    queueId: String(PrimaryKey),
    entityName: 'ServiceLine',
    entityMap,
    filterGroupId: ServiceAssignmentLocalStorage.materialFilterGroupId.get() || undefined,
    childFilterParams: { P0: ServiceAssignmentID || ServiceAssignmentLocalStorage.currentAssignmentId.get() },
  };
}

/** Reports as used what was picked of a line and is not reported yet, and completes the line. */
export async function processUnreportedLine(
  { mainTable, subtables }: DialogTables,
  lineId: string,
  queueId?: string | null,
): Promise<void> {
  const { Entity } = await EntityAPI.fetchToWrite(['ServiceLine'], mainTable, subtables, lineId);
  const UsedQty = unreportedQuantity(Entity.ServiceLine ?? {});
  if (!UsedQty) return; // it was reported while the technician was asked
  const ServiceLine = { ...Entity.ServiceLine, UsedQty, IsComplete: 1 };
  const change = getEntityForCache({ ...Entity, ServiceLine });
  const known = withoutColumns(Entity, ['ServiceLine.UsedQty']);
  const linkEntityParams = { replacedUse: readPartUse(null, null, Entity.ServiceLine).entered };
  await sendLine(
    { ...change, known, linkEntityParams, queueId: queueId || change.queueId },
    { mode: WebApiModes.UPDATE_WITHOUT_CACHE, reportsRest: true },
  );
}

/** Does that for each line. If one fails, the others stay queued and it rejects with "HAS_UNREPORTED_LINES". */
export async function processUnreportedLines(
  lineIds: readonly string[],
  queueId?: string | null,
): Promise<void> {
  try {
    const tables = await DialogService.getDialogTables(TableIDs.ServiceLine);
    await settleAll(lineIds.map((lineId) => processUnreportedLine(tables, lineId, queueId)));
  } catch (cause) {
    throw new Error('HAS_UNREPORTED_LINES', { cause });
  }
}
