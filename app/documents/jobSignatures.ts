import { unsentChangesOf } from 'tavrin-common/api/cancel/discardChanges';
import { assignmentOf } from 'tavrin-common/common/cache/jobOf';
import { LocalCache } from 'tavrin-common/common/cache/LocalCache';
import { discardChange, removeRecord } from 'tavrin-common/common/cache/removeRecord';
import { isFailedStatus, isUnsentStatus } from 'tavrin-common/common/constants/syncStatuses';
import type { EntityUploadRecord } from 'tavrin-common/common/records/uploads';
import { StringUtils } from 'tavrin-common/common/utils/StringUtils';
import type { QueuedRequest } from 'tavrin-common/services/executor/queueRequest';
import { DELETED_SIGNATURE, ServiceAssignmentService } from 'tavrin-common/services/ServiceAssignmentService';
import type { SigInfo } from './Documents';
import { attributeOf, type WithAttributes } from './kabroItem';
import { SIGNATURE_KINDS, type SignatureKind, signatureKindOf } from './signatureRecords';

/** A signature of a job. It is one person's act, and two records: a picture, and the document that ties it to the job. */
export interface JobSignature extends SigInfo {
  readonly kind: SignatureKind;
  readonly guvIdentifier: string;
  /** The worse of what its two records say. A refused one does not count. */
  readonly standing: 'arrived' | 'waiting' | 'refused';
  /** Why it was refused. */
  readonly reason: string;
  /** True until the device has it. */
  readonly isBeingGiven?: boolean;
}
/** The signature of each kind that a job's row in a list of the office names. */
export type ListedSignatures = Readonly<Partial<Record<SignatureKind, string | null>>>;

const isSame = StringUtils.equalsIgnoreCase;
const signedBy = ({ entityMap }: EntityUploadRecord): string =>
  String(entityMap.ServiceAssignmentDocument?.GUVIdentifier ?? '');

function standingOf(records: readonly EntityUploadRecord[]): Pick<JobSignature, 'standing' | 'reason'> {
  const refused = records.find(({ status }) => isFailedStatus(status));
  if (refused) return { standing: 'refused', reason: refused.errorMsg };
  const isWaiting = records.some(({ status }) => isUnsentStatus(status));
  return { standing: isWaiting ? 'waiting' : 'arrived', reason: '' };
}

function givenBy(picture: EntityUploadRecord, unsent: readonly EntityUploadRecord[]): JobSignature[] {
  const item = picture.entityMap.Signature?.item as WithAttributes | undefined;
  const kind = signatureKindOf(attributeOf(item, 'VOKL_DocType'));
  if (!kind) return [];
  const document = unsent.find((record) => isSame(signedBy(record), picture.entityId));
  return [
    {
      kind,
      guvIdentifier: attributeOf(item, 'VOKL_Fieldtxt'),
      signee: attributeOf(item, 'VOKL_Label'),
      date: picture.revision, // the time at which it was given; the date changes as it is sent
      comment: attributeOf(item, 'VOKL_Text'),
      docType: SIGNATURE_KINDS[kind].docType,
      serviceAssignmentID: assignmentOf(picture),
      entityId: document?.entityId,
      ...standingOf(document ? [picture, document] : [picture]),
    },
  ];
}

const listedAs = (kind: SignatureKind, guvIdentifier: string): JobSignature => ({
  kind,
  guvIdentifier,
  signee: null,
  date: null,
  comment: null,
  docType: SIGNATURE_KINDS[kind].docType,
  standing: 'arrived',
  reason: '',
});

/**
 * Everyone who asks whether a job is signed asks here. Gives those that the office lists, then those that were given on this
 * device, the oldest first; none that was deleted here, whatever an older list says.
 */
export async function signaturesOf(
  assignmentId: string,
  listed: ListedSignatures = {},
): Promise<readonly JobSignature[]> {
  const [linked, unsent] = await Promise.all([
    LocalCache.getLinkedEntities('ServiceAssignment', assignmentId),
    unsentChangesOf(assignmentId),
  ]);
  const given = linked
    .toSorted((one, other) => one.revision - other.revision)
    .flatMap((record) => givenBy(record, unsent));
  const isDeleted = (guvIdentifier: string): boolean =>
    linked.some(
      ({ entityName, entityId }) => entityName === DELETED_SIGNATURE && isSame(entityId, guvIdentifier),
    );
  const isGiven = (guvIdentifier: string): boolean =>
    given.some((one) => isSame(one.guvIdentifier, guvIdentifier));
  const ofOffice = (['customer', 'technician'] as const).flatMap((kind) => {
    const id = listed[kind];
    const counts = StringUtils.isGUID(id) && !isDeleted(id) && !isGiven(id);
    return counts ? listedAs(kind, id) : [];
  });
  return [...ofOffice, ...given];
}

/** The signature of that kind which counts: the last one that was not refused. */
export const lastSignature = (
  signatures: readonly JobSignature[],
  kind: SignatureKind,
): JobSignature | undefined =>
  signatures.findLast((signature) => signature.kind === kind && signature.standing !== 'refused');

/** Finds the document of a job's signature while that is not sent yet. */
const unsentDocumentOf = async (assignmentId: string, guvIdentifier: string) =>
  (await unsentChangesOf(assignmentId)).find((record) => isSame(signedBy(record), guvIdentifier));

/** The request that takes a signature's document off the server; none while that waits here. */
export async function removalsOf(
  assignmentId: string,
  guvIdentifier: string,
): Promise<readonly QueuedRequest[]> {
  return (await unsentDocumentOf(assignmentId, guvIdentifier))
    ? []
    : [ServiceAssignmentService.removalOfDocument(guvIdentifier, assignmentId)];
}

/**
 * Takes a signature off its job and off the device, but not its picture off the document server. Its document goes by its
 * own state: out of its queue, or off the server. It goes first, or it would leave alone.
 */
export async function removeSignature(assignmentId: string, guvIdentifier: string): Promise<void> {
  const document = await unsentDocumentOf(assignmentId, guvIdentifier);
  const { removeServiceAssignmentDocument } = ServiceAssignmentService;
  if (document)
    await removeRecord(document, (_, write) => removeServiceAssignmentDocument(guvIdentifier, write));
  else await removeServiceAssignmentDocument(guvIdentifier, undefined, assignmentId);
  if (await LocalCache.getEntityUpload(guvIdentifier)) await discardChange(guvIdentifier);
  // The office's list goes on naming it until that is read again.
  await LocalCache.upsertEntityAndMergeEntityMap({
    entityId: guvIdentifier,
    entityName: DELETED_SIGNATURE,
    entityMap: {},
    status: 'NO_ENTITY_STATUS',
    linkEntityName: 'ServiceAssignment',
    linkEntityId: assignmentId,
  });
}
