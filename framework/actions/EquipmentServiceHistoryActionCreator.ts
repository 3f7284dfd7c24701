/*
 * Loads the service history of a piece of equipment for the stores and passes on how it is sorted
 * and searched. `showKeptList` can show the device's copy while `listByEquipmentID` asks the
 * server; both announce the same success action and share `lists`, so a read that was overtaken
 * does not replace a newer one. The error report is read outside that order.
 */
import { dispatch } from '../common/dispatch/CommonDispatcher';
import { EquipmentServiceHistoryService } from '../services/EquipmentServiceHistoryService';
import { announce } from './announce';
import { LatestReads } from './LatestReads';

const lists = new LatestReads();

/** The earlier work on a piece of equipment. */
export const EquipmentServiceHistoryActionCreator = {
  listByEquipmentID: (equipmentId: string) =>
    lists.announce({
      what: 'EquipmentServiceHistoryActionCreator - listByEquipmentID',
      // An undefined result would not be announced at all; null lets the stores learn that the
      // answer was empty.
      work: async () => (await EquipmentServiceHistoryService.listByEquipmentID(equipmentId)) ?? null,
      done: (list) => dispatch('LIST_BY_EQUIPMENTID_SUCCESS', list),
      failed: () => dispatch('LIST_BY_EQUIPMENTID_FAILED'),
    }),
  /** Shows what the device has of that list, while the server is still to be asked. */
  showKeptList: (equipmentId: string) =>
    lists.announce({
      what: 'EquipmentServiceHistoryActionCreator - showKeptList',
      // A missing copy is no failure here: undefined keeps the read silent.
      work: () =>
        EquipmentServiceHistoryService.listByEquipmentID(equipmentId, 'ONLY_FROM_CACHE').catch(
          () => undefined,
        ),
      done: (list) => dispatch('LIST_BY_EQUIPMENTID_SUCCESS', list),
      failed: () => undefined,
    }),
  fetchServiceErrorReport: (referenceOrderNumber: string, referenceOrderLine: string | number) =>
    announce(
      'EquipmentServiceHistoryActionCreator - fetchServiceErrorReport',
      () => EquipmentServiceHistoryService.fetchServiceErrorReport(referenceOrderNumber, referenceOrderLine),
      (report) => dispatch('SERVICE_ERROR_REPORT_SUCCESS', report),
      () => dispatch('SERVICE_ERROR_REPORT_FAILED'),
    ),
  sortList: (isDescending: boolean): void => dispatch('SORT_LIST', isDescending),
  searchList: (text?: string | null): void => dispatch('SEARCH_LIST', text ?? ''),
};
