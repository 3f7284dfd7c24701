import { unsentChangesOf } from 'tavrin-common/api/cancel/discardChanges';
import { isFailedStatus } from 'tavrin-common/common/constants/syncStatuses';
import { logged } from 'tavrin-common/common/device/logged';
import type { EntityUploadRecord } from 'tavrin-common/common/records/uploads';
import { bodyOf } from 'tavrin-common/services/executor/queueRequest';
import type { KabroItem } from './Documents';
import { attributeOf } from './kabroItem';

/** A photo, video or file that the document server did not take. It is still on this device. */
export interface RefusedUpload {
  /** The id of its pending record. */
  readonly id: string;
  readonly docType: string;
  readonly label: string;
  readonly filename: string;
  readonly note: string;
  readonly reason: string;
}

function refusedIn(record: EntityUploadRecord): RefusedUpload[] {
  const body = bodyOf(record) as Partial<KabroItem> | undefined;
  if (!isFailedStatus(record.status) || !body?.item) return [];
  const { item } = body;
  return [
    {
      id: record.entityId,
      docType: attributeOf(item, 'VOKL_DocType'),
      label: attributeOf(item, 'VOKL_Label'),
      filename: item.resrs.res[0].filename ?? '',
      note: attributeOf(item, 'VOKL_Text'),
      reason: record.errorMsg,
    },
  ];
}

/** Lists what was refused of the assignment's documents, the newest first; nothing when that cannot be read. */
export const refusedUploads = (assignmentId: string): Promise<readonly RefusedUpload[]> =>
  logged('refusedUploads', async () => (await unsentChangesOf(assignmentId)).flatMap(refusedIn)).catch(
    () => [],
  );
