import { LocalCache } from 'tavrin-common/common/cache/LocalCache';
import { isUnsent } from 'tavrin-common/common/cache/recordLife';
import type { KabroConnectionSettings } from 'tavrin-common/common/records/session';
import { refusalStatus } from 'tavrin-common/services/executor/errorText';
import { KabroService } from 'tavrin-common/services/KabroService';
import type { SigInfo } from './Documents';
import { attributeOf } from './kabroItem';
import { pendingSignatures } from './pendingSignatures';
import {
  getEquipmentImageInKabro,
  getKabroDocs,
  getTechSignatureInKabro,
  NO_ITEM_FOUND,
} from './requests/searches';
import { storeSignature } from './requests/storeSignature';
import { uploadFile, uploadImage } from './requests/uploads';
import { signatureKindOf } from './signatureRecords';

/**
 * Deletes a signature's picture. Without an answer it may be gone, and the assignment would count as signed without it: the
 * deletion is then queued, and that of the signature goes on.
 */
async function deletePicture(settings: KabroConnectionSettings, pid: string): Promise<void> {
  try {
    await KabroService.deleteItem(settings, pid);
  } catch (error) {
    if (refusalStatus(error) !== undefined) throw error;
    await KabroService.deleteItemInKabro(pid);
  }
}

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
  async deleteKABROFile(documentId: string): Promise<{ guvIdentifier?: string }> {
    const settings = await KabroService.getKabroConnectionSettings();
    const item = await KabroService.searchItem(settings, documentId);
    if (!item) throw new Error(NO_ITEM_FOUND);
    const isSignature = signatureKindOf(attributeOf(item, 'VOKL_DocType'));
    await (isSignature ? deletePicture : KabroService.deleteItem)(settings, item.pid);
    return isSignature ? { guvIdentifier: attributeOf(item, 'VOKL_Fieldtxt') } : {};
  },

  /** Queues the removal of a signature that the server has, after that of its picture if `pid` is given. */
  async deleteSignature(guvIdentifier: string, pid?: string): Promise<void> {
    if (pid) await KabroService.deleteItemInKabro(pid);
    await pendingSignatures.remove(guvIdentifier);
  },

  /** Takes back a signature whose document waits on the device. Its picture may have arrived, and is deleted there. */
  async withdrawSignature({ guvIdentifier, docType }: SigInfo): Promise<void> {
    const kind = signatureKindOf(docType);
    if (!guvIdentifier || !kind) throw new Error(NO_ITEM_FOUND);
    const picture = await LocalCache.getEntityUpload(guvIdentifier);
    if (picture && !isUnsent(picture)) {
      const found = await getTechSignatureInKabro(guvIdentifier, kind).catch((error: Error) => {
        if (error.message !== NO_ITEM_FOUND) throw error;
        return undefined; // a deletion that was cut off has come this far
      });
      if (found) await deletePicture(await KabroService.getKabroConnectionSettings(), found.pid);
    }
    await pendingSignatures.remove(guvIdentifier);
  },
};
