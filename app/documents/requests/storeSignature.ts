import { LocalCache } from 'tavrin-common/common/cache/LocalCache';
import { isWaiting } from 'tavrin-common/common/cache/recordLife';
import { DateUtils } from 'tavrin-common/common/dates/DateUtils';
import { LoggerUtils } from 'tavrin-common/common/device/LoggerUtils';
import { IsFeatureEnabled } from 'tavrin-common/common/facts/features';
import type { EntityRecord } from 'tavrin-common/common/records/uploads';
import { KabroService } from 'tavrin-common/services/KabroService';
import { ServiceAssignmentService } from 'tavrin-common/services/ServiceAssignmentService';
import type { SigInfo } from '../Documents';
import { pendingSignatures } from '../pendingSignatures';
import { SIGNATURE_KINDS, type Signing, signatureRecords } from '../signatureRecords';

/**
 * Keeps a signature on the device and hands it to the queues. `template` is a new service-assignment document.
 *
 *     both records stored, or neither ──► picture queued ──► document queued
 *                  │ fails                      └───── fails, or killed ─────┘
 *                  ▼                                         ▼
 *       rejects: nothing is kept,              resolves: the rest is queued
 *       the signer tries again                 at the next sync point
 *
 * So a signature is never half there, and a second try never doubles it.
 */
export async function storeSignature(signing: Signing, template: EntityRecord): Promise<SigInfo> {
  const { given, assignment, guvIdentifier, road } = signing;
  const namesSigner = road === 'single' && IsFeatureEnabled('HandlingMultipleSignatures');
  const [picture, document] = signatureRecords(signing, template, namesSigner);
  const { docType } = SIGNATURE_KINDS[given.kind];
  const known = await pendingSignatures.givenOnDevice(assignment.serviceAssignmentID);
  await LocalCache.storeEntitiesUpload([picture, document]);
  try {
    // The new signature stands for a refused one, which would otherwise still be sent with the next "Resend".
    for (const refused of known.filter((one) => one.hasError && one.docType === docType))
      if (refused.guvIdentifier) await pendingSignatures.remove(refused.guvIdentifier);
    // The records are sent as they are read back: a sync point that has taken them meanwhile is then not repeated.
    const [storedPicture, storedDocument] = await Promise.all(
      [picture, document].map(({ entityId }) => LocalCache.getEntityUpload(entityId)),
    );
    if (storedPicture && isWaiting(storedPicture)) await KabroService.saveSignature(storedPicture);
    if (storedDocument && isWaiting(storedDocument))
      await ServiceAssignmentService.saveServiceAssignmentDocument(storedDocument);
  } catch (error) {
    LoggerUtils.logZelkError('[storeSignature] The signature waits for the next sync point:', error);
  }
  return {
    guvIdentifier,
    signee: given.signer,
    date: DateUtils.nowToEpochTime(),
    comment: given.comment,
    docType,
    serviceAssignmentID: assignment.serviceAssignmentID,
    entityId: document.entityId,
  };
}
