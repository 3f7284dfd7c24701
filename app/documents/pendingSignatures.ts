import { unsentChangesOf } from 'tavrin-common/api/cancel/discardChanges';
import { LocalCache } from 'tavrin-common/common/cache/LocalCache';
import { assignmentOf } from 'tavrin-common/common/cache/overtaking';
import { discardChange, removeRecord } from 'tavrin-common/common/cache/removeRecord';
import { ServiceAssignmentDocumentTypes } from 'tavrin-common/common/constants';
import { isFailedStatus } from 'tavrin-common/common/constants/syncStatuses';
import { logged } from 'tavrin-common/common/device/logged';
import { StringUtils } from 'tavrin-common/common/utils/StringUtils';
import { ServiceAssignmentService } from 'tavrin-common/services/ServiceAssignmentService';
import { readAssignmentSummary } from '../base/state/assignmentSummary';
import type { SigInfo } from './Documents';
import { attributeOf, type WithAttributes } from './kabroItem';
import { SIGNATURE_KINDS, signatureKindOf } from './signatureRecords';

/** Every signature of the assignment that was given on this device, sent or not. A refused one has `hasError`. */
async function givenOnDevice(assignmentId: string): Promise<readonly SigInfo[]> {
  const records = await LocalCache.getLinkedEntities('ServiceAssignment', assignmentId);
  return records
    .toSorted((one, other) => one.revision - other.revision)
    .flatMap(({ entityMap, updateDate, status }) => {
      const item = entityMap.Signature?.item as WithAttributes | undefined;
      const kind = signatureKindOf(attributeOf(item, 'VOKL_DocType'));
      if (!kind) return [];
      return {
        guvIdentifier: attributeOf(item, 'VOKL_Fieldtxt'),
        signee: attributeOf(item, 'VOKL_Label'),
        date: updateDate,
        comment: attributeOf(item, 'VOKL_Text'),
        docType: SIGNATURE_KINDS[kind].docType,
        serviceAssignmentID: assignmentId,
        hasError: isFailedStatus(status),
      };
    });
}

/** The document says that a signature still waits; who has signed, and when, only its picture always knows. */
async function waiting(assignmentId: string): Promise<readonly SigInfo[]> {
  const { CUSTOMER_SIGNATURE, TECHNICIAN_SIGNATURE } = ServiceAssignmentDocumentTypes;
  const [signatures, ofCustomer, ofTechnician] = await Promise.all([
    givenOnDevice(assignmentId),
    LocalCache.getServiceAssignmentDocument(assignmentId, CUSTOMER_SIGNATURE),
    LocalCache.getServiceAssignmentDocument(assignmentId, TECHNICIAN_SIGNATURE),
  ]);
  const documents = [...ofCustomer, ...ofTechnician];
  return signatures.flatMap((signature) => {
    const document = documents.find(
      ({ entityMap }) => entityMap.ServiceAssignmentDocument?.GUVIdentifier === signature.guvIdentifier,
    );
    return document ? { ...signature, entityId: document.entityId } : [];
  });
}

/** The signatures that this device knows before the server does, each list with the oldest first. */
export const pendingSignatures = {
  givenOnDevice,

  /** The assignment's signatures of both kinds that are still on their way; none when they cannot be read. */
  of: (assignmentId: string): Promise<readonly SigInfo[]> =>
    logged('pendingSignatures - of', () => waiting(assignmentId)).catch(() => []),

  /**
   * Takes a signature off its assignment and off the device. Its document goes by its own state: out of its queue, or
   * off the server. It goes first, or it would leave alone.
   */
  async remove(guvIdentifier: string): Promise<void> {
    const picture = await LocalCache.getEntityUpload(guvIdentifier);
    const assignmentId = picture ? assignmentOf(picture) : readAssignmentSummary()?.serviceAssignmentID;
    const changes = picture ? await unsentChangesOf(assignmentOf(picture)) : [];
    const document = changes.find(({ entityMap }) =>
      StringUtils.equalsIgnoreCase(String(entityMap.ServiceAssignmentDocument?.GUVIdentifier), guvIdentifier),
    );
    const { removeServiceAssignmentDocument } = ServiceAssignmentService;
    if (document)
      await removeRecord(document, (_, write) => removeServiceAssignmentDocument(guvIdentifier, write));
    else await removeServiceAssignmentDocument(guvIdentifier, undefined, assignmentId);
    if (picture) await discardChange(guvIdentifier);
  },
};
