import { keySet } from '../common/constants';
import type { ActionHandlers } from './handlers';
import { Store } from './Store';

export interface KabroItem {
  readonly pid: string;
  readonly createdTS: string;
  readonly attrs?: { readonly attr: readonly { readonly name: string; readonly value: string }[] };
  readonly resrs?: { readonly res: readonly { readonly url: string }[] };
}
export interface KabroSearchAnswer {
  readonly items: { readonly searchCount: string; readonly item: readonly KabroItem[] };
}
export interface TechnicianSignature {
  readonly url: string;
  readonly pid: string;
  readonly signedDate: string;
  readonly signedByName: string;
  readonly comments: string;
}
type NamedAnswers = Readonly<Record<string, KabroSearchAnswer>>;

declare module '../common/dispatch/ActionData' {
  interface ActionData {
    GET_TECH_SIGNATURE_FROM_KABRO_DONE: TechnicianSignature;
    GET_TECH_SIGNATURE_FROM_KABRO_FAILED: { error: unknown };
    GET_EQUIPMENT_IMAGE_FROM_KABRO_DONE: KabroSearchAnswer;
    GET_EQUIPMENT_IMAGE_FROM_KABRO_FAILED: { error: unknown };
    GET_KABRO_DOCS_DONE: NamedAnswers;
    GET_KABRO_DOCS_FAILED: { error: unknown };
  }
}

/** The last answer of the document server. */
class KabroDocuments extends Store {
  readonly events = keySet('ITEM_FETCHED');
  #data: TechnicianSignature | KabroSearchAnswer | NamedAnswers | null = null;
  #error: unknown = null;

  getData() {
    return this.#data;
  }
  getErrorMessage(): unknown {
    return this.#error;
  }
  clearErrorMessage(): void {
    this.#error = null;
  }

  protected override readonly handlers: ActionHandlers = {
    GET_TECH_SIGNATURE_FROM_KABRO_DONE: (signature) => {
      this.#error = null;
      this.#data = signature;
      this.emitChange();
    },
    GET_TECH_SIGNATURE_FROM_KABRO_FAILED: ({ error }) => this.#fail(error),
    GET_KABRO_DOCS_DONE: (answers) => {
      this.#error = null;
      this.#data = answers;
      this.emit(this.events.ITEM_FETCHED);
    },
    GET_KABRO_DOCS_FAILED: ({ error }) => this.#fail(error),
    GET_EQUIPMENT_IMAGE_FROM_KABRO_DONE: (answer) => {
      this.#data = answer;
      this.emitChange();
    },
    // An item without its picture is no error.
    GET_EQUIPMENT_IMAGE_FROM_KABRO_FAILED: () => this.emitChange(),
  };

  #fail(error: unknown): void {
    this.#error = error;
    this.emitChange();
  }
}
export const KabroDocumentStore = new KabroDocuments();
