import { TransactionStatus, TransactionType } from '../common/constants';
import { IsFeatureEnabled } from '../common/facts/features';
import type { TransactionListPage, TransactionRow } from '../common/records/transactions';
import type { EntityMap, EntityRecord } from '../common/records/uploads';
import { DetailStore } from './DetailStore';
import { readEntityList } from './detail/entityList';
import { endRecreation, recreation } from './detail/recreation';
import { type ActionHandlers, announce } from './handlers';
import { Store } from './Store';

type Page = { result: TransactionListPage; pageNumber: number };
type AgendaIcons = {
  SafetyCheckData: readonly EntityRecord[];
  AssignmentTransactionList: readonly EntityRecord[];
};
type FailedRequest = { ORREXRequestTableID?: string | null; TransactionType?: string | null };

declare module '../common/dispatch/ActionData' {
  interface ActionData {
    FETCH_TRANSACTIONS_DONE: Page;
    FETCH_TRANSACTIONS_FAILED: undefined;
    FETCH_LOCAL_TRANSACTIONS_DONE: Page;
    FETCH_LOCAL_TRANSACTIONS_FAILED: undefined;
    FETCH_CACHED_TRANSACTIONS_COUNT_DONE: { result: { cachedTransactionsCount: number } };
    FETCH_AGENDA_ICON_DATA_DONE: { result: AgendaIcons };
    HAS_FAILED_TIME_REPORT_TRANSACTION_DONE: FailedRequest | null;
    /** Successes carry the id of the server's request, failures the text for the technician. */
    EDIT_TRANSACTION_SUCCESS: string;
    EDIT_TRANSACTION_FAILED: string;
    RESEND_TRANSACTION_SUCCESS: string;
    RESEND_TRANSACTION_FAILED: string;
    DELETE_TRANSACTIONS: unknown;
    DELETE_TRANSACTIONS_SUCCESS: string;
    DELETE_TRANSACTIONS_FAILED: undefined;
    PROCESS_EDIT_TRANSACTION: undefined;
    CONFIRM_RESEND_TRANSACTION: undefined;
    PROCESS_RECREATE_ASSIGNMENT_EDIT_TRANSACTION: undefined;
  }
}

/** What became of a request in this run, until the server's list says the same. */
export interface StatusMark {
  readonly orrexRequestTableId: string;
  readonly requestStatus: string;
}
/** How a check-list result is entered. */
export type CheckListResult = EntityRecord & {
  readonly ResultIdentity: string;
  readonly ResultType: unknown;
  readonly NoOfDecimals: unknown;
};

const LINE = ['ServiceLine', 'ServiceLineAddress', 'ServiceLineText'];
const ORDER = ['ServiceAssignment', 'ServiceAssignmentElement', 'ServiceOrderHead'];
const TABLES: readonly (readonly [tables: readonly string[], ...types: (keyof typeof TransactionType)[]])[] =
  [
    [ORDER, 'AddWorkOrder', 'AddWorkRequest'],
    [['ServiceAssignment', 'ServiceAssignmentElement', 'OperationService'], 'AddOperation'],
    [LINE, 'AddMiscCost', 'ChangeMiscCost', 'AddMaterial', 'ChangeMaterial', 'AddLabor', 'AddTravel'],
    [['ServiceAssignmentElementValue'], 'ChangeInspection'],
    [['EquipmentMeter'], 'AddMeterReading', 'UpdateAssignmentMeter', 'UpdateEquipmentMeter'],
    [['ServiceAssignment'], 'AddServiceReport', 'UpdateServiceReport'],
    [['ServiceRepairNotebook'], 'UpdateServiceRepairNotebook'],
    [['ServiceOrderHead'], 'UpdateMCO'],
    [['PurchaseOrderLine'], 'ChangePOLine'],
    [['DistributionOrderLine'], 'AddDOLine', 'AddPackageLine'],
    [['ServiceAssignmentReportedTime'], 'AddTimeTransaction', 'UpdateTimeTransaction'],
  ];
const isMiscCost = (type: string): boolean =>
  type === TransactionType.AddMiscCost.Value || type === TransactionType.ChangeMiscCost.Value;

/** What the transaction viewer shows: what the server did with the changes sent, and those that still wait. */
class ViewTransactions extends Store {
  /** True: the server's list. False: the changes on this device. */
  isTransactionHistory = true;
  isFetchingViewTransactionData = false;
  pageNumber = 1;
  /** Order number, or order and operation number with "-" between. */
  workOrderTextBoxValue = '';
  statusDropdownValue = '';
  selectedDateValue = '';
  internalOrderNumber = '';
  /** The assignment whose changes are shown; empty for all. */
  selectedPrimaryKey = '';
  cacheTransactionStatuses: readonly StatusMark[] = [];

  #selectedRow: Partial<TransactionRow> = {};
  #checkListResults: readonly CheckListResult[] = [];
  #icons: AgendaIcons = { SafetyCheckData: [], AssignmentTransactionList: [] };
  #failedTimeReport: { hasFailed: boolean; requestId: string | null; type: string | null } = {
    hasFailed: false,
    requestId: null,
    type: null,
  };

  setWorkOrderTextBoxValue(text: string): void {
    this.workOrderTextBoxValue = text;
  }
  setStatusDropdownValue(status: string): void {
    this.statusDropdownValue = status;
  }
  setSelectedDateValue(date: string): void {
    this.selectedDateValue = date;
  }
  setWorkOrderInternalOrderNumber(number: string): void {
    this.internalOrderNumber = number;
  }
  setSelectedPrimaryKey(primaryKey: string): void {
    this.selectedPrimaryKey = primaryKey;
  }
  resetSelectedPrimaryKey(): void {
    this.selectedPrimaryKey = '';
  }
  resetPageNumber(): void {
    this.pageNumber = 1;
  }
  startFetchingViewTransactionData(): void {
    this.isFetchingViewTransactionData = true;
  }
  deleteCacheTransactionStatus(index: number): void {
    this.cacheTransactionStatuses = this.cacheTransactionStatuses.toSpliced(index, 1);
  }

  getSelectedTransactionRow(): Partial<TransactionRow> {
    return this.#selectedRow;
  }
  setSelectedTransactionRow(row: Partial<TransactionRow>): void {
    this.#selectedRow = row;
  }
  getServiceCheckListResultList(): readonly CheckListResult[] {
    return this.#checkListResults;
  }
  setServiceCheckListResultList(results: readonly CheckListResult[]): void {
    this.#checkListResults = results;
  }

  getSafetyCheckInspection(assignmentKey: string): EntityRecord[] {
    return ofAssignment(this.#icons.SafetyCheckData, assignmentKey);
  }
  getFailedTransactionList(assignmentKey: string): EntityRecord[] {
    return ofAssignment(this.#icons.AssignmentTransactionList, assignmentKey);
  }

  checkFailedTimeReportTransaction(): boolean {
    return this.#failedTimeReport.hasFailed;
  }
  getFailedTimeReportTransactionID(): string | null {
    return this.#failedTimeReport.requestId;
  }
  getFailedTimeReportTransactionType(): string | null {
    return this.#failedTimeReport.type;
  }

  /** The tables that a transaction of this type writes, each under its own name. */
  getSelectedEntities(transactionType: string): Record<string, string> {
    const [tables] = TABLES.find(([, ...types]) =>
      types.some((type) => TransactionType[type].Value === transactionType),
    ) ?? [[]];
    const isApart = isMiscCost(transactionType) && IsFeatureEnabled('UseTkw402MiForMiscCost');
    return Object.fromEntries((isApart ? ['ServiceMiscCostLine'] : tables).map((table) => [table, table]));
  }

  get isDeleteAndCreateNewEntities(): boolean {
    return recreation.isNeeded;
  }
  resetIsDeleteAndCreateNewEntities(): void {
    recreation.isNeeded = false;
  }
  get isDeleteAndCreateNewEntitiesConfirmed(): boolean {
    return recreation.isConfirmed;
  }
  setIsDeleteAndCreateNewEntitiesConfirmed(flag: boolean): void {
    recreation.isConfirmed = flag;
  }
  resetIsDeleteAndCreateNewEntitiesConfirmed(): void {
    recreation.isConfirmed = false;
  }
  get newEntities(): EntityMap {
    return recreation.newEntities;
  }
  get editedFieldName(): string {
    return recreation.editedFieldName;
  }
  clearItemsForDeleteAndCreateNewEntities(): void {
    endRecreation();
  }

  /** The viewer is opened anew. */
  clearViewTransactionStore(): void {
    this.workOrderTextBoxValue = '';
    this.statusDropdownValue = '';
    this.selectedDateValue = '';
    this.internalOrderNumber = '';
    this.selectedPrimaryKey = '';
    this.cacheTransactionStatuses = [];
    this.pageNumber = 1;
    this.isTransactionHistory = true;
    this.#checkListResults = [];
    endRecreation();
  }

  protected override readonly handlers: ActionHandlers = {
    FETCH_TRANSACTIONS_DONE: (page) => this.#showPage('FETCH_TRANSACTIONS_DONE', page),
    FETCH_TRANSACTIONS_FAILED: () => this.#showPage('FETCH_TRANSACTIONS_FAILED'),
    FETCH_LOCAL_TRANSACTIONS_DONE: (page) => this.#showPage('FETCH_LOCAL_TRANSACTIONS_DONE', page),
    FETCH_LOCAL_TRANSACTIONS_FAILED: () => this.#showPage('FETCH_LOCAL_TRANSACTIONS_FAILED'),
    FETCH_CACHED_TRANSACTIONS_COUNT_DONE: ({ result }) =>
      this.emitChange({ event: 'FETCH_CACHED_TRANSACTIONS_COUNT_DONE', data: result }),

    EDIT_TRANSACTION_SUCCESS: (id) => this.#mark('EDIT_TRANSACTION_SUCCESS', id, 'corrected'),
    RESEND_TRANSACTION_SUCCESS: (id) => this.#mark('RESEND_TRANSACTION_SUCCESS', id, 'resent'),
    DELETE_TRANSACTIONS_SUCCESS: (id) => this.#mark('DELETE_TRANSACTIONS_SUCCESS', id, 'cancelled'),
    ...announce(this, 'PROCESS_EDIT_TRANSACTION', 'EDIT_TRANSACTION_FAILED'),
    ...announce(this, 'CONFIRM_RESEND_TRANSACTION', 'RESEND_TRANSACTION_FAILED'),
    ...announce(this, 'DELETE_TRANSACTIONS', 'DELETE_TRANSACTIONS_FAILED'),
    ...announce(this, 'PROCESS_RECREATE_ASSIGNMENT_EDIT_TRANSACTION'),
    ...announce(this, 'CREATE_NEW_ENTITIES_FROM_TRANSACTION_FAILED'),
    ...announce(this, 'SAVE_MULTIPLE_ENTITY_FROM_TRANSACTION_DONE'),
    ...announce(this, 'SAVE_MULTIPLE_ENTITY_FROM_TRANSACTION_FAILED'),

    CREATE_NEW_ENTITIES_FROM_TRANSACTION_DONE: ({ entityData }) => {
      const created = readEntityList(entityData, DetailStore.getDialog());
      recreation.newEntities = { ...recreation.newEntities, ...created };
      this.emitChange({ event: 'CREATE_NEW_ENTITIES_FROM_TRANSACTION_DONE', data: [] });
    },
    FETCH_AGENDA_ICON_DATA_DONE: (data) => {
      this.#icons = data.result;
      this.emitChange({ event: 'FETCH_AGENDA_ICON_DATA_DONE', data });
    },
    HAS_FAILED_TIME_REPORT_TRANSACTION_DONE: (answer) => {
      const { ORREXRequestTableID: requestId, TransactionType: type } = answer ?? {};
      this.#failedTimeReport =
        requestId && type
          ? { hasFailed: true, requestId, type }
          : { ...this.#failedTimeReport, hasFailed: false };
      this.emitChange({ event: 'HAS_FAILED_TIME_REPORT_TRANSACTION_DONE', data: answer });
    },
  };

  #showPage(event: string, page?: Page): void {
    this.isFetchingViewTransactionData = false;
    if (page) this.pageNumber = page.pageNumber;
    this.emitChange({ event, data: page?.result ?? [] });
  }
  #mark(event: string, orrexRequestTableId: string, status: keyof typeof TransactionStatus): void {
    const mark = { orrexRequestTableId, requestStatus: TransactionStatus[status].description };
    this.cacheTransactionStatuses = [...this.cacheTransactionStatuses, mark];
    this.emitChange({ event, data: orrexRequestTableId });
  }
}

function ofAssignment(entries: readonly EntityRecord[], assignmentKey: string): EntityRecord[] {
  const key = assignmentKey.toUpperCase();
  return entries.filter(({ ServiceAssignmentID: id }) => String(id ?? '').toUpperCase() === key);
}
export const ViewTransactionStore = new ViewTransactions();
