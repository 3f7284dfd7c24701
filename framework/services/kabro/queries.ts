import { ServiceAssignmentDocumentTypes } from '../../common/constants';
import { application } from '../../common/facts/application';

type Value = string | number | null | undefined;

/** The records whose documents are wanted. A part that is left out has none. */
export interface DocumentRequest {
  readonly workOrder?: {
    readonly workOrderNumber: Value;
    readonly operationNumber: Value;
    readonly status: Value;
  };
  readonly equipment?: { readonly itemNumber: Value; readonly serialNumber: Value; readonly status: Value };
  readonly item?: { readonly itemNumber: Value; readonly status: Value };
  readonly service?: { readonly service: Value; readonly status: Value };
}
export interface SignatureRequest {
  /** The name under which the signature was uploaded. */
  readonly guvIdentifierKey: Value;
  readonly status: Value;
  readonly isCustomer?: boolean;
}

/** The value by which `search` asks for documents that lack an attribute. */
const MISSING = Symbol('missing');
type Conditions = Readonly<Record<string, Value | typeof MISSING>>;

/** Puts a value in quotes. A quote inside it is written twice, so that the value ends where it should. */
const quoted = (value: Value): string => `"${String(value).replaceAll('"', '""')}"`;

function condition([name, value]: [string, Conditions[string]]): string {
  if (value === MISSING) return `(@${name} IS NULL OR @${name} = "")`;
  return `@${name} = ${quoted(value)}`;
}

/**
 * Builds a query in the document server's own language: `/VOKL_DOC[@WO_Number = "4711" AND @VOKL_Status = "20"]`.
 * Gives '' unless all values are there: without one of them other documents would be found.
 */
function search(conditions: Conditions): string {
  const all = Object.entries(conditions);
  const isEmpty = all.some(([, value]) => value === '' || value === null || value === undefined);
  return isEmpty ? '' : `/VOKL_DOC[${all.map(condition).join(' AND ')}]`;
}

const workOrderQuery = (
  VOKL_DocType: string,
  workOrder: DocumentRequest['workOrder'],
  isForOperation = true,
) =>
  search({
    VOKL_DocType,
    WO_Number: workOrder?.workOrderNumber,
    WO_OpNum: isForOperation ? workOrder?.operationNumber : MISSING,
    VOKL_Status: workOrder?.status,
  });
/** `isForAnySerial`: the documents of the item are wanted, which name no single machine. */
const equipmentQuery =
  (VOKL_DocType: string) =>
  (equipment: DocumentRequest['equipment'], isForAnySerial = false): string =>
    search({
      VOKL_DocType,
      Item_Number: equipment?.itemNumber,
      Serial_Num: isForAnySerial ? MISSING : equipment?.serialNumber,
      VOKL_Status: equipment?.status,
    });
const signatureType = (isCustomer = false): string =>
  isCustomer ? 'Customer Signature' : 'Technician Signature';

const { CUSTOMER_SIGNATURE, TECHNICIAN_SIGNATURE } = ServiceAssignmentDocumentTypes;

export const buildEquipmentDrawingsQuery = equipmentQuery('Equipment Drawings');
export const buildEquipmentDocumentsQuery = equipmentQuery('Equipment related documents');
export const buildItemImageQuery = ({ item }: Pick<DocumentRequest, 'item'>): string =>
  search({ VOKL_DocType: 'Item Image', Item_Number: item?.itemNumber, VOKL_Status: item?.status });
export const buildSignatureByWorkOrderQuery = (
  workOrder: DocumentRequest['workOrder'],
  kind: ServiceAssignmentDocumentTypes,
): string => workOrderQuery(signatureType(kind === CUSTOMER_SIGNATURE), workOrder);
export const buildSignatureByGuvIdQuery = ({
  guvIdentifierKey,
  status,
  isCustomer,
}: SignatureRequest): string =>
  search({ VOKL_DocType: signatureType(isCustomer), VOKL_Fieldtxt: guvIdentifierKey, VOKL_Status: status });

/**
 * The search for what an upload with these attributes has filed: a signature by the name that it alone has, anything else by
 * the moment at which it was made.
 */
export const uploadQuery = (attributes: Readonly<Record<string, Value>>): string => {
  const { VOKL_DocType, VOKL_Fieldtxt, VOKL_Label } = attributes;
  return search({ VOKL_DocType, ...(VOKL_Fieldtxt ? { VOKL_Fieldtxt } : { VOKL_Label }) });
};
export const itemQuery = (itemId: string): string => search({ ITEMID: itemId });
/** The search for a single item wants its query without a blank after the equals sign. */
export const singleItemQuery = (itemId: string): string =>
  `/${application.id}_DOC[@ITEMID =${quoted(itemId)}]`;

/** The groups in which documents are listed, each with its query. */
export const DOCUMENT_GROUPS = {
  workOrder: ({ workOrder }) => workOrderQuery('Work Order Document', workOrder, false),
  workOrderOp: ({ workOrder }) => workOrderQuery('Work Order Document', workOrder),
  captureImage: ({ workOrder }) => workOrderQuery('Captured Images', workOrder),
  customerSignature: ({ workOrder }) => buildSignatureByWorkOrderQuery(workOrder, CUSTOMER_SIGNATURE),
  technicianSignature: ({ workOrder }) => buildSignatureByWorkOrderQuery(workOrder, TECHNICIAN_SIGNATURE),
  equipmentDocument: ({ equipment }) => buildEquipmentDocumentsQuery(equipment),
  equipmentDocumentItem: ({ equipment }) => buildEquipmentDocumentsQuery(equipment, true),
  equipmentDrawing: ({ equipment }) => buildEquipmentDrawingsQuery(equipment),
  equipmentDrawingItemImage: ({ equipment }) => buildEquipmentDrawingsQuery(equipment, true),
  service: ({ service }) => search({ Service_Num: service?.service, VOKL_Status: service?.status }),
  item: buildItemImageQuery,
} satisfies Record<string, (request: DocumentRequest) => string>;
export type DocumentGroup = keyof typeof DOCUMENT_GROUPS;
