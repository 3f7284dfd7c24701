import type { Outcome } from 'tavrin-common/actions/announce';
import { ViewTransactionActionCreator as transactions } from 'tavrin-common/actions/ViewTransactionActionCreator';
import { ZelkUtils } from 'tavrin-common/common/device/ZelkUtils';
import type { TransactionRow } from 'tavrin-common/common/records/transactions';
import { ViewTransactionStore } from 'tavrin-common/stores/ViewTransactionStore';
import { text } from 'tavrin-common/ui/kit/text';
import { sayUploading } from '../base/kit/sayUploading';
import { resendTransactions } from '../status/resendTransactions';
import { openTransaction } from './openTransaction';
import { requestText } from './requestText';
import { type ConfirmDialogType, dialogFor, rowToSelect } from './rowActions';
import type { Table } from './rowState';

/** What the repairs need of the page whose rows they work on. */
interface Page {
  table(): Table;
  changed(): void;
  reload(): Promise<void>;
  reloadSoon(): void;
}

export interface Question {
  readonly type: ConfirmDialogType;
  readonly row: TransactionRow;
  /** The technician has just read why the change was refused. */
  readonly isReasonRead?: boolean;
}
interface ShownError {
  readonly message: string;
  readonly row?: TransactionRow | undefined;
}

const UPLOAD_NOTICE_MS = 2000;

/** What the technician does about the rows of the transaction manager: open, resend, delete, upload, read the error. */
export class TransactionRepairs {
  readonly #page: Page;
  #question: Question | undefined;
  #error: ShownError | undefined;
  #isUploading = false;

  constructor(page: Page) {
    this.#page = page;
  }

  /** The question that is open, and its row. */
  get question(): Question | undefined {
    return this.#question;
  }
  /** What was refused of the row that the question is about, and at first also why; empty where nobody has said so. */
  get refusal(): string {
    const { row, isReasonRead } = this.#question ?? {};
    if (!row?.ResponseErrorMessage) return '';
    // A row of the server's log has no records: there the office's own words name the part.
    const refused = [requestText(row), row.DataMap?.ServiceLine?.ProductNo].filter(Boolean).join(' ');
    return isReasonRead ? refused : `${refused}: ${row.ResponseErrorMessage}`;
  }
  /** The error that is shown, and the row of which it tells, if that can be opened. */
  get error(): ShownError | undefined {
    return this.#error;
  }
  get isUploading(): boolean {
    return this.#isUploading;
  }

  /** Opens the row's form, or asks what to do with a row that has none. */
  open(tapped: TransactionRow): void {
    const row = rowToSelect(tapped);
    const table = this.#page.table();
    ViewTransactionStore.setSelectedTransactionRow(row);
    if (table === 'processed' && !ZelkUtils.isOnline()) return;
    if (row.CanEdit) openTransaction(row);
    else this.#question = { type: dialogFor(row), row: tapped };
    this.#page.changed();
  }
  /** Goes on to the next question about the same row. */
  ask(type: ConfirmDialogType): void {
    this.#question &&= { ...this.#question, type, isReasonRead: true };
    this.#page.changed();
  }
  closeQuestion(): void {
    this.#question = undefined;
    this.#page.changed();
  }
  showError(message: string, row?: TransactionRow): void {
    this.#error = { message, row };
    this.closeQuestion();
  }
  closeError(): void {
    this.#error = undefined;
    this.closeQuestion();
  }

  /** Resends or deletes the row that the question is about. A second tap finds no question. */
  async confirm(): Promise<void> {
    if (!this.#question) return;
    const { type, row } = this.#question;
    this.closeQuestion();
    const { ORREXRequestTableID, ServiceAssignmentID: jobId } = row;
    const requestId = ORREXRequestTableID ?? '';
    if (type === 'RESEND_CONFIRM_DIALOG')
      return this.#queued(await transactions.resendTransaction(requestId, jobId));
    if (!row.ChangeID)
      return this.#queued(
        await transactions.deleteTransaction(requestId, row.Key, row.TransactionType, jobId),
      );
    const outcome = await transactions.deleteCachedTransaction(row);
    if (!outcome.ok) this.showError(outcome.error.message);
    await this.#page.reload();
  }

  /** Hands the waiting changes of these rows' operations to their queues. */
  async upload(rows: readonly TransactionRow[]): Promise<void> {
    if (this.#isUploading || !rows.length || !ZelkUtils.isOnline()) return;
    this.#isUploading = true;
    this.#page.changed();
    sayUploading('', UPLOAD_NOTICE_MS);
    const outcome = await transactions.uploadAllCacheTransactions(rows);
    this.#isUploading = false;
    if (!outcome.ok || outcome.result.length)
      this.showError(text('MessageBox_NotAllUploaded', 'Some changes could not be sent. They are kept.'));
    await this.#page.reload();
  }

  /** Starts the queues again that have stopped on an error. The rows tell what comes of it. */
  async resendStoppedQueues(): Promise<void> {
    await resendTransactions();
    this.#page.reloadSoon();
  }

  /** The row shows its remembered status at once; the server is asked when it has had the time to hear of it. */
  #queued(outcome: Outcome): void {
    if (outcome.ok) this.#page.changed();
    else this.showError(outcome.error.message);
    this.#page.reloadSoon();
  }
}
