import { LocalCache } from 'tavrin-common/common/cache/LocalCache';
import { isUnsent } from 'tavrin-common/common/cache/recordLife';
import { discardChange } from 'tavrin-common/common/cache/removeRecord';
import type { KabroConnectionSettings } from 'tavrin-common/common/records/session';
import { refusalStatus } from 'tavrin-common/services/executor/errorText';
import { keepRequests, queueRequest } from 'tavrin-common/services/executor/queueRequest';
import { KabroService } from 'tavrin-common/services/KabroService';
import type { SigInfo } from '../Documents';
import { removalsOf, removeSignature } from '../jobSignatures';
import { signatureKindOf } from '../signatureRecords';
import { getTechSignatureInKabro, NO_ITEM_FOUND } from './searches';

/**
 * Deletes a signature's picture at once, so that a refusal is heard. The assignment would count as signed without it. So the
 * removals of picture and document are kept first: an app that is ended in between sends them after its next start. Without
 * an answer the picture may be gone: its removal is then queued, and that of the signature goes on.
 */
export async function deletePicture(
  settings: KabroConnectionSettings,
  pid: string,
  assignmentId: string,
  guvIdentifier: string,
): Promise<void> {
  const removal = await KabroService.removalOf(pid);
  await keepRequests([removal, ...(await removalsOf(assignmentId, guvIdentifier))], async (ids) => {
    try {
      await KabroService.deleteItem(settings, pid);
      await discardChange(String(ids[0]));
    } catch (error) {
      if (refusalStatus(error) === undefined) return void (await queueRequest(...removal));
      for (const id of ids) await discardChange(id);
      throw error;
    }
  });
}

/** Takes back a signature that was given here, with both its records. Its picture may have arrived, and is deleted there. */
export async function withdrawSignature(
  assignmentId: string,
  { guvIdentifier, docType }: SigInfo,
): Promise<void> {
  const kind = signatureKindOf(docType);
  if (!guvIdentifier || !kind) throw new Error(NO_ITEM_FOUND);
  const picture = await LocalCache.getEntityUpload(guvIdentifier);
  if (picture && !isUnsent(picture)) {
    const found = await getTechSignatureInKabro(guvIdentifier, kind).catch((error: Error) => {
      if (error.message !== NO_ITEM_FOUND) throw error;
      return undefined; // a deletion that was cut off has come this far
    });
    if (found)
      await deletePicture(
        await KabroService.getKabroConnectionSettings(),
        found.pid,
        assignmentId,
        guvIdentifier,
      );
  }
  await removeSignature(assignmentId, guvIdentifier);
}
