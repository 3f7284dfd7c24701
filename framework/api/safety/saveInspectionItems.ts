import { LocalCache } from '../../common/cache/LocalCache';
import { mergeEntityMaps } from '../../common/entities/entityMaps';
import type { EntityUpload } from '../../common/records/uploads';
import { LeftPanelLocalStorage } from '../../common/storage/LeftPanelLocalStorage';
import { ParamLocalStorage } from '../../common/storage/ParamLocalStorage';
import { ServiceAssignmentLocalStorage } from '../../common/storage/ServiceAssignmentLocalStorage';
import { settleAll } from '../../common/utils/PromiseUtils';
import { StringUtils } from '../../common/utils/StringUtils';
import { messageOf } from '../../core/messageOf';
import type { ChildList } from '../../stores/detail/ChildLists';
import { InspectionTaskStore, type TaskEdit } from '../../stores/InspectionTaskStore';
import { EntityAPI } from '../EntityAPI';
import { requireComplete } from '../requireComplete';
import { knownRefusals } from '../transactions/failedTransactions';
import { correctValue } from './correctValue';
import { changeOfTask, enteredValue } from './taskChange';
import { recordsOfRow, withEpochTimes } from './taskRows';
import { VALUE } from './tasks';

/** The change of one edited task. It takes along what its row shows, so that it can be read without the list. */
function changeOfItem(edit: TaskEdit, { layout, content }: ChildList): EntityUpload {
  const key = edit.primaryKey;
  const row = content?.FilterRow.find(({ PrimaryKey }) => StringUtils.equalsIgnoreCase(PrimaryKey, key));
  const records = mergeEntityMaps(row && layout && recordsOfRow(withEpochTimes(row, layout), layout), {
    [VALUE]: { ...enteredValue(edit) },
  });
  const assignmentId = ParamLocalStorage.getParentKey();
  const filterGroupId =
    (layout ?? ServiceAssignmentLocalStorage.inspectionTaskLayout.get())?.FilterGroupID ?? '';
  const change = {
    ...changeOfTask(records, { assignmentId, filterGroupId }),
    typed: InspectionTaskStore.typedOf(key),
  };
  // Without its assignment no sync point would ever find the change.
  requireComplete(change, assignmentId);
  return change;
}

/** Saves the values that were edited in a list of inspection tasks. Unless `isKeptOnly`, they are queued at once, and so is what corrects a refused one. */
export async function saveInspectionItems(list: ChildList, isKeptOnly: boolean): Promise<void> {
  const refused = await knownRefusals(LeftPanelLocalStorage.serviceAssignmentData.get());
  async function save(edit: TaskEdit): Promise<void> {
    const change = changeOfItem(edit, list);
    if (await correctValue(change, refused)) return;
    if (isKeptOnly) await LocalCache.upsertEntityAndMergeEntityMap(change);
    else await EntityAPI.updateInspectionEntityOnly(change, true);
  }
  const written = new Set<TaskEdit>();
  const next = () => InspectionTaskStore.getUnwrittenEdits(written);
  // The store is asked anew each time: what is typed during the save is saved with it.
  for (let edits = next(); edits.length; edits = next()) {
    const invalid = edits.find(({ error }) => error);
    if (invalid) throw new Error(messageOf(invalid.error));
    await settleAll(edits.map(save));
    for (const edit of edits) written.add(edit);
  }
}
