/*
 * Keeps the latest answer to three kinds of request, a signature, named document searches and an
 * equipment image, together with the latest error. The three share one data field, so a new answer
 * replaces whatever another request left there. Signature and image outcomes are announced as a
 * general change, document answers as ITEM_FETCHED, and a failure touches at most the error.
 */
import { type ActionHandlers, Store } from './Store';

export interface KabroItem {
  /** The document. */
  readonly id: string;
  /** The id of this version of the document. */
  readonly pid: string;
  readonly createdTS: string;
  readonly lastChangedTS?: string;
  readonly createdBy?: string;
  /**
   * Attributes come as a list of name and value pairs, so a reader must search it by name and
   * allow for a missing `attrs`.
   */
  readonly attrs?: { readonly attr: readonly { readonly name: string; readonly value: string }[] };
  readonly resrs?: {
    readonly res: readonly { readonly url: string; readonly filename?: string; readonly mimetype?: string }[];
  };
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
    GET_TECH_SIGNATURE_FROM_KABRO: undefined;
    GET_TECH_SIGNATURE_FROM_KABRO_DONE: TechnicianSignature;
    GET_TECH_SIGNATURE_FROM_KABRO_FAILED: { error: unknown };
    GET_EQUIPMENT_IMAGE_FROM_KABRO_DONE: KabroSearchAnswer;
    GET_EQUIPMENT_IMAGE_FROM_KABRO_FAILED: { error: unknown };
    GET_KABRO_DOCS_DONE: NamedAnswers;
    GET_KABRO_DOCS_FAILED: { error: unknown };
  }
}

interface Events {
  ITEM_FETCHED: undefined;
}

type Unheard = 'ITEM_FETCHED';

/** The last answer of the document server. */
class KabroDocuments extends Store<Events, Unheard> {
  readonly #state = this.hold(() => ({
    data: null as TechnicianSignature | KabroSearchAnswer | NamedAnswers | null,
    error: null as unknown,
  }));

  clearErrorMessage(): void {
    this.#state.set({ error: null });
  }

  protected override readonly handlers: ActionHandlers = {
    // A new signature request drops the old error but leaves `data`, so the previous answer stays
    // readable until the next one arrives.
    GET_TECH_SIGNATURE_FROM_KABRO: () => this.clearErrorMessage(),
    GET_TECH_SIGNATURE_FROM_KABRO_DONE: (signature) => {
      this.#state.set({ error: null, data: signature });
      this.emitChange();
    },
    GET_TECH_SIGNATURE_FROM_KABRO_FAILED: ({ error }) => this.#fail(error),
    GET_KABRO_DOCS_DONE: (answers) => {
      this.#state.set({ error: null, data: answers });
      this.emit('ITEM_FETCHED');
    },
    GET_KABRO_DOCS_FAILED: ({ error }) => this.#fail(error),
    // Leaves `error` as it is, unlike the other two answers: after a failed document fetch,
    // `getErrorMessage` still gives that failure.
    GET_EQUIPMENT_IMAGE_FROM_KABRO_DONE: (answer) => {
      this.#state.set({ data: answer });
      this.emitChange();
    },
    // An item without its picture is no error.
    GET_EQUIPMENT_IMAGE_FROM_KABRO_FAILED: () => this.emitChange(),
  };

  /**
   * Leaves the last answer in `data`, so data that is not null does not mean that the latest
   * request succeeded.
   */
  #fail(error: unknown): void {
    this.#state.set({ error });
    this.emitChange();
  }

  // This app uses nothing of what follows.
  getData() {
    return this.#state.data;
  }
  /** Always null: a list of documents comes through `getData`. */
  getDocumentList(): null {
    return null;
  }
  getErrorMessage(): unknown {
    return this.#state.error;
  }
}
export const KabroDocumentStore = new KabroDocuments();
