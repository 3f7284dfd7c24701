import { saveInspectionItems } from '../api/safety/saveInspectionItems';
import type { ActionData } from '../common/dispatch/ActionData';
import { dispatch } from '../common/dispatch/CommonDispatcher';
import { BaseDataDbService } from '../services/basedata/BaseDataDbService';
import { DetailStore } from '../stores/DetailStore';
import type { ChildList } from '../stores/detail/ChildLists';
import { InspectionTaskStore } from '../stores/InspectionTaskStore';
import { announce, type Outcome } from './announce';

const listBeingEdited = (): ChildList =>
  DetailStore.getChildFilterLayoutAndContent(DetailStore.getServiceAssignmentFilterGroupId() ?? '') ?? {};

/** Edits and saves the inspection tasks in an assignment's list. `InspectionTaskStore` holds the edits. */
export const InspectionTaskActionCreator = {
  fetchUnitOfMeasures: (codeGroupId: string) =>
    announce(
      'InspectionTaskActionCreator - fetchUnitOfMeasures',
      async () => Object.values(await BaseDataDbService.fetchCodeGroupsFromDb([codeGroupId])).flat(),
      (units) => dispatch('FETCH_UNIT_OF_MEASURE_DATA_FROM_DB_DONE', units),
      (error) => dispatch('FETCH_UNIT_OF_MEASURE_DATA_FROM_DB_FAILED', { error }),
    ),
  /** Loads the values from which the technician chooses for a task with that result. */
  fetchCheckListResultValues: (checkListResultId: string) =>
    announce(
      'InspectionTaskActionCreator - fetchCheckListResultValues',
      () => BaseDataDbService.fetchCheckListResultValue([checkListResultId]),
      (values) => dispatch('FETCH_CHECK_LIST_RESULT_VALUES_DONE', values),
    ),

  onInspectionItemChanged: (edit: ActionData['ON_INSPECTION_ITEM_CHANGED']): void =>
    dispatch('ON_INSPECTION_ITEM_CHANGED', edit),
  onInspectionCheckListValueSelected: (choice: ActionData['ON_CHECK_LIST_VALUE_SELECTED']): void =>
    dispatch('ON_CHECK_LIST_VALUE_SELECTED', choice),
  /** Drops what was entered and not saved. */
  removeUpdatedInspectionValues: (): void => dispatch('ON_UPDATE_CHECK_LIST_CANCELLED'),

  /**
   * Saves the edited values: with `isKeptOnly` for the next sync point, otherwise to be sent at once. The edits stay in
   * the store unless all of them are saved; while one is invalid, none is.
   */
  async saveInspectionItems(isKeptOnly = false, list: ChildList = listBeingEdited()): Promise<Outcome> {
    if (InspectionTaskStore.getError()) {
      dispatch('HAS_INVALID_VALUE');
      return { ok: false, error: new Error('HAS_INVALID_VALUE') };
    }
    return announce(
      'InspectionTaskActionCreator - saveInspectionItems',
      () => saveInspectionItems(list, isKeptOnly),
      () => {
        InspectionTaskStore.clearChangedInspectionItems();
        dispatch('UPDATING_INSPECTION_ITEMS_DONE');
      },
    );
  },
};
