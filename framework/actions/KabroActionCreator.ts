import { dispatch } from '../common/dispatch/CommonDispatcher';
import { KabroService } from '../services/KabroService';
import type { DocumentRequest } from '../services/kabro/queries';
import type { KabroSearchAnswer, TechnicianSignature } from '../stores/KabroDocumentStore';
import { announce } from './announce';

/** Reads the signature out of the first document found. Throws when that is none. */
function signatureOf({ items }: KabroSearchAnswer): TechnicianSignature {
  const item = items.item?.[0];
  const url = item?.resrs?.res[0]?.url;
  if (!item || !url) throw new Error('The signature was not found');
  const attribute = (wanted: string): string => {
    const found = item.attrs?.attr.find(({ name }) => name === wanted);
    if (!found) throw new Error(`The signature has no ${wanted}`);
    return found.value;
  };
  return {
    url,
    pid: item.pid,
    signedDate: item.createdTS,
    signedByName: attribute('VOKL_Label'),
    comments: attribute('VOKL_Text'),
  };
}

/** The actions that tell the store how a read has ended. */
const outcomes = {
  /** An answer without a whole signature counts as a failure. */
  getTechSignatureInKabroDone(answer: KabroSearchAnswer): void {
    try {
      dispatch('GET_TECH_SIGNATURE_FROM_KABRO_DONE', signatureOf(answer));
    } catch (error) {
      outcomes.getTechSignatureInKabroFailed(error);
    }
  },
  getTechSignatureInKabroFailed: (error: unknown): void =>
    dispatch('GET_TECH_SIGNATURE_FROM_KABRO_FAILED', { error }),
  getEquipmentImageKabroDone: (answer: KabroSearchAnswer): void =>
    dispatch('GET_EQUIPMENT_IMAGE_FROM_KABRO_DONE', answer),
  getEquipmentImageKabroFailed: (error: unknown): void =>
    dispatch('GET_EQUIPMENT_IMAGE_FROM_KABRO_FAILED', { error }),
  getKabroDocsDone: (answers: Readonly<Record<string, KabroSearchAnswer>>): void =>
    dispatch('GET_KABRO_DOCS_DONE', answers),
  getKabroDocsFailed: (error: unknown): void => dispatch('GET_KABRO_DOCS_FAILED', { error }),
};

/** The framework's own reads from the document server. */
export const KabroActionCreator = {
  ...outcomes,
  /** Finds the picture of an item. The store holds only the last answer: a list of items uses the outcome. */
  getEquipmentImageKabro: (request: Pick<DocumentRequest, 'item'>) =>
    announce(
      'KabroActionCreator - getEquipmentImageKabro',
      async () =>
        KabroService.getEquipmentImageFromKabro(await KabroService.getKabroConnectionSettings(), request),
      outcomes.getEquipmentImageKabroDone,
      outcomes.getEquipmentImageKabroFailed,
    ),
  getKabroDocs: (request: DocumentRequest) =>
    announce(
      'KabroActionCreator - getKabroDocs',
      async () => KabroService.getKABRODocuments(await KabroService.getKabroConnectionSettings(), request),
      outcomes.getKabroDocsDone,
      outcomes.getKabroDocsFailed,
    ),

  // This app uses nothing of what follows.
  getTechSignatureInKabro: (itemId: string) =>
    announce(
      'KabroActionCreator - getTechSignatureInKabro',
      async () => signatureOf(await KabroService.searchItemInKabro(itemId)),
      (signature) => dispatch('GET_TECH_SIGNATURE_FROM_KABRO_DONE', signature),
      outcomes.getTechSignatureInKabroFailed,
    ),
};
