// Photos, videos and files. Each gets a queue of its own and needs no connection: its credentials come when it is sent.
import { DeviceUtils } from 'tavrin-common/common/device/DeviceUtils';
import { deleteUploadFile } from 'tavrin-common/common/device/uploadContent';
import { StringUtils } from 'tavrin-common/common/utils/StringUtils';
import type { FileInformation } from 'tavrin-common/core/types';
import { KabroService } from 'tavrin-common/services/KabroService';
import type { DocumentType, WorkOrder } from '../Documents';
import { kabroItem } from '../kabroItem';

export interface Photo extends WorkOrder {
  timestamp: string | null;
  description: string | null;
  base64Image: string;
  /** The name without its ending, which the media type gives. */
  filename: string;
  mimetype: string;
}

/** A video or a picked file. */
export interface KabroFile {
  name: string;
  mimeType: string;
  type: DocumentType;
  label: string | number;
  /** Where the content lies on this device until it is sent. */
  content: FileInformation;
}

const filedUnder = ({ workOrderNo, workOrderOperationNo }: WorkOrder) => ({
  VOKL_Fieldtxt: '',
  WO_Number: workOrderNo,
  WO_OpNum: workOrderOperationNo,
});

/** The photo waits as a file: within its request, every start and every list would read it. */
export async function uploadImage(photo: Photo): Promise<void> {
  const { timestamp, description, base64Image, filename, mimetype } = photo;
  const item = kabroItem(
    { VOKL_DocType: 'Captured Images', VOKL_Label: timestamp, VOKL_Text: description, ...filedUnder(photo) },
    { mimetype, filename: `${filename}.${mimetype.split('/')[1]}` },
    'single',
  );
  const copy = await DeviceUtils.writeDataURLAsTextFile(`data:${mimetype};base64,${base64Image}`);
  const file = { type: 'KABRO_FILE_TO_ATTACHED', info: copy } as const;
  try {
    await KabroService.uploadToKabroUsingQM(StringUtils.generateGUID(), item, {
      file,
      assignmentId: photo.serviceAssignmentID,
    });
  } catch (error) {
    await deleteUploadFile(file);
    throw error;
  }
}

/** Gives the id of the queued event. */
export async function uploadFile(
  file: KabroFile | undefined,
  order: WorkOrder | undefined,
  comment: string,
): Promise<string> {
  if (!file || !order) throw new Error('Invalid arguments for uploadFile()');
  const item = kabroItem(
    { VOKL_DocType: file.type, VOKL_Label: file.label, VOKL_Text: comment, ...filedUnder(order) },
    { mimetype: file.mimeType, filename: file.name },
    'batch',
  );
  return KabroService.uploadToKabroUsingQM(StringUtils.generateGUID(), item, {
    file: file.content,
    assignmentId: order.serviceAssignmentID,
  });
}
