// The beginning of an edit, and its end without a save.
import { InspectionTaskActionCreator } from 'tavrin-common/actions/InspectionTaskActionCreator';
import { IsFeatureEnabled } from 'tavrin-common/common/facts/features';
import { StringUtils } from 'tavrin-common/common/utils/StringUtils';
import { DetailStore } from 'tavrin-common/stores/DetailStore';
import { EditableFilterStore } from 'tavrin-common/stores/EditableFilterStore';
import { InspectionTaskStore } from 'tavrin-common/stores/InspectionTaskStore';
import { text } from 'tavrin-common/ui/kit/text';
import { ask } from '../../base/dialogs/ask';
import { type OpenRecord, showsEditableList } from '../OpenRecord';

function dropEntries(): void {
  if (Object.keys(InspectionTaskStore.getChangedInspectionItems()).length)
    InspectionTaskActionCreator.removeUpdatedInspectionValues();
  EditableFilterStore.clearEditedItems();
  DetailStore.clearDeltaEntityValueMap();
}

/** Begins an edit from what is saved. The form's triggers may propose a text for the repair notes. */
export function beginEdit(record: OpenRecord): void {
  dropEntries();
  const isReport =
    record.table === 'ServiceAssignment' && record.view.hasNotebookField && !showsEditableList(record);
  if (isReport && IsFeatureEnabled('DefaultServiceErrorReportText')) DetailStore.reEvalTrigger('onload');
  DetailStore.setIsEditMode(true);
}

/** Ends the edit and drops all that is not saved: fields, rows and inspection values. It asks nothing. */
export function discardEdits(): void {
  dropEntries();
  DetailStore.setIsEditMode(false);
}

/** Asks whether what was typed into a list's rows may be dropped, naming each row. True at once when there is none. */
export async function mayDropEditedRows(): Promise<boolean> {
  const rows = Object.values(EditableFilterStore.getEditedItems())
    // What a list proposes by itself is nobody's entry.
    .filter(({ typedTexts }) => Object.values(typedTexts).some((typed) => typed !== undefined))
    .map(({ lineNumber, productNumber }) =>
      [lineNumber, productNumber].filter((part) => !StringUtils.isNullOrEmptyOrNULLString(part)).join('|'),
    );
  if (!rows.length) return true;
  const answer = await ask({
    message: text('MessageBox_UnsavedLineChangesConfirmation'),
    details: rows.join(','),
    yes: text('Flag_Yes'),
    no: text('Flag_No'),
  });
  return answer === true;
}
