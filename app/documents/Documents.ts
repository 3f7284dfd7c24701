import type { DocumentGroup } from 'tavrin-common/services/kabro/queries';
import type { KabroSearchAnswer } from 'tavrin-common/stores/KabroDocumentStore';

/** A value of a list row or of an assignment's summary, as it came from the server. */
type Cell = string | number | null;

export type DocumentType =
  'Customer Signature' | 'Technician Signature' | 'Captured Images' | 'Work Order Document';

/** The item as the document server takes it: thirteen attributes, perhaps an extra one, and one resource. */
export interface KabroItem {
  item: {
    attrs: { attr: readonly { name: string; qual: string; type: '1'; value: unknown }[] };
    entityName: 'VOKL_DOC';
    resrs: { res: readonly [{ base64: string | null; mimetype: string | null; filename: string | null }] };
  };
}

/** One signature of an assignment. */
export interface SigInfo {
  guvIdentifier: string | null;
  signee: string | null;
  /** The document's date, in epoch ms. */
  date: number | null;
  comment: string | null;
  docType?: DocumentType | null;
  serviceAssignmentID?: string;
  /** The key of the signature's service-assignment document. */
  entityId?: string;
  hasError?: boolean;
}

/** What the documents of an assignment are searched by. A part that lacks a value finds none. */
export interface DocParams {
  workOrder?: { workOrderNumber: Cell; operationNumber: Cell; status: '20' };
  service?: { service: Cell; status: '20' };
  equipment?: { itemNumber: Cell; serialNumber: Cell; status: '20' };
  serviceAssignment?: { serviceAssignmentID: Cell };
  invoice?: { referenceOrderNumber: Cell; referenceOrderLineNumber: Cell; status: '20' };
}

/** The operation of a work order under which a document is filed. */
export interface WorkOrder {
  workOrderNo: Cell;
  workOrderOperationNo: Cell;
  /** The operation's key. */
  serviceAssignmentID?: string;
}

type DocumentList = Partial<Record<DocumentGroup, KabroSearchAnswer>>;
/** Whether this device has a copy of a document: none, one of the current version, or one of another. */
export type CopyStatus = 'NOT_EXIST' | 'EXIST' | 'NEED_UPDATE';
export interface FoundDocuments {
  documentList: DocumentList;
  /** The status of each document's copy, by document id. */
  idStatusMap: Readonly<Record<string, CopyStatus>>;
}

/** A picture on the document server. */
export interface Picture {
  url: string;
  pid: string;
  signedDate: string;
}
export interface SignatureImage extends Picture {
  signedByName: string;
  comments: string;
}
