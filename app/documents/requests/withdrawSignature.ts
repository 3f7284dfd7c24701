import { LocalCache } from 'tavrin-common/common/cache/LocalCache';
import { isUnsent } from 'tavrin-common/common/cache/recordLife';
import type { KabroConnectionSettings } from 'tavrin-common/common/records/session';
import { refusalStatus } from 'tavrin-common/services/executor/errorText';
import { KabroService } from 'tavrin-common/services/KabroService';
import type { SigInfo } from '../Documents';
import { removeSignature } from '../jobSignatures';
import { signatureKindOf } from '../signatureRecords';
import { getTechSignatureInKabro, NO_ITEM_FOUND } from './searches';

/**
 * Deletes a signature's picture. Without an answer it may be gone, and the assignment would count as signed without it: the
 * deletion is then queued, and that of the signature goes on.
 */
export async function deletePicture(settings: KabroConnectionSettings, pid: string): Promise<void> {
  try {
    await KabroService.deleteItem(settings, pid);
  } catch (error) {
    if (refusalStatus(error) !== undefined) throw error;
    await KabroService.deleteItemInKabro(pid);
  }
}

/** Takes back a signature that was given here, with both its records. Its picture may have arrived, and is deleted there. */
export async function withdrawSignature({ guvIdentifier, docType }: SigInfo): Promise<void> {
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
  await removeSignature(guvIdentifier);
}
