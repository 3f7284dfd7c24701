import { makesNewWork } from 'tavrin-common/common/constants/sync';
import { isReceivedInParts, OF_RECEIPT } from 'tavrin-common/common/entities/receipt';
import { isAccepted } from 'tavrin-common/common/entities/standing';
import { isOrdered } from 'tavrin-common/common/validation/awaitedMaterial';
import type { Clock } from '../clock';
import { DemoTableIDs } from '../data/tables';
import type { Store } from '../store/Store';
import type { Fields, StoredRecord } from '../store/Table';
import { approve, refuse, remove, takeBack, takeOver } from './backOfficeWork';
import { asksForRemoval, type Change, REMOVAL, requestType } from './requestType';

export const requestStatus = {
  created: 1,
  sent: 2,
  completed: 3,
  failed: 4,
  resent: 5,
  cancelled: 6,
  pending: 7,
  corrected: 8,
} as const;

/** Whether the log only keeps that the request was refused once: its change was sent again since. */
export const isMended = ({ RequestStatus }: Fields): boolean =>
  RequestStatus === requestStatus.resent || RequestStatus === requestStatus.corrected;

const quantities = ['Qty', 'UsedQty', 'ReportQuantity', 'LaborRunTimeHrs', 'TravelTimeHrs'];
const approvalMs = 60_000;

/** The back office refuses any quantity of 13, so that people can try how the app copes with a refusal. */
const complaint = (record: StoredRecord): string | undefined =>
  quantities.some((name) => Number(record[name]) === 13)
    ? 'The office takes no quantity of 13. Enter another one.'
    : undefined;

/**
 * The back office also refuses, the first time it is asked, to delete material that the warehouse issues. What has no number
 * yet, or is being bought, is on no pick list.
 */
const complaintAboutRemoval = ({ table, part, record }: Change): string | undefined =>
  table === 'ServiceLine' &&
  part === REMOVAL &&
  Number(record.IssueMethod) === 1 &&
  !isOrdered(record) &&
  Number(record.ServiceLineNumber) > 0
    ? `The warehouse was picking ${record.ProductNo}. Delete it once more.`
    : undefined;

/**
 * Behind the core server stands a second system. It hears of most changes once their transaction is completed, and
 * may still refuse them: each has a row in the request log, which people can correct, send again or give up.
 */
export class BackOffice {
  readonly #store: Store;
  readonly #clock: Clock;
  readonly #newId: () => string;
  /** What refused changes have overwritten, by the keys of the records: these as they were booked, and as they were left. */
  readonly #overwritten = new Map<string, { readonly booked: Fields; left: Fields }>();
  /** What each request about received goods says, by its key. */
  readonly #receipts = new Map<string, Fields>();

  constructor(store: Store, clock: Clock, newId: () => string) {
    this.#store = store;
    this.#clock = clock;
    this.#newId = newId;
  }

  get log() {
    return this.#store.table('ORREXRequestTable');
  }

  /** The requests that a user sees: his own, and those of his elements. */
  requestsOf({ PrimaryKey: user }: StoredRecord): readonly StoredRecord[] {
    const elements = this.#store.table('ServiceAssignmentElement');
    return this.log
      .all()
      .filter(({ ElementID, CRMUserID }) => [CRMUserID, elements.get(ElementID)?.CRMUserID].includes(user));
  }

  /** The last request about a record, without what is only kept of refusals. */
  lastOf({ PrimaryKey }: StoredRecord): StoredRecord | undefined {
    return this.log.where({ Key: PrimaryKey }).findLast((request) => !isMended(request));
  }

  /** Gives the record that a request is about, as that says it. */
  dataOf({ PrimaryKey, TableID, Key }: StoredRecord): Fields {
    return { ...this.#store.find(String(TableID))?.get(Key), ...this.#receipts.get(PrimaryKey) };
  }

  /** Whether the record's removal was refused, and nobody has done anything about that yet. */
  keeps(record: StoredRecord): boolean {
    const last = this.lastOf(record);
    return last?.RequestStatus === requestStatus.failed && asksForRemoval(last);
  }

  /**
   * Logs a change and decides on it. It is stored already, but for a removal: a record goes once the back office agrees.
   * `refusal` is a refusal that a test has ordered.
   */
  hear(change: Change, refusal?: string): void {
    const type = requestType(change);
    if (type === undefined) return;
    const { table, record, by } = change;
    const isFirst = !this.log.where({ Key: record.PrimaryKey, TransactionType: type }).length;
    const element = table === 'ServiceAssignmentElement' ? record : this.#elementOf(change);
    const request = this.log.save({
      PrimaryKey: this.#newId(),
      TransactionType: type,
      TableID: DemoTableIDs[table as keyof typeof DemoTableIDs],
      Key: record.PrimaryKey,
      ServiceAssignmentID: table === 'ServiceAssignment' ? record.PrimaryKey : element?.ServiceAssignmentID,
      ElementID: element?.PrimaryKey,
      ElementStatus: table === 'ServiceAssignmentElement' ? record.Status : undefined,
      CRMUserID: by,
    });
    this.#remember(change);
    this.#decide(request, refusal ?? (isFirst ? complaintAboutRemoval(change) : undefined));
  }

  /** Notes what a change has overwritten. It counts again when the change is refused and given up. */
  #remember({ table, before, record }: Change): void {
    if (before && isAccepted(table, before))
      this.#overwritten.set(record.PrimaryKey, { booked: this.#asBooked(before), left: record });
  }

  /** Gives a record without what refused changes have left in it. What the office has changed since stays. */
  #asBooked(record: StoredRecord): StoredRecord {
    const { booked = {}, left = {} } = this.#overwritten.get(record.PrimaryKey) ?? {};
    const refused = Object.entries(booked).filter(([column]) => record[column] === left[column]);
    return { ...record, ...Object.fromEntries(refused) };
  }

  /**
   * Asks again, after a correction or as it was: the log has the request at the time at which it came last, and keeps beside it
   * that it was refused before, and what was done about that.
   */
  retry(request: StoredRecord, how: 'resent' | 'corrected'): void {
    if (request.RequestStatus === requestStatus.failed)
      this.log.save({ ...request, PrimaryKey: this.#newId(), RequestStatus: requestStatus[how] });
    const overwritten = this.#overwritten.get(String(request.Key));
    if (overwritten && how === 'corrected') overwritten.left = this.dataOf(request);
    const receipt = how === 'resent' && this.#receipts.get(request.PrimaryKey);
    if (receipt)
      this.#store.find(String(request.TableID))?.save({ ...receipt, PrimaryKey: String(request.Key) });
    this.#decide(request);
  }

  /** Gives a request up. What the office has refused of a record is then again as the office has it. */
  cancel(request: StoredRecord): void {
    const table = this.#store.find(String(request.TableID));
    const record = table?.get(request.Key);
    if (table && record && request.RequestStatus === requestStatus.failed) {
      table.save(this.#asBooked(record));
      this.#overwritten.delete(record.PrimaryKey);
      takeBack(this.#store, table, record);
      if (makesNewWork(String(request.TransactionType))) table.remove(record.PrimaryKey); // nobody's work
    }
    this.log.save({ PrimaryKey: request.PrimaryKey, RequestStatus: requestStatus.cancelled });
  }

  #decide(request: StoredRecord, ordered?: string): void {
    const table = this.#store.find(String(request.TableID));
    const record = table?.get(request.Key);
    if (table && record && isReceivedInParts(table.definition.name))
      this.#receipts.set(
        request.PrimaryKey,
        Object.fromEntries(OF_RECEIPT.map((column) => [column, record[column]])),
      );
    const isRemoval = asksForRemoval(request);
    const refusal = ordered ?? (record && !isRemoval ? complaint(record) : undefined);
    this.log.save({
      PrimaryKey: request.PrimaryKey,
      CreateDATE: this.#clock.now(),
      RequestStatus: refusal ? requestStatus.failed : requestStatus.completed,
      ResponseErrorMessage: refusal ?? '',
    });
    if (!table || !record) return;
    if (refusal) {
      refuse(this.#store, table, record);
      return;
    }
    this.#overwritten.delete(record.PrimaryKey);
    if (isRemoval) {
      remove(this.#store, table, record);
      return;
    }
    takeOver(this.#store, table, record);
    void this.#clock.wait(approvalMs).then(() => approve(this.#store, table, record.PrimaryKey));
  }

  #elementOf({ record, assignmentId }: Change): StoredRecord | undefined {
    const elements = this.#store.table('ServiceAssignmentElement');
    if (record.ServiceAssignmentElementID) return elements.get(record.ServiceAssignmentElementID);
    const assignment = record.ServiceAssignmentID ?? assignmentId ?? record.PrimaryKey;
    return elements.where({ ServiceAssignmentID: assignment })[0];
  }
}
