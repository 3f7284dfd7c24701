import { KabroService } from 'tavrin-common/services/KabroService';
import { attributeOf } from '../kabroItem';
import { signatureKindOf } from '../signatureRecords';
import { NO_ITEM_FOUND } from './searches';

/**
 * Deletes a document at once, in the version that the server has now. Of a signature it gives the identifier: the
 * assignment's document, which names it, has to go too.
 */
export async function deleteKABROFile(documentId: string): Promise<{ guvIdentifier?: string }> {
  const settings = await KabroService.getKabroConnectionSettings();
  const item = await KabroService.searchItem(settings, documentId);
  if (!item) throw new Error(NO_ITEM_FOUND);
  await KabroService.deleteItem(settings, item.pid);
  const isSignature = signatureKindOf(attributeOf(item, 'VOKL_DocType'));
  return isSignature ? { guvIdentifier: attributeOf(item, 'VOKL_Fieldtxt') } : {};
}
