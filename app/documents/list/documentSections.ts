import { DateUtils } from 'tavrin-common/common/dates/DateUtils';
import type { CrmUser } from 'tavrin-common/common/records/session';
import type { DocumentGroup } from 'tavrin-common/services/kabro/queries';
import type { KabroItem as FoundItem } from 'tavrin-common/stores/KabroDocumentStore';
import type { CopyStatus, DocumentType, FoundDocuments, SigInfo } from '../Documents';
import type { JobSignature } from '../jobSignatures';
import { attributeOf } from '../kabroItem';
import type { RefusedUpload } from '../refusedUploads';
import { itemsOf } from '../requests/searches';
import { type SignatureKind, signatureKindOf } from '../signatureRecords';

/** A document's content on the server. */
export interface DocumentFile {
  id: string;
  pid: string;
  filename: string;
  mimetype: string;
  url: string;
}

export interface DocumentRow {
  key: string;
  title: string;
  note: string;
  isPicture: boolean;
  canDelete: boolean;
  /** A signature that still waits on the device has no file. */
  file?: DocumentFile;
  copyStatus?: CopyStatus;
  /** A row with a signature opens the viewer, and is never downloaded. */
  signature?: { kind: SignatureKind; sigInfo: SigInfo };
  /** Why the server did not take the document, which is still on this device under the row's key. */
  refusal?: string;
}

/** What the user calls a document: mostly its title is only the time of the upload. */
export const nameOf = ({ note, title }: DocumentRow): string => note || title;

export interface DocumentSection {
  /** The key of its text. */
  heading: string;
  /** The section's documents; undefined when the server has not said what there is. */
  rows: readonly DocumentRow[] | undefined;
}

export interface ListFacts extends FoundDocuments {
  /** The signatures that were given on this device. */
  signatures: readonly JobSignature[];
  refused: readonly RefusedUpload[];
  isOnline: boolean;
  /** Whether an assignment may have several signatures at all, and of which kinds. */
  handlesSignatures: boolean;
  maySignAgain: (kind: SignatureKind) => boolean;
  user: Pick<CrmUser, 'EMail' | 'KVTUserID'> | undefined;
}

interface SectionRule {
  heading: string;
  groups: readonly DocumentGroup[];
  /** When its creator may delete a document. */
  deletion?: 'online' | 'always';
  kind?: SignatureKind;
  /** What this device may upload to the section. */
  docType?: DocumentType;
}

const SECTIONS: readonly SectionRule[] = [
  {
    heading: 'Label_WorkOrderDocuments',
    groups: ['workOrder', 'workOrderOp'],
    deletion: 'online',
    docType: 'Work Order Document',
  },
  {
    heading: 'Label_CapturedImagesVideos',
    groups: ['captureImage'],
    deletion: 'online',
    docType: 'Captured Images',
  },
  { heading: 'Label_EquipmentRelatedDocuments', groups: ['equipmentDocument', 'equipmentDocumentItem'] },
  { heading: 'Label_EquipmentDrawings', groups: ['equipmentDrawing', 'equipmentDrawingItemImage'] },
  { heading: 'Label_ServiceRelatedDocuments', groups: ['service'] },
  {
    heading: 'Label_CustomerSignatures',
    groups: ['customerSignature'],
    kind: 'customer',
    docType: 'Customer Signature',
  },
  {
    heading: 'Label_TechnicianSignatures',
    groups: ['technicianSignature'],
    kind: 'technician',
    deletion: 'always',
    docType: 'Technician Signature',
  },
];

const PICTURES = ['image/bmp', 'image/jpeg', 'image/png'];
const EPOCH_MS = /^\d{13}$/;
const LOCAL_TIME = /^(\d\d)-(\d\d)-(\d{4}) (\d\d:\d\d:\d\d)$/;

const dateText = (time: number | null): string =>
  String(DateUtils.utcDateTimeToLocalDateTime(time || null, 6) ?? '');

const isCreatedBy = (user: ListFacts['user'], { createdBy }: FoundItem): boolean =>
  [user?.EMail, user?.KVTUserID].some((name) => name && name.toUpperCase() === createdBy?.toUpperCase());

/** A picked file is labelled with the time of its upload; a photo or video with the local time where it was taken. */
function titleOf(label: string, filename: string): string {
  if (EPOCH_MS.test(label)) return dateText(Number(label));
  const [, day, month, year, time] = LOCAL_TIME.exec(label) ?? [];
  if (!time) return label || filename;
  return DateUtils.utcDateTimeToLocalDateTime(`${year}-${month}-${day}T${time}`, 6, '', true);
}

function rowOfItem(item: FoundItem, facts: ListFacts, allowsDeletion: boolean): DocumentRow[] {
  const [resource] = item.resrs?.res ?? [];
  if (!resource) return [];
  const { url } = resource;
  const [filename, mimetype] = [resource.filename || 'document', resource.mimetype ?? ''];
  const label = attributeOf(item, 'VOKL_Label');
  const note = attributeOf(item, 'VOKL_Text');
  const row: DocumentRow = {
    key: item.pid,
    title: titleOf(label, filename),
    note,
    isPicture: PICTURES.includes(mimetype),
    canDelete: allowsDeletion && isCreatedBy(facts.user, item),
    file: { id: item.id, pid: item.pid, filename: filename.replaceAll(' ', '_'), mimetype, url },
    copyStatus: facts.idStatusMap[item.id],
  };
  const kind = facts.handlesSignatures && signatureKindOf(attributeOf(item, 'VOKL_DocType'));
  if (!kind) return [row];
  const date = DateUtils.utcDateTimeToEpochTime(item.lastChangedTS) || null;
  const sigInfo = { guvIdentifier: attributeOf(item, 'VOKL_Fieldtxt'), signee: label, date, comment: note };
  return [{ ...row, title: dateText(date), signature: { kind, sigInfo } }];
}

const rowOfGiven = (sigInfo: JobSignature, canDelete: boolean): DocumentRow => ({
  key: sigInfo.guvIdentifier,
  title: dateText(sigInfo.date),
  note: sigInfo.comment ?? '',
  isPicture: true,
  canDelete,
  signature: { kind: sigInfo.kind, sigInfo },
});
const rowOfRefusedSignature = (sigInfo: JobSignature): DocumentRow => ({
  ...rowOfGiven(sigInfo, true),
  title: sigInfo.signee ?? '',
  refusal: sigInfo.reason,
});

const rowOfRefused = ({ id, label, filename, note, reason }: RefusedUpload): DocumentRow => ({
  key: id,
  title: titleOf(label, filename),
  note,
  isPicture: false,
  canDelete: true,
  refusal: reason,
});

function sentRows({ groups, deletion, kind }: SectionRule, facts: ListFacts): DocumentSection['rows'] {
  const { documentList, signatures, isOnline } = facts;
  const allowsDeletion = deletion === 'always' || (deletion === 'online' && isOnline);
  if (!kind && !groups.some((group) => group in documentList)) return undefined;
  const rows = groups
    .flatMap((group) => itemsOf(documentList[group]))
    .flatMap((item) => rowOfItem(item, facts, allowsDeletion));
  const listed = new Set(rows.map(({ signature }) => signature?.sigInfo.guvIdentifier));
  const others = signatures.filter(
    (one) => one.kind === kind && one.standing !== 'refused' && !listed.has(one.guvIdentifier),
  );
  return [...rows, ...others.map((signature) => rowOfGiven(signature, allowsDeletion))];
}

/**
 * What was refused stands first. It is shown also where the server has not said what there is, and where signatures have
 * no section: nobody would learn of it otherwise.
 */
function sectionOf(rule: SectionRule, facts: ListFacts): DocumentSection[] {
  const { heading, kind, docType } = rule;
  const refused = [
    ...facts.refused.filter((one) => one.docType === docType).map(rowOfRefused),
    ...facts.signatures
      .filter((one) => one.kind === kind && one.standing === 'refused')
      .map(rowOfRefusedSignature),
  ];
  const listsAll = !kind || (facts.handlesSignatures && facts.maySignAgain(kind));
  if (!listsAll && !refused.length) return [];
  const sent = listsAll ? sentRows(rule, facts) : [];
  return [{ heading, rows: refused.length ? [...refused, ...(sent ?? [])] : sent }];
}

/**
 * The sections of the document list. Those of the signatures also have what was given on this device and isn't listed by the
 * server, or by its last answer.
 */
export const documentSections = (facts: ListFacts): readonly DocumentSection[] =>
  SECTIONS.flatMap((rule) => sectionOf(rule, facts));
