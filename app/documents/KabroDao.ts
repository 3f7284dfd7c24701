import { KabroService } from 'tavrin-common/services/KabroService';
import { removeSignature } from './jobSignatures';
import { attributeOf } from './kabroItem';
import {
  getEquipmentImageInKabro,
  getKabroDocs,
  getTechSignatureInKabro,
  NO_ITEM_FOUND,
} from './requests/searches';
import { storeSignature } from './requests/storeSignature';
import { uploadFile, uploadImage } from './requests/uploads';
import { deletePicture, withdrawSignature } from './requests/withdrawSignature';
import { signatureKindOf } from './signatureRecords';

/** The work behind `KabroActionCreators`: what is read from the document server, queued for it and deleted on it. */
export const KabroDao = {
  getTechSignatureInKabro,
  getEquipmentImageInKabro,
  getKabroDocs,
  uploadSignatureToKabro: storeSignature,
  uploadImage,
  uploadFile,

  /**
   * Deletes a document at once, in the version that the server has now. For a signature it gives the identifier: the
   * assignment's document, which names it, has to go too.
   */
  async deleteKABROFile(assignmentId: string, documentId: string): Promise<{ guvIdentifier?: string }> {
    const settings = await KabroService.getKabroConnectionSettings();
    const item = await KabroService.searchItem(settings, documentId);
    if (!item) throw new Error(NO_ITEM_FOUND);
    if (!signatureKindOf(attributeOf(item, 'VOKL_DocType'))) {
      await KabroService.deleteItem(settings, item.pid);
      return {};
    }
    const guvIdentifier = attributeOf(item, 'VOKL_Fieldtxt');
    await deletePicture(settings, item.pid, assignmentId, guvIdentifier);
    return { guvIdentifier };
  },

  /** Queues the removal of a signature that the server has, after that of its picture if `pid` is given. */
  async deleteSignature(assignmentId: string, guvIdentifier: string, pid?: string): Promise<void> {
    if (pid) await KabroService.deleteItemInKabro(pid);
    await removeSignature(assignmentId, guvIdentifier);
  },

  withdrawSignature,
};
