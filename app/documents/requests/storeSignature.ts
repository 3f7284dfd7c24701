import { LocalCache } from 'tavrin-common/common/cache/LocalCache';
import { isWaiting } from 'tavrin-common/common/cache/recordLife';
import { DateUtils } from 'tavrin-common/common/dates/DateUtils';
import { LoggerUtils } from 'tavrin-common/common/device/LoggerUtils';
import { IsFeatureEnabled } from 'tavrin-common/common/facts/features';
import type { EntityRecord } from 'tavrin-common/common/records/uploads';
import { KabroService } from 'tavrin-common/services/KabroService';
import { ServiceAssignmentService } from 'tavrin-common/services/ServiceAssignmentService';
import type { SigInfo } from '../Documents';
import { type JobSignature, signaturesOf } from '../jobSignatures';
import { maySignAgain } from '../maySignAgain';
import { SIGNATURE_KINDS, type Signing, signatureRecords } from '../signatureRecords';
import { withdrawSignature } from './withdrawSignature';

/**
 * The refused signatures for which the new one stands: they would still be sent with the next "Resend". Where several may
 * sign, another signer's stays.
 */
async function replacedBy({ given, assignment }: Signing): Promise<readonly JobSignature[]> {
  const signAlone = !(IsFeatureEnabled('HandlingMultipleSignatures') && maySignAgain(given.kind));
  return (await signaturesOf(assignment.serviceAssignmentID)).filter(
    ({ kind, standing, signee }) =>
      standing === 'refused' && kind === given.kind && (signAlone || signee === given.signer),
  );
}

/**
 * Keeps a signature on the device and hands it to the queues. `template` is a new service-assignment document.
 *
 *     both records stored, or neither ──► picture queued ──► document queued
 *                  │ fails                      └───── fails, or killed ─────┘
 *                  ▼                                         ▼
 *       rejects: nothing is kept,              resolves: the rest is queued
 *       the signer tries again                 by the next start or upload
 *
 * So a signature is never half there, and a second try never doubles it.
 */
export async function storeSignature(signing: Signing, template: EntityRecord): Promise<SigInfo> {
  const { given, assignment, guvIdentifier, road } = signing;
  const namesSigner = road === 'single' && IsFeatureEnabled('HandlingMultipleSignatures');
  const [picture, document] = signatureRecords(signing, template, namesSigner);
  const { docType } = SIGNATURE_KINDS[given.kind];
  const replaced = await replacedBy(signing);
  await LocalCache.storeEntitiesUpload([picture, document]);
  try {
    // The records are sent as they are read back: a sync point that has taken them meanwhile is then not repeated.
    const [storedPicture, storedDocument] = await Promise.all(
      [picture, document].map(({ entityId }) => LocalCache.getEntityUpload(entityId)),
    );
    if (storedPicture && isWaiting(storedPicture)) await KabroService.saveSignature(storedPicture);
    if (storedDocument && isWaiting(storedDocument))
      await ServiceAssignmentService.saveServiceAssignmentDocument(storedDocument);
    for (const refused of replaced) await withdrawSignature(assignment.serviceAssignmentID, refused);
  } catch (error) {
    LoggerUtils.logZelkError('[storeSignature] The signature waits for the next upload:', error);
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
