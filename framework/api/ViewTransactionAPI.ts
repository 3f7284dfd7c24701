import type { TransactionRow } from '../common/records/transactions';
import { BaseDataDbService } from '../services/basedata/BaseDataDbService';
import type { CheckListResult } from '../stores/ViewTransactionStore';
import { discardChanges } from './cancel/discardChanges';
import { fetchAgendaIconData } from './transactions/agendaIcons';
import * as cachedRows from './transactions/cachedRows';
import { getSelectedEntities } from './transactions/correctionRequests';
import * as corrections from './transactions/corrections';
import * as loadForEdit from './transactions/loadForEdit';
import { fetchViewTransactionData } from './transactions/serverRows';
import * as kinds from './transactions/transactionKinds';

/** The server's log of requests and the device's unsent changes, as rows of one form, and the mending of both. */
export const ViewTransactionAPI = {
  ...kinds,
  ...cachedRows,
  ...corrections,
  ...loadForEdit,
  fetchViewTransactionData,
  fetchAgendaIconData,

  /** Deletes the unsent change of a row. Its `Key` will not do: that of a status change is the assignment's. */
  deleteCachedTransaction: ({ ChangeID }: Pick<TransactionRow, 'ChangeID'>): Promise<void> =>
    ChangeID ? discardChanges([ChangeID]) : Promise.reject(new Error('The row is no unsent change')),

  /** Reads how the results of check lists are entered. */
  getServiceCheckListResultList: (): Promise<CheckListResult[]> =>
    BaseDataDbService.query<CheckListResult>(
      'SELECT ResultIdentity, ResultType, NoOfDecimals FROM ServiceCheckListResult',
    ),

  // This app uses nothing of what follows.
  getSelectedEntities,
};
