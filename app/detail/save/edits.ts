// The beginning of an edit, and its end without a save.
import { DateUtils } from 'tavrin-common/common/dates/DateUtils';
import { convertIfColumnNameIsPrimaryKey, splitColumnName } from 'tavrin-common/common/entities/entityMaps';
import { IsFeatureEnabled } from 'tavrin-common/common/facts/features';
import { oneAtATime } from 'tavrin-common/common/utils/oneAtATime';
import { StringUtils } from 'tavrin-common/common/utils/StringUtils';
import { base64 } from 'tavrin-common/core/codec/base64';
import { DetailStore } from 'tavrin-common/stores/DetailStore';
import { EditableFilterStore, isTypedInto } from 'tavrin-common/stores/EditableFilterStore';
import { InspectionTaskStore } from 'tavrin-common/stores/InspectionTaskStore';
import { fieldsOf } from 'tavrin-common/ui/detail/form/fieldDescriptor';
import { text } from 'tavrin-common/ui/kit/text';
import { tell } from '../../base/dialogs/ask';
import { askToDiscard } from '../../base/dialogs/discard';
import { dropEntries } from '../../base/state/unsavedEntries';
import { statusFacts } from '../assignment/statusFacts';
import { type OpenRecord, showsEditableList } from '../OpenRecord';

/** When the work of a service report was done. */
export const WORK_DONE = 'ServiceAssignment.EquipmentReadyDATE';

const isReport = (record: OpenRecord): boolean =>
  record.table === 'ServiceAssignment' && record.view.hasNotebookField && !showsEditableList(record);

/** Gives the time at which the open job's work was finished; undefined before that. */
function finishOf({ route, summary, row: list }: OpenRecord): number | undefined {
  const { status, lastChangeStatusDate } = statusFacts(route, { summary, list });
  return status === 'WorkCompleted' ? lastChangeStatusDate : undefined;
}

/**
 * Proposes the end of the work where the form asks when that was done, and the present time before it. As long as nobody has
 * entered it, it is no entry.
 */
export function proposeWorkDone(record: OpenRecord): void {
  if (!isReport(record)) return;
  const field = fieldsOf(DetailStore.getDialog()?.groups.group ?? []).find(
    ({ columnName }) => columnName === WORK_DONE,
  );
  if (field && !field.isReadonly && !DetailStore.getFieldValue(...splitColumnName(WORK_DONE)))
    DetailStore.propose({ [WORK_DONE]: finishOf(record) ?? DateUtils.nowToEpochTimeZeroSec() });
}

/** Begins an edit. What the form has given by itself is worked out anew, and may propose a text for the repair notes. */
export function beginEdit(record: OpenRecord): void {
  DetailStore.clearGivenValues();
  if (isReport(record) && IsFeatureEnabled('DefaultServiceErrorReportText'))
    DetailStore.reEvalTrigger('onload');
  DetailStore.setIsEditMode(true);
  proposeWorkDone(record);
}

/** Ends the edit and drops all that is not saved: fields, rows and inspection values. It asks nothing. */
export function discardEdits(): void {
  dropEntries();
  DetailStore.setIsEditMode(false);
}

const isDate = (column: string): boolean => /DATE$/.test(column);

/** The fields into which something was typed, each with its text if that is what the technician has typed. */
function typedFields(): string[] {
  const typed = DetailStore.getTypedValues();
  return fieldsOf(DetailStore.getDialog()?.groups.group ?? []).flatMap(
    ({ columnName, label, codeGroupId, fieldType }) => {
      const key = convertIfColumnNameIsPrimaryKey(columnName);
      if (!Object.hasOwn(typed, key)) return [];
      const value = String(typed[key] ?? '');
      const isText = !codeGroupId && !isDate(key) && !StringUtils.isGUID(value);
      return isText ? `${label}: ${fieldType === 'NotebookControl' ? base64.read(value) : value}` : label;
    },
  );
}

/** The rows of a list into which something was typed. */
const typedRows = (): string[] =>
  Object.values(EditableFilterStore.getEditedItems())
    .filter(isTypedInto)
    .map(({ name = '' }) => name);

const tellOnce = oneAtATime<void>(undefined);

/**
 * Goes on with the edit of a record into which something was typed before the app was ended, or another form was opened
 * over this one. `begin` begins it; without that the record may no longer be changed, and the technician hears what is lost.
 */
export function resumeEdit(begin: (() => void) | undefined): void {
  const lists = DetailStore.getListsWithEntries();
  if (DetailStore.isEditMode() || !(DetailStore.isEntitiesChanged() || lists.length)) return;
  if (begin) begin();
  else void tellOnce(tellOfLostEntries);
}
async function tellOfLostEntries(): Promise<void> {
  const results = Object.values(InspectionTaskStore.getChangedInspectionItems());
  // A field may stand on several tabs.
  const lost = new Set([...typedFields(), ...typedRows(), ...results]);
  const message = 'This can no longer be changed. What was typed is not saved: {0}';
  const keyOf = () => DetailStore.getMainTableEntity()?.PrimaryKey;
  const key = keyOf();
  await tell(text('MessageBox_EntriesRefused', message, [...lost].join(', ')));
  // Another record may have come under the notice.
  if (keyOf() === key) discardEdits();
}

/** Asks whether what was typed into a list's rows may be dropped, naming each row. True at once when there is none. */
export async function mayDropEditedRows(): Promise<boolean> {
  const rows = typedRows();
  return !rows.length || askToDiscard(text('MessageBox_UnsavedLineChangesConfirmation'), rows.join(', '));
}
