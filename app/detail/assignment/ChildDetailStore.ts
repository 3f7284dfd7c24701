/*
 * Applies signature actions to the list held for one assignment and answers questions about it by
 * kind or by id. `ASSIGNMENT_SIGNATURES_FOUND` replaces the list, the three upload actions pass
 * through `#give`, and `DELETE_SIGNATURE_DONE` takes entries out and remembers their kinds. The
 * getters read that state afresh at each call, so listeners ask again after `emitChange`. Which
 * panel is hidden is a second state of its own, and new signatures leave it alone.
 */
import { StringUtils } from 'tavrin-common/common/utils/StringUtils';
import { type AppActionHandlers, BaseStore } from '../../base/dispatch/BaseStore';
import type { SigInfo } from '../../documents/Documents';
import { type JobSignature, lastSignature } from '../../documents/jobSignatures';
import { SIGNATURE_KINDS, type SignatureKind } from '../../documents/signatureRecords';

/** All signatures of an assignment, from `signaturesOf`. */
export interface FoundSignatures {
  readonly assignmentId: string;
  readonly signatures: readonly JobSignature[];
}
declare module '../../base/dispatch/AppActionData' {
  interface AppActionData {
    ASSIGNMENT_SIGNATURES_FOUND: FoundSignatures;
  }
}

/**
 * Stands in where a kind has no signature, so callers of the two `SigInfo` getters can read its
 * fields without a null check.
 */
const NOT_SIGNED: SigInfo = { guvIdentifier: null, signee: null, date: null, comment: null };

/** What outlasts a visit to a child record: the open assignment's two signatures, and whether its panel shows. */
class ChildDetail extends BaseStore {
  readonly #state = this.hold(() => ({
    assignmentId: '',
    signatures: [] as readonly JobSignature[],
    deleted: new Set() as ReadonlySet<SignatureKind>,
  }));
  readonly #panel = this.hold(() => ({ hiddenFor: undefined as string | undefined }));

  /** Whether a phone shows that assignment's form in place of its panel. */
  isPanelHidden(assignmentId: string | undefined): boolean {
    // The first test matters because `hiddenFor` starts as undefined: without it, a missing id
    // would match and count as hidden.
    return assignmentId !== undefined && assignmentId === this.#panel.hiddenFor;
  }
  hidePanelOf(assignmentId: string | undefined): void {
    // Holds one id at a time, so hiding another assignment's panel shows the former one again, and
    // undefined hides none. No change is emitted here.
    this.#panel.set({ hiddenFor: assignmentId });
  }

  /** The signature of that kind that counts. */
  signatureOf(kind: SignatureKind): JobSignature | undefined {
    return lastSignature(this.#state.signatures, kind);
  }
  hasSigned(kind: SignatureKind): boolean {
    return this.signatureOf(kind) !== undefined;
  }
  /** The assignment's signature whose picture or document has that id. */
  signatureWith(id: string): JobSignature | undefined {
    // An entry matches by either of its two ids, in any letter case.
    return this.#state.signatures.find(({ guvIdentifier, entityId }) =>
      [guvIdentifier, entityId].some((own) => StringUtils.equalsIgnoreCase(own, id)),
    );
  }
  getCustomerSigInfo(): SigInfo {
    return this.signatureOf('customer') ?? NOT_SIGNED;
  }
  getTechnicianSigInfo(): SigInfo {
    return this.signatureOf('technician') ?? NOT_SIGNED;
  }

  /** Puts the signature that is being given behind the others. One that could not be kept has no identifier. */
  #give({ sigInfo, isCustomer }: { sigInfo: SigInfo; isCustomer: boolean }): void {
    const kind: SignatureKind = isCustomer ? 'customer' : 'technician';
    const { guvIdentifier } = sigInfo;
    // Two kinds of entry go: the one with the same identifier, which is put back in its new form,
    // and an unfinished one of the same kind, which this step replaces. With a null identifier
    // only the second test removes anything, so a customer step without one drops the customer's
    // unfinished entry and adds nothing.
    const others = this.#state.signatures.filter(
      (one) => one.guvIdentifier !== guvIdentifier && !(one.kind === kind && one.isBeingGiven),
    );
    const given: JobSignature[] = guvIdentifier
      ? [
          {
            ...sigInfo,
            guvIdentifier,
            kind,
            docType: SIGNATURE_KINDS[kind].docType,
            standing: 'waiting',
            reason: '',
            isBeingGiven: !sigInfo.entityId,
          },
        ]
      : [];
    this.#state.set({ signatures: [...others, ...given] });
    this.emitChange();
  }

  protected override readonly handlers: AppActionHandlers = {
    GO_TO_DETAIL: ({ from }) => {
      // Coming from anywhere else keeps both states; this is how they survive going to a child
      // record and back.
      if (from !== 'list') return;
      this.#state.reset();
      this.#panel.reset();
    },
    PRINT_DOCUMENT_DONE: () => this.emitChange(),
    ASSIGNMENT_SIGNATURES_FOUND: ({ assignmentId, signatures }) => {
      // Resetting only for another assignment keeps the `deleted` kinds when the same one is
      // merely read again.
      if (this.#state.assignmentId !== assignmentId) this.#state.reset();
      this.#state.set({ assignmentId, signatures });
      this.emitChange();
    },
    // The steps differ in payload alone. A first step with identifier A and no `entityId` adds A
    // as being given; a later one with A and an `entityId` replaces it with `isBeingGiven` false.
    UPLOAD_TECH_SIGNATURE_TO_KABRO: (step) => this.#give(step),
    UPLOAD_TECH_SIGNATURE_TO_KABRO_DONE: (step) => this.#give(step),
    UPLOAD_TECH_SIGNATURE_TO_KABRO_FAILED: (step) => this.#give(step),
    DELETE_SIGNATURE_DONE: ({ guvIdentifier }) => {
      const { signatures, deleted } = this.#state;
      // Collected before the list is cut, since the kinds to remember can be read only from the
      // entries that go. An unknown identifier leaves both fields with the same contents.
      const gone = signatures.filter((one) => one.guvIdentifier === guvIdentifier);
      this.#state.set({
        signatures: signatures.filter((one) => !gone.includes(one)),
        deleted: new Set([...deleted, ...gone.map(({ kind }) => kind)]),
      });
      this.emitChange();
    },
  };

  // This app uses nothing of what follows.
  getCustomerGuvIdentifier(): string | null {
    return this.getCustomerSigInfo().guvIdentifier;
  }
  getTechGuvIdentifier(): string | null {
    return this.getTechnicianSigInfo().guvIdentifier;
  }
  getIsMainCustGuvIdentifierDeleted(): boolean {
    return this.#state.deleted.has('customer');
  }
  getIsMainTechGuvIdentifierDeleted(): boolean {
    return this.#state.deleted.has('technician');
  }
}
export const ChildDetailStore = new ChildDetail();
