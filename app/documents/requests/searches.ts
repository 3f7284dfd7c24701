import { LocalCache } from 'tavrin-common/common/cache/LocalCache';
import type { ReadMode } from 'tavrin-common/core/types';
import { KabroService } from 'tavrin-common/services/KabroService';
import type { KabroItem as FoundItem, KabroSearchAnswer } from 'tavrin-common/stores/KabroDocumentStore';
import { ToastActionCreator } from 'tavrin-common/ui/kit/notices/ToastActionCreator';
import type { CopyStatus, DocParams, FoundDocuments, Picture, SignatureImage } from '../Documents';
import { failureText } from '../failureText';
import { attributeOf, DOCUMENT_STATUS } from '../kabroItem';
import type { SignatureKind } from '../signatureRecords';

/** The message of a search that was answered, and has found nothing. */
export const NO_ITEM_FOUND = 'No Item Found';

/** Lists what a search has found. The server leaves out what is empty, and may count in text. */
export const itemsOf = (answer: Partial<KabroSearchAnswer> | undefined): readonly FoundItem[] =>
  Number(answer?.items?.searchCount) > 0 ? (answer?.items?.item ?? []).filter(Boolean) : [];

const pictureOf = ({ resrs, pid, createdTS }: FoundItem): Picture => ({
  url: resrs?.res[0]?.url ?? '',
  pid,
  signedDate: createdTS,
});

/** `mode`: whoever wants to see the picture takes no kept answer, since the address in it has ended. */
export async function getTechSignatureInKabro(
  guvIdentifier: string,
  kind: SignatureKind,
  mode?: ReadMode,
): Promise<SignatureImage> {
  const request = {
    guvIdentifierKey: guvIdentifier,
    isCustomer: kind === 'customer',
    status: DOCUMENT_STATUS,
  };
  const answer = await KabroService.askDocumentServer((settings) =>
    KabroService.getSignatureFromKabro(settings, request, mode),
  );
  const [item] = itemsOf(answer);
  if (!item) throw new Error(NO_ITEM_FOUND);
  return {
    ...pictureOf(item),
    signedByName: attributeOf(item, 'VOKL_Label'),
    comments: attributeOf(item, 'VOKL_Text'),
  };
}

/**
 * Gives undefined for an item without a picture, which most items are. It never asks for a sign-in: nobody has asked for the
 * picture, which stands beside a job or a product.
 */
export async function getEquipmentImageInKabro(itemNumber: string): Promise<Picture | undefined> {
  const request = { item: { itemNumber, status: DOCUMENT_STATUS } };
  const settings = await KabroService.currentConnection();
  const [item] = itemsOf(
    await KabroService.getEquipmentImageFromKabro(settings, request, 'WAIT_FOR_NETWORK'),
  );
  return item && pictureOf(item);
}

/** Searches all groups, and says of each document whether this device has it. `onSignedIn` precedes the searches. */
export async function getKabroDocs(docs: DocParams, onSignedIn?: () => void): Promise<FoundDocuments> {
  const documentList = await KabroService.askDocumentServer((settings) => {
    onSignedIn?.();
    return KabroService.getKABRODocuments(settings, docs, (error) =>
      ToastActionCreator.displayToast(failureText(error), undefined, 'error'),
    );
  });
  const items = Object.values(documentList).flatMap(itemsOf);
  // Without this answer all can still be listed, and downloaded again.
  const kept = await LocalCache.mapAttachmentGuvIdPid(items.map(({ id }) => id)).catch(() => null);
  const statusOf = ({ id, pid }: FoundItem): CopyStatus => {
    if (!kept?.[id]) return 'NOT_EXIST';
    return kept[id] === pid ? 'EXIST' : 'NEED_UPDATE';
  };
  return { documentList, idStatusMap: Object.fromEntries(items.map((item) => [item.id, statusOf(item)])) };
}
