// What Back and the form's Cancel do, and what they ask first.
import { getSelectedEntities } from 'tavrin-common/api/transactions/correctionRequests';
import { TableIDs } from 'tavrin-common/common/constants';
import { DetailStore } from 'tavrin-common/stores/DetailStore';
import { flushChanges } from 'tavrin-common/ui/kit/fields/useDelayedChange';
import { askToDiscard } from '../base/dialogs/discard';
import { hasUnsavedValues } from '../base/state/unsavedEntries';
import { isAutoEdit } from './editMode';
import { isNew, type OpenRecord, showsEditableList, transactionTypeOf } from './OpenRecord';
import { mayDropEditedRows } from './save/edits';

const LEFT_BY_CANCEL: readonly string[] = [TableIDs.Opportunity, TableIDs.ServiceAssignmentReportedTime];

/** Says what the form's Cancel does: it ends the edit of a record that can also be read, and leaves any other. */
export function backAction(record: OpenRecord): 'cancelEdit' | 'leave' {
  const { route, view, isEditMode } = record;
  if (route.isFromTransaction || isAutoEdit(route) || LEFT_BY_CANCEL.includes(route.mainTableId))
    return 'leave';
  const hasEntries = !view.areFieldsReadOnly || view.list === 'inspection';
  return isEditMode && (showsEditableList(record) || (hasEntries && !isNew(record))) ? 'cancelEdit' : 'leave';
}

/** Whether leaving would lose edits. In a transaction only those of the records that it sends count. */
function wouldLoseValues(record: OpenRecord): boolean {
  if (record.route.isFromTransaction)
    return DetailStore.isEntitiesChanged(getSelectedEntities(transactionTypeOf(record)));
  return hasUnsavedValues();
}

/** Asks whether what was entered may be dropped. True at once when nothing was. */
export async function mayDropEntries(record: OpenRecord | undefined): Promise<boolean> {
  if (!record?.isEditMode) return true;
  flushChanges();
  return wouldLoseValues(record) ? askToDiscard() : mayDropEditedRows();
}
