import { announce, type Outcome } from 'tavrin-common/actions/announce';
import { discardChanges } from 'tavrin-common/api/cancel/discardChanges';
import { KabroService } from 'tavrin-common/services/KabroService';
import { ServiceAssignmentService } from 'tavrin-common/services/ServiceAssignmentService';
import { Dispatcher } from '../base/dispatch/Dispatcher';
import type { DocParams, FoundDocuments, Picture, SigInfo, SignatureImage, WorkOrder } from './Documents';
import { KabroDao } from './KabroDao';
import { NO_ITEM_FOUND } from './requests/searches';
import type { KabroFile, Photo } from './requests/uploads';
import {
  type GivenSignature,
  newGuvIdentifier,
  type SignatureKind,
  type SignedAssignment,
} from './signatureRecords';

const NO_SIGNATURE: SigInfo = { guvIdentifier: null, signee: null, date: null, comment: null };
const FAILED_SIGNATURE: SigInfo = { ...NO_SIGNATURE, docType: null, hasError: true };

const setIsKabroLogin = (): void => Dispatcher.dispatch('SET_IS_KABRO_LOGIN');

const removeSignature = (assignmentId: string, guvIdentifier: string, pid?: string): Promise<Outcome> =>
  announce(
    'KabroActionCreators - removeSignature',
    () => KabroDao.deleteSignature(assignmentId, guvIdentifier, pid),
    () => Dispatcher.dispatch('DELETE_SIGNATURE_DONE', { guvIdentifier }),
    (error) => Dispatcher.dispatch('DELETE_SIGNATURE_FAILED', { error }),
  );

/** Announces the deletion of a row of the document list. */
function deletion(work: () => Promise<void>): Promise<Outcome> {
  Dispatcher.dispatch('DELETE_FROM_KABRO_START');
  return announce(
    'KabroActionCreators - deletion',
    work,
    () => Dispatcher.dispatch('DELETE_FROM_KABRO_SUCCESS'),
    (error) => Dispatcher.dispatch('DELETE_FROM_KABRO_FAILED', { error }),
  );
}

/** What screens ask of the document server. An upload has succeeded once it is safe on the device. */
export const KabroActionCreators = {
  uploadSignatureToKabro(assignment: SignedAssignment, given: GivenSignature): Promise<Outcome<SigInfo>> {
    const isCustomer = given.kind === 'customer';
    const guvIdentifier = newGuvIdentifier();
    Dispatcher.dispatch('UPLOAD_TECH_SIGNATURE_TO_KABRO', {
      sigInfo: { ...NO_SIGNATURE, guvIdentifier },
      isCustomer,
    });
    return announce(
      'KabroActionCreators - uploadSignatureToKabro',
      async () => {
        await KabroService.requireDocumentServer();
        const template = await ServiceAssignmentService.createServiceAssignmentDocument();
        const signing = { given, assignment, guvIdentifier, road: 'single' } as const;
        return KabroDao.uploadSignatureToKabro(signing, template);
      },
      (sigInfo) => {
        Dispatcher.dispatch('UPLOAD_TECH_SIGNATURE_TO_KABRO_DONE', { sigInfo, isCustomer });
        Dispatcher.dispatch('SAVE_SERVICE_ASSIGNMENT_DOCUMENT_DONE', { sigInfo, isCustomer });
      },
      (error) =>
        Dispatcher.dispatch('UPLOAD_TECH_SIGNATURE_TO_KABRO_FAILED', {
          error,
          sigInfo: FAILED_SIGNATURE,
          isCustomer,
        }),
    );
  },

  uploadImageToKabro(photo: Photo): Promise<Outcome> {
    Dispatcher.dispatch('UPLOAD_IMAGE_TO_KABRO');
    return announce(
      'KabroActionCreators - uploadImageToKabro',
      () => KabroDao.uploadImage(photo),
      () => Dispatcher.dispatch('UPLOAD_IMAGE_TO_KABRO_DONE'),
      (error) => Dispatcher.dispatch('UPLOAD_IMAGE_TO_KABRO_FAILED', { error }),
    );
  },

  /** `file` may still be in the making; a failure there is the upload's. */
  uploadFile(
    file: KabroFile | Promise<KabroFile>,
    order: WorkOrder,
    comment: string,
  ): Promise<Outcome<string>> {
    Dispatcher.dispatch('UPLOAD_FILE_STARTED');
    return announce(
      'KabroActionCreators - uploadFile',
      async () => KabroDao.uploadFile(await file, order, comment),
      () => Dispatcher.dispatch('UPLOAD_FILE_DONE'),
      (error) => Dispatcher.dispatch('UPLOAD_FILE_FAILED', { error }),
    );
  },

  /** Fetches a signature of either kind for somebody who looks at it. */
  getTechSignatureInKabro(guvIdentifier: string, kind: SignatureKind): Promise<Outcome<SignatureImage>> {
    Dispatcher.dispatch('GET_TECH_SIGNATURE_FROM_KABRO');
    return announce(
      'KabroActionCreators - getTechSignatureInKabro',
      () => KabroDao.getTechSignatureInKabro(guvIdentifier, kind, 'WAIT_FOR_NETWORK'),
      (data) => Dispatcher.dispatch('GET_TECH_SIGNATURE_FROM_KABRO_DONE', { data }),
      (error) => Dispatcher.dispatch('GET_TECH_SIGNATURE_FROM_KABRO_FAILED', { error }),
    );
  },

  /** The result is undefined when the item has no picture. That is no failure for the log, though the store hears one. */
  getEquipmentImageKabro(itemNumber: string): Promise<Outcome<Picture | undefined>> {
    const failed = (error: Error) => Dispatcher.dispatch('GET_EQUIPMENT_IMAGE_FROM_KABRO_FAILED', { error });
    Dispatcher.dispatch('GET_EQUIPMENT_IMAGE_FROM_KABRO');
    return announce(
      'KabroActionCreators - getEquipmentImageKabro',
      () => KabroDao.getEquipmentImageInKabro(itemNumber),
      (data) =>
        data
          ? Dispatcher.dispatch('GET_EQUIPMENT_IMAGE_FROM_KABRO_DONE', { data })
          : failed(new Error(NO_ITEM_FOUND)),
      failed,
    );
  },

  getKabroDocs(docs: DocParams): Promise<Outcome<FoundDocuments>> {
    Dispatcher.dispatch('GET_KABRO_DOCS');
    return announce(
      'KabroActionCreators - getKabroDocs',
      () => KabroDao.getKabroDocs(docs, setIsKabroLogin),
      (found) => Dispatcher.dispatch('GET_KABRO_DOCS_DONE', found),
      (error) => Dispatcher.dispatch('GET_KABRO_DOCS_FAILED', { error }),
    );
  },

  /** Deletes a job's document on the server, at once. It counts as deleted also when the removal behind it fails. */
  deleteKABROFile: (assignmentId: string, documentId: string): Promise<Outcome> =>
    deletion(async () => {
      const { guvIdentifier } = await KabroDao.deleteKABROFile(assignmentId, documentId);
      if (guvIdentifier) await removeSignature(assignmentId, guvIdentifier);
    }),

  /** Takes back a signature that still waits on the device. */
  withdrawSignature: (assignmentId: string, signature: SigInfo): Promise<Outcome> =>
    deletion(async () => {
      await KabroDao.withdrawSignature(assignmentId, signature);
      Dispatcher.dispatch('DELETE_SIGNATURE_DONE', { guvIdentifier: signature.guvIdentifier ?? '' });
    }),

  /** Deletes an upload that the server did not take. */
  giveUpUpload: (id: string): Promise<Outcome> => deletion(() => discardChanges([id])),

  /** Asks the same quietly: the store hears only of a yes. */
  async checkIsKabroLogin(): Promise<boolean> {
    const isSignedIn = await KabroService.getKabroIsLogIn().catch(() => false);
    if (isSignedIn) setIsKabroLogin();
    return isSignedIn;
  },

  // This app uses nothing of what follows.

  /** Queues the deletion of a signature that the server has. Without both names it does nothing. */
  async deleteSignature(
    assignmentId: string,
    pid: string | null,
    guvIdentifier: string | null,
  ): Promise<Outcome | undefined> {
    Dispatcher.dispatch('DELETE_SIGNATURE');
    return pid && guvIdentifier ? removeSignature(assignmentId, guvIdentifier, pid) : undefined;
  },

  getKabroIsLogIn(): Promise<Outcome<boolean>> {
    Dispatcher.dispatch('GET_KABRO_IS_LOG_IN');
    return announce(
      'KabroActionCreators - getKabroIsLogIn',
      KabroService.getKabroIsLogIn,
      (data) => Dispatcher.dispatch('GET_KABRO_IS_LOG_IN_DONE', { data }),
      (error) => Dispatcher.dispatch('GET_KABRO_IS_LOG_IN_FAILED', { error }),
    );
  },
};
