import { TableIDs } from 'tavrin-common/common/constants';
import { getValueFromFilterRow } from 'tavrin-common/common/lists/rowValues';
import type { FilterContentResponse, FilterLayoutResponse } from 'tavrin-common/common/records/lists';
import type { ColumnName } from 'tavrin-common/common/records/tables';
import type { EntityRecord } from 'tavrin-common/common/records/uploads';
import { LeftPanelLocalStorage } from 'tavrin-common/common/storage/LeftPanelLocalStorage';
import { type AppActionHandlers, BaseStore } from '../../base/dispatch/BaseStore';

/** The cards of the left panel. */
export const LeftPanelSelectMode = { serviceAssignment: 0, customer: 1, contact: 2, equipment: 3 } as const;
export type LeftPanelSelectMode = (typeof LeftPanelSelectMode)[keyof typeof LeftPanelSelectMode];

/** The record that each card stands for: its table, and the row's column with its key. */
const CARDS: Readonly<Record<number, readonly [mainTableId: string, keyColumn: ColumnName]>> = {
  [LeftPanelSelectMode.serviceAssignment]: [
    TableIDs.ServiceAssignment,
    'ServiceAssignment.ServiceAssignmentID',
  ],
  [LeftPanelSelectMode.customer]: [TableIDs.Account, 'ServiceOrderHead.AccountID'],
  [LeftPanelSelectMode.contact]: [TableIDs.Contact, 'ServiceOrderHead.ContactID'],
  [LeftPanelSelectMode.equipment]: [TableIDs.Equipment, 'ServiceAssignment.EquipmentID'],
};

/** The codes that a row shows: as a list, or by the id of their group. */
export type PanelCodes = readonly EntityRecord[] | Readonly<Record<string, readonly EntityRecord[]>>;
interface PanelFilter {
  readonly filterGroupId: string;
  readonly layout: FilterLayoutResponse;
  readonly content: FilterContentResponse | null;
  readonly codeGroups: PanelCodes | null;
}

declare module '../../base/dispatch/AppActionData' {
  interface AppActionData {
    FETCH_CHILD_FILTER_LAYOUT_AND_CONTENT_WITH_ENTITYID_DONE: PanelFilter & { isStillThere: () => boolean };
    FETCH_CHILD_FILTER_LAYOUT_AND_CONTENT_WITH_ENTITYID_FAILED: { error: unknown };
    FETCH_CHILD_FILTER_CONTENT_WITH_ENTITYID_DONE: Pick<PanelFilter, 'filterGroupId' | 'content'>;
    FETCH_CHILD_FILTER_CONTENT_WITH_ENTITYID_FAILED: { error: unknown };
    SET_LEFT_PANEL_SELECT_MODE: { selectedMode: LeftPanelSelectMode };
  }
}

/** The list row that the left panel shows. Its summary and the chosen card are in `LeftPanelLocalStorage`. */
class LeftPanel extends BaseStore {
  readonly #state = this.hold(() => ({ filter: {} as Partial<PanelFilter> }));

  clearStore(): void {
    this.#state.reset();
  }

  getSelectMode(): number {
    return LeftPanelLocalStorage.selectMode.get();
  }
  getLayout() {
    return this.#state.filter.layout;
  }
  getContent() {
    return this.#state.filter.content;
  }

  getServiceAssignmentElementId(): string | null {
    return this.#key('ServiceAssignmentElement.ServiceAssignmentElementID');
  }
  /** The record that the chosen card stands for; null unless the row is an assignment. */
  getLeftPanelSelectedIdAndTableId(): { primaryKey: string | null; mainTableId: string } | null {
    const card = CARDS[this.getSelectMode()];
    const isAssignment = this.getLayout()?.MainTableID.toUpperCase() === TableIDs.ServiceAssignment;
    if (!card || !isAssignment || !this.#row()) return null;
    const [mainTableId, keyColumn] = card;
    return { primaryKey: this.#key(keyColumn), mainTableId };
  }

  #row() {
    return this.getContent()?.FilterRow[0];
  }
  #cell(column: ColumnName): unknown {
    return getValueFromFilterRow(this.getLayout(), this.#row(), column);
  }
  #key(column: ColumnName): string | null {
    const key = this.#cell(column);
    return key === null ? null : String(key);
  }
  #show(filter: Partial<PanelFilter>): void {
    this.#state.set({ filter });
    this.emitChange();
  }

  protected override readonly handlers: AppActionHandlers = {
    DETAIL_LEFT: () => this.clearStore(),
    // A record that is added has no row of its own, and keeps the panel of the one that it is added to.
    GO_TO_DETAIL: ({ from, row }) => {
      if (from === 'list' || row) this.clearStore();
    },
    FETCH_CHILD_FILTER_LAYOUT_AND_CONTENT_WITH_ENTITYID_DONE: ({ isStillThere, ...filter }) => {
      if (isStillThere()) this.#show(filter);
    },
    FETCH_CHILD_FILTER_CONTENT_WITH_ENTITYID_DONE: (rows) => this.#show({ ...this.#state.filter, ...rows }),
    FETCH_CHILD_FILTER_LAYOUT_AND_CONTENT_WITH_ENTITYID_FAILED: () => this.emitChange(),
    FETCH_CHILD_FILTER_CONTENT_WITH_ENTITYID_FAILED: () => this.emitChange(),
    SET_LEFT_PANEL_SELECT_MODE: () => this.emitChange(),
  };

  // This app uses nothing of what follows.
  getFilterGroupId() {
    return this.#state.filter.filterGroupId;
  }
  getCodeGroups() {
    return this.#state.filter.codeGroups;
  }
  getRequestStatusAndTransactionId(): { requestStatus: unknown; transactionId: string | null } | null {
    if (!this.#row()) return null;
    return {
      requestStatus: this.#cell('ORREXRequestTable.RequestStatus'),
      transactionId: this.#key('ORREXRequestTable.ORREXRequestTableID'),
    };
  }
}
export const LeftPanelStore = new LeftPanel();
