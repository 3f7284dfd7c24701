type Value = string | number | null | undefined;

/** Whose documents are wanted. A part left out has none. */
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

/** In `search`: of documents that say nothing about it. */
const NONE = Symbol('none');
type Conditions = Readonly<Record<string, Value | typeof NONE>>;

/** A quote inside a value is written twice, so that the value ends where it should. */
function condition([name, value]: [string, Conditions[string]]): string {
  if (value === NONE) return `(@${name} IS NULL OR @${name} = "")`;
  return `@${name} = "${String(value).replaceAll('"', '""')}"`;
}

/**
 * A query in the document server's own language: `/VOKL_DOC[@WO_Number = "4711" AND @VOKL_Status = "20"]`.
 * '' unless all values are there: without one of them other documents would be found.
 */
function search(conditions: Conditions): string {
  const all = Object.entries(conditions);
  const isEmpty = all.some(([, value]) => value === '' || value === null || value === undefined);
  return isEmpty ? '' : `/VOKL_DOC[${all.map(condition).join(' AND ')}]`;
}

const ofWorkOrder =
  (VOKL_DocType: string, isForOperation = true) =>
  ({ workOrder }: DocumentRequest): string =>
    search({
      VOKL_DocType,
      WO_Number: workOrder?.workOrderNumber,
      WO_OpNum: isForOperation ? workOrder?.operationNumber : NONE,
      VOKL_Status: workOrder?.status,
    });
const ofEquipment =
  (VOKL_DocType: string, isForOneMachine = true) =>
  ({ equipment }: DocumentRequest): string =>
    search({
      VOKL_DocType,
      Item_Number: equipment?.itemNumber,
      Serial_Num: isForOneMachine ? equipment?.serialNumber : NONE,
      VOKL_Status: equipment?.status,
    });

/** The groups in which documents are listed. */
export const DOCUMENT_GROUPS = {
  workOrder: ofWorkOrder('Work Order Document', false),
  workOrderOp: ofWorkOrder('Work Order Document'),
  captureImage: ofWorkOrder('Captured Images'),
  customerSignature: ofWorkOrder('Customer Signature'),
  technicianSignature: ofWorkOrder('Technician Signature'),
  equipmentDocument: ofEquipment('Equipment related documents'),
  equipmentDocumentItem: ofEquipment('Equipment related documents', false),
  equipmentDrawing: ofEquipment('Equipment Drawings'),
  equipmentDrawingItemImage: ofEquipment('Equipment Drawings', false),
  service: ({ service }: DocumentRequest) =>
    search({ Service_Num: service?.service, VOKL_Status: service?.status }),
  item: ({ item }: DocumentRequest) =>
    search({ VOKL_DocType: 'Item Image', Item_Number: item?.itemNumber, VOKL_Status: item?.status }),
} as const;
export type DocumentGroup = keyof typeof DOCUMENT_GROUPS;

export const itemQuery = (itemId: string): string => search({ ITEMID: itemId });

export const signatureQuery = ({ guvIdentifierKey, status, isCustomer }: SignatureRequest): string =>
  search({
    VOKL_DocType: isCustomer ? 'Customer Signature' : 'Technician Signature',
    VOKL_Fieldtxt: guvIdentifierKey,
    VOKL_Status: status,
  });
