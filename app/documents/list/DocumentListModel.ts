import { ZelkUtils } from 'tavrin-common/common/device/ZelkUtils';
import { zelk } from 'tavrin-common/core/zelk';
import { DOCUMENT_GROUPS } from 'tavrin-common/services/kabro/queries';
import { ScreenModel } from 'tavrin-common/ui/kit/follow';
import { ToastActionCreator } from 'tavrin-common/ui/kit/notices/ToastActionCreator';
import { text } from 'tavrin-common/ui/kit/text';
import { whenServerIsBack } from 'tavrin-common/ui/kit/whenServerIsBack';
import type { DocParams, FoundDocuments } from '../Documents';
import { failureText } from '../failureText';
import { signaturesOf } from '../jobSignatures';
import { KabroActionCreators } from '../KabroActionCreators';
import { refusedUploads } from '../refusedUploads';
import { type DocumentRow, type ListFacts, nameOf } from './documentSections';
import { TOAST_MS } from './downloadDocument';

export interface DocumentListState {
  /** The documents to show; absent while the lists are fetched, and during a deletion. */
  lists?: FoundDocuments & Pick<ListFacts, 'signatures' | 'refused'>;
  /** Whether the lists are as old as the last visit online. */
  isOld?: boolean;
  error?: string;
  /** What follows from the error, unless its own words say so. */
  advice?: string;
}

const NOTHING_KNOWN: FoundDocuments = { documentList: {}, idStatusMap: {} };

/** The documents of one assignment, as the answer to its own request has them. */
export class DocumentListModel extends ScreenModel {
  state: DocumentListState = {};
  readonly #assignmentId: string;
  readonly #docParams: DocParams;
  #lastLoad = 0;
  #isUpToDate = false;

  constructor(assignmentId: string, docParams: DocParams) {
    super();
    this.#assignmentId = assignmentId;
    this.#docParams = docParams;
  }

  override start(): () => void {
    void this.#load();
    const stop = whenServerIsBack(() => this.#isUpToDate || void this.#load());
    return () => {
      this.#lastLoad++;
      stop();
    };
  }

  /** Deletes a document on the server, or withdraws one that it does not have. The lists are fetched anew. */
  async remove(row: DocumentRow): Promise<void> {
    const { key, file, signature, refusal } = row;
    const assignmentId = this.#assignmentId;
    const deletion =
      (file && KabroActionCreators.deleteKABROFile(assignmentId, file.id)) ??
      (signature && KabroActionCreators.withdrawSignature(assignmentId, signature.sigInfo)) ??
      (refusal !== undefined && KabroActionCreators.giveUpUpload(key));
    if (!deletion) return;
    this.#show({});
    const outcome = await deletion;
    const notice = outcome.ok
      ? text('MessageBox_SuccessfulDelete', 'Successfully deleted', nameOf(row))
      : text('MessageBox_FailedDelete', undefined, failureText(outcome.error));
    ToastActionCreator.displayToast(notice, TOAST_MS, outcome.ok ? 'success' : 'error');
    await this.#load();
  }

  async #load(): Promise<void> {
    const load = ++this.#lastLoad;
    const outcome = await KabroActionCreators.getKabroDocs(this.#docParams);
    const isServerUsable = ZelkUtils.isServerUsable(); // when it failed: it may turn out to be silent later
    const [signatures, refused] = await Promise.all([
      signaturesOf(this.#assignmentId).catch(() => []),
      refusedUploads(this.#assignmentId),
    ]);
    if (load !== this.#lastLoad) return;
    const answers = outcome.ok ? Object.values(outcome.result.documentList) : [];
    const isOld = answers.some((answer) => zelk.originOf(answer) === 'KEPT');
    this.#isUpToDate = answers.length === Object.keys(DOCUMENT_GROUPS).length && !isOld;
    if (outcome.ok) return this.#show({ lists: { ...outcome.result, signatures, refused }, isOld });
    if (this.state.isOld) return; // they still stand
    const error = failureText(outcome.error);
    const advice = isServerUsable
      ? undefined
      : text('Label_DocumentsNotOnDevice', 'The documents are not on the device. Try again later.');
    if (!refused.length && !signatures.length) return this.#show({ error, advice });
    // Lists that cannot be read must not hide what is on this device.
    this.#show({ lists: { ...NOTHING_KNOWN, signatures, refused } });
    if (isServerUsable) ToastActionCreator.displayToast(error, TOAST_MS, 'error');
  }

  #show(state: DocumentListState): void {
    this.state = state;
    this.changed();
  }
}
