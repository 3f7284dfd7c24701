import { IsFeatureEnabled } from 'tavrin-common/common/facts/features';
import { type AppActionHandlers, BaseStore } from '../base/dispatch/BaseStore';
import type { FoundDocuments, Picture, SigInfo, SignatureImage } from './Documents';

interface Failure {
  error: Error;
}
/** `sigInfo` is what the open assignment now shows of that signature. */
interface SignatureStep {
  sigInfo: SigInfo;
  isCustomer: boolean;
}

interface KabroActions {
  SET_IS_KABRO_LOGIN: undefined;
  UPLOAD_TECH_SIGNATURE_TO_KABRO: SignatureStep;
  UPLOAD_TECH_SIGNATURE_TO_KABRO_DONE: SignatureStep;
  UPLOAD_TECH_SIGNATURE_TO_KABRO_FAILED: SignatureStep & Failure;
  SAVE_SERVICE_ASSIGNMENT_DOCUMENT_DONE: SignatureStep;
  SAVE_SERVICE_ASSIGNMENT_DOCUMENT_FAILED: { isCustomer: boolean } & Failure;
  GET_TECH_SIGNATURE_FROM_KABRO: undefined;
  GET_TECH_SIGNATURE_FROM_KABRO_DONE: { data: SignatureImage };
  GET_TECH_SIGNATURE_FROM_KABRO_FAILED: Failure;
  DELETE_SIGNATURE: undefined;
  DELETE_SIGNATURE_DONE: { guvIdentifier: string };
  DELETE_SIGNATURE_FAILED: Failure;
  UPLOAD_IMAGE_TO_KABRO: undefined;
  UPLOAD_IMAGE_TO_KABRO_DONE: undefined;
  UPLOAD_IMAGE_TO_KABRO_FAILED: Failure;
  UPLOAD_FILE_STARTED: undefined;
  UPLOAD_FILE_DONE: undefined;
  UPLOAD_FILE_FAILED: Failure;
  DELETE_FROM_KABRO_START: undefined;
  DELETE_FROM_KABRO_SUCCESS: undefined;
  DELETE_FROM_KABRO_FAILED: Failure;
  GET_EQUIPMENT_IMAGE_FROM_KABRO: undefined;
  GET_EQUIPMENT_IMAGE_FROM_KABRO_DONE: { data: Picture };
  GET_EQUIPMENT_IMAGE_FROM_KABRO_FAILED: Failure;
  GET_KABRO_IS_LOG_IN: undefined;
  GET_KABRO_IS_LOG_IN_DONE: { data: boolean };
  GET_KABRO_IS_LOG_IN_FAILED: Failure;
  GET_KABRO_DOCS: undefined;
  GET_KABRO_DOCS_DONE: FoundDocuments;
  GET_KABRO_DOCS_FAILED: Failure;
}
declare module '../base/dispatch/AppActionData' {
  interface AppActionData extends KabroActions {}
}

const empty = () => ({
  error: null as Error | null,
  data: null as Picture | boolean | null,
  documents: null as FoundDocuments | null,
  signatureImage: null as SignatureImage | null,
  isCustomer: false,
  isKabroLogin: false,
  isDeleting: false,
  isUploadingSignature: false,
});
type Change = Partial<ReturnType<typeof empty>>;

const nothing = (): Change => ({});
const begun = (): Change => ({ error: null });
const answered = (): Change => ({ error: null, isKabroLogin: true });
const failed = ({ error }: Failure): Change => ({ error });
const signatureFailed = ({ error, isCustomer }: Failure & { isCustomer: boolean }): Change => ({
  error,
  isCustomer,
  isUploadingSignature: false,
});

/** What each action changes. */
const CHANGES: { readonly [T in keyof KabroActions]: (data: KabroActions[T]) => Change } = {
  SET_IS_KABRO_LOGIN: () => ({ isKabroLogin: true }),
  UPLOAD_TECH_SIGNATURE_TO_KABRO: ({ isCustomer }) => ({
    error: null,
    isCustomer,
    isUploadingSignature: IsFeatureEnabled('HandlingMultipleSignatures'),
  }),
  UPLOAD_TECH_SIGNATURE_TO_KABRO_DONE: answered,
  UPLOAD_TECH_SIGNATURE_TO_KABRO_FAILED: signatureFailed,
  SAVE_SERVICE_ASSIGNMENT_DOCUMENT_DONE: () => ({ isUploadingSignature: false }),
  SAVE_SERVICE_ASSIGNMENT_DOCUMENT_FAILED: signatureFailed,
  GET_TECH_SIGNATURE_FROM_KABRO: begun,
  GET_TECH_SIGNATURE_FROM_KABRO_DONE: ({ data }) => ({ ...answered(), signatureImage: data }),
  GET_TECH_SIGNATURE_FROM_KABRO_FAILED: failed,
  DELETE_SIGNATURE: begun,
  DELETE_SIGNATURE_DONE: begun,
  DELETE_SIGNATURE_FAILED: failed,
  UPLOAD_IMAGE_TO_KABRO: begun,
  UPLOAD_IMAGE_TO_KABRO_DONE: answered,
  UPLOAD_IMAGE_TO_KABRO_FAILED: failed,
  UPLOAD_FILE_STARTED: nothing,
  UPLOAD_FILE_DONE: () => ({ isKabroLogin: true }),
  UPLOAD_FILE_FAILED: failed,
  DELETE_FROM_KABRO_START: () => ({ isDeleting: true }),
  DELETE_FROM_KABRO_SUCCESS: nothing,
  DELETE_FROM_KABRO_FAILED: nothing,
  GET_EQUIPMENT_IMAGE_FROM_KABRO: begun,
  GET_EQUIPMENT_IMAGE_FROM_KABRO_DONE: ({ data }) => ({ error: null, data }),
  GET_EQUIPMENT_IMAGE_FROM_KABRO_FAILED: failed,
  GET_KABRO_IS_LOG_IN: begun,
  GET_KABRO_IS_LOG_IN_DONE: ({ data }) => ({ error: null, data }),
  GET_KABRO_IS_LOG_IN_FAILED: failed,
  GET_KABRO_DOCS: () => ({ error: null, documents: null }),
  GET_KABRO_DOCS_DONE: (documents) => ({ ...answered(), isDeleting: false, documents }),
  GET_KABRO_DOCS_FAILED: failed,
};

type Unheard =
  | 'DELETE_FROM_KABRO_FAILED'
  | 'DELETE_FROM_KABRO_START'
  | 'DELETE_FROM_KABRO_SUCCESS'
  | 'DELETE_SIGNATURE'
  | 'DELETE_SIGNATURE_DONE'
  | 'DELETE_SIGNATURE_FAILED'
  | 'GET_EQUIPMENT_IMAGE_FROM_KABRO'
  | 'GET_EQUIPMENT_IMAGE_FROM_KABRO_DONE'
  | 'GET_EQUIPMENT_IMAGE_FROM_KABRO_FAILED'
  | 'GET_KABRO_DOCS'
  | 'GET_KABRO_DOCS_DONE'
  | 'GET_KABRO_DOCS_FAILED'
  | 'GET_KABRO_IS_LOG_IN'
  | 'GET_KABRO_IS_LOG_IN_DONE'
  | 'GET_KABRO_IS_LOG_IN_FAILED'
  | 'GET_TECH_SIGNATURE_FROM_KABRO'
  | 'GET_TECH_SIGNATURE_FROM_KABRO_DONE'
  | 'GET_TECH_SIGNATURE_FROM_KABRO_FAILED'
  | 'SAVE_SERVICE_ASSIGNMENT_DOCUMENT_DONE'
  | 'SAVE_SERVICE_ASSIGNMENT_DOCUMENT_FAILED'
  | 'SET_IS_KABRO_LOGIN'
  | 'UPLOAD_FILE_FAILED'
  | 'UPLOAD_FILE_STARTED'
  | 'UPLOAD_IMAGE_TO_KABRO'
  | 'UPLOAD_IMAGE_TO_KABRO_FAILED'
  | 'UPLOAD_TECH_SIGNATURE_TO_KABRO'
  | 'UPLOAD_TECH_SIGNATURE_TO_KABRO_FAILED';

/**
 * The last news of the document server, whoever asked. Each action goes on as an event of its own name. A screen that
 * shows a picture or a list takes the outcome of its own request instead.
 */
class Kabro extends BaseStore<KabroActions, Unheard> {
  readonly #state = this.hold(empty);

  protected override readonly handlers: AppActionHandlers = {
    ...Object.fromEntries(
      Object.entries(CHANGES).map(([type, change]) => [
        type,
        (data: never) => {
          this.#state.set(change(data));
          this.emit(type as keyof KabroActions, data);
        },
      ]),
    ),
    GO_TO_DETAIL: ({ from }) => {
      if (from === 'list') this.#state.reset();
    },
  };

  // This app uses nothing of what follows.
  isKabroLogin(): boolean {
    return this.#state.isKabroLogin;
  }
  getErrorMessage(): string | null {
    return this.#state.error?.message ?? null;
  }
  /** Whether the last signature that was given is the customer's. */
  isCustomer(): boolean {
    return this.#state.isCustomer;
  }
  /** The last picture of an item, or the last answer about the sign-in. */
  getData() {
    return this.#state.data;
  }
  getDocumentList() {
    return this.#state.documents?.documentList ?? null;
  }
  getIdStatusMap() {
    return this.#state.documents?.idStatusMap ?? null;
  }
  getSignatureImage() {
    return this.#state.signatureImage;
  }
  /** True from the start of a deletion until the next lists have come. */
  getIsDeleting(): boolean {
    return this.#state.isDeleting;
  }
  getIsUploadingSignature(): boolean {
    return this.#state.isUploadingSignature;
  }
  clearErrorMessage(): void {
    this.#state.set({ error: null });
  }
}
export const KabroStore = new Kabro();
