import { IsFeatureEnabled } from 'tavrin-common/common/facts/features';
import { StringUtils } from 'tavrin-common/common/utils/StringUtils';
import { type AppActionHandlers, BaseStore } from '../../base/dispatch/BaseStore';
import type { SigInfo } from '../../documents/Documents';
import { SIGNATURE_KINDS, type SignatureKind } from '../../documents/signatureRecords';

/** An assignment's signatures as its list row and this device know them. */
export interface FoundSignatures {
  readonly assignmentId: string;
  /** The documents that the row names. */
  readonly listed: Readonly<Record<SignatureKind, string | null>>;
  /** What was signed on this device, the oldest first. */
  readonly given: readonly SigInfo[];
}
declare module '../../base/dispatch/AppActionData' {
  interface AppActionData {
    ASSIGNMENT_SIGNATURES_FOUND: FoundSignatures;
  }
}

/** What is known of the customer's signature, or of the technician's. */
interface Signature {
  readonly guvIdentifier: string | null;
  readonly sigInfo: SigInfo;
  readonly isDeleted: boolean;
}

const NOT_SIGNED: SigInfo = { guvIdentifier: null, signee: null, date: null, comment: null };
const NONE: Signature = { guvIdentifier: null, sigInfo: NOT_SIGNED, isDeleted: false };

/** Where an assignment may be signed again, the signature that was given here last is the one that counts. */
function found(kind: SignatureKind, before: Signature, { listed, given }: FoundSignatures): Signature {
  const last = given.findLast(({ docType }) => docType === SIGNATURE_KINDS[kind].docType);
  const sigInfo = last?.hasError ? { ...NOT_SIGNED, hasError: false } : last;
  if (!IsFeatureEnabled('HandlingMultipleSignatures'))
    return { ...before, guvIdentifier: listed[kind], sigInfo: sigInfo ?? before.sigInfo };
  const known = sigInfo ? sigInfo.guvIdentifier : before.guvIdentifier;
  const guvIdentifier = StringUtils.isNullOrEmptyOrNULLString(before.guvIdentifier) ? listed[kind] : known;
  return { ...before, guvIdentifier, sigInfo: sigInfo ?? NOT_SIGNED };
}

/** Another signature stays as it is: shown as missing, it would be asked for and given a second time. */
const without = (guvIdentifier: string, signature: Signature): Signature => ({
  ...signature,
  ...(signature.sigInfo.guvIdentifier === guvIdentifier && { sigInfo: NOT_SIGNED }),
  ...(signature.guvIdentifier === guvIdentifier && { guvIdentifier: null, isDeleted: true }),
});

/** What outlasts a visit to a child record: the open assignment's two signatures, and whether its panel shows. */
class ChildDetail extends BaseStore {
  readonly #state = this.hold(() => ({ assignmentId: '', customer: NONE, technician: NONE }));
  readonly #panel = this.hold(() => ({ hiddenFor: undefined as string | undefined }));

  /** Whether a phone shows that assignment's form in place of its panel. */
  isPanelHidden(assignmentId: string | undefined): boolean {
    return assignmentId !== undefined && assignmentId === this.#panel.hiddenFor;
  }
  hidePanelOf(assignmentId: string | undefined): void {
    this.#panel.set({ hiddenFor: assignmentId });
  }

  /** Whether the server names a signature of that kind, or this device has one on its way. */
  hasSigned(kind: SignatureKind): boolean {
    const { guvIdentifier, sigInfo } = this.#state[kind];
    return Boolean(guvIdentifier || sigInfo.guvIdentifier);
  }

  getCustomerGuvIdentifier(): string | null {
    return this.#state.customer.guvIdentifier;
  }
  getTechGuvIdentifier(): string | null {
    return this.#state.technician.guvIdentifier;
  }
  getCustomerSigInfo(): SigInfo {
    return this.#state.customer.sigInfo;
  }
  getTechnicianSigInfo(): SigInfo {
    return this.#state.technician.sigInfo;
  }

  #update(change: (signature: Signature, kind: SignatureKind) => Signature): void {
    const { customer, technician } = this.#state;
    this.#state.set({ customer: change(customer, 'customer'), technician: change(technician, 'technician') });
    this.emitChange();
  }
  #given({ sigInfo, isCustomer }: { sigInfo: SigInfo; isCustomer: boolean }): void {
    this.#update((one, kind) => ((kind === 'customer') === isCustomer ? { ...one, sigInfo } : one));
  }

  protected override readonly handlers: AppActionHandlers = {
    GO_TO_DETAIL: ({ from }) => {
      if (from !== 'list') return;
      this.#state.reset();
      this.#panel.reset();
    },
    PRINT_DOCUMENT_DONE: () => this.emitChange(),
    ASSIGNMENT_SIGNATURES_FOUND: (signatures) => {
      const { assignmentId } = signatures;
      if (this.#state.assignmentId && this.#state.assignmentId !== assignmentId) this.#state.reset();
      this.#state.set({ assignmentId });
      this.#update((before, kind) => found(kind, before, signatures));
    },
    UPLOAD_TECH_SIGNATURE_TO_KABRO: (step) => this.#given(step),
    UPLOAD_TECH_SIGNATURE_TO_KABRO_DONE: (step) => this.#given(step),
    UPLOAD_TECH_SIGNATURE_TO_KABRO_FAILED: (step) => this.#given(step),
    DELETE_SIGNATURE_DONE: ({ guvIdentifier }) => this.#update((one) => without(guvIdentifier, one)),
  };

  // This app uses nothing of what follows.
  getIsMainCustGuvIdentifierDeleted(): boolean {
    return this.#state.customer.isDeleted;
  }
  getIsMainTechGuvIdentifierDeleted(): boolean {
    return this.#state.technician.isDeleted;
  }
}
export const ChildDetailStore = new ChildDetail();
