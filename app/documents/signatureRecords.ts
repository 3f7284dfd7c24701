import type { EntityRecord, EntityUpload } from 'tavrin-common/common/records/uploads';
import { StringUtils } from 'tavrin-common/common/utils/StringUtils';
import type { WorkOrder } from './Documents';
import { type AttributeOrder, kabroItem } from './kabroItem';

/** All that differs between the records of the two kinds of signature. */
export const SIGNATURE_KINDS = {
  customer: {
    docType: 'Customer Signature',
    category: '1',
    signature: 'CustomerSignature',
    document: 'CustomerServiceAssignmentDocument',
  },
  technician: {
    docType: 'Technician Signature',
    category: '2',
    signature: 'TechnicianSignature',
    document: 'TechnicianServiceAssignmentDocument',
  },
} as const;
export type SignatureKind = keyof typeof SIGNATURE_KINDS;

/** Gives undefined for a document that is no signature. */
export const signatureKindOf = (docType: unknown): SignatureKind | undefined =>
  (['customer', 'technician'] as const).find((kind) => SIGNATURE_KINDS[kind].docType === docType);

export interface GivenSignature {
  kind: SignatureKind;
  signer: string;
  comment: string;
  /** A PNG picture in base64. */
  image: string;
}
export type SignedAssignment = WorkOrder & Required<Pick<WorkOrder, 'serviceAssignmentID'>>;

/** One signature for one assignment, on its way into the queues. */
export interface Signing {
  given: GivenSignature;
  assignment: SignedAssignment;
  /** Names the picture, and is what the assignment's document knows it by. */
  guvIdentifier: string;
  road: AttributeOrder;
}

export const newGuvIdentifier = (): string => StringUtils.generateGUID().toUpperCase();

/** Whoever signs with this name gets an upload that the server refuses: it is how a refusal is tried out. */
const REFUSED_SIGNER = 'fault517';

function signatureItem({ given, assignment, guvIdentifier, road }: Signing) {
  const { kind, signer, comment, image } = given;
  return kabroItem(
    {
      VOKL_DocType: SIGNATURE_KINDS[kind].docType,
      [signer === REFUSED_SIGNER ? 'WRONG_ATTRIBUTE' : 'VOKL_Label']: signer,
      VOKL_Text: comment,
      VOKL_Fieldtxt: guvIdentifier,
      WO_Number: assignment.workOrderNo,
      WO_OpNum: assignment.workOrderOperationNo,
    },
    { base64: image, mimetype: 'image/png', filename: `${guvIdentifier}_SIGNOFF.png` },
    road,
  );
}

/**
 * Makes the two pending records of a signature: its picture for the document server, and the document that ties the
 * picture to the assignment. Each has a queue of its own, and the second waits for the first: the document never overtakes
 * the picture, and a signature that is refused holds back nothing else.
 *
 * Both name the assignment in P0, by which a start or a sync point finds what a killed app has stored and not yet queued.
 */
export function signatureRecords(
  signing: Signing,
  template: EntityRecord,
  namesSigner: boolean,
): readonly [picture: EntityUpload, document: EntityUpload] {
  const { given, assignment, guvIdentifier } = signing;
  const { serviceAssignmentID } = assignment;
  const { docType, category, signature, document } = SIGNATURE_KINDS[given.kind];
  const documentId = String(template.PrimaryKey);
  const shared = {
    status: 'CACHED_NEW',
    isBeingQueued: true,
    childFilterParams: { P0: serviceAssignmentID },
  } as const;
  return [
    {
      ...shared,
      entityId: guvIdentifier,
      queueId: guvIdentifier,
      entityName: signature,
      entityMap: { Signature: { ...signatureItem(signing) } },
      linkEntityName: 'ServiceAssignment',
      linkEntityId: serviceAssignmentID,
    },
    {
      ...shared,
      entityId: documentId,
      queueId: documentId,
      parentQueueId: guvIdentifier,
      entityName: document,
      entityMap: {
        ServiceAssignmentDocument: {
          ...template,
          GUVIdentifier: guvIdentifier,
          Description: docType,
          Category: category,
          Extension: '.png',
          ServiceAssignmentID: serviceAssignmentID,
          ...(namesSigner && { SignedBy: given.signer, Comment: given.comment }),
        },
      },
    },
  ];
}
