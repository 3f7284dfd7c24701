import { LocalCache } from '../../common/cache/LocalCache';
import { mergeEntityMaps } from '../../common/entities/entityMaps';
import type { EntityUpload } from '../../common/records/uploads';
import { LeftPanelLocalStorage } from '../../common/storage/LeftPanelLocalStorage';
import { ParamLocalStorage } from '../../common/storage/ParamLocalStorage';
import { ServiceAssignmentLocalStorage } from '../../common/storage/ServiceAssignmentLocalStorage';
import { settleAll } from '../../common/utils/PromiseUtils';
import { StringUtils } from '../../common/utils/StringUtils';
import type { ChildList } from '../../stores/detail/ChildLists';
import { InspectionTaskStore } from '../../stores/InspectionTaskStore';
import { EntityAPI } from '../EntityAPI';
import { requireComplete } from '../requireComplete';
import { correctedBy, editTransaction } from '../transactions/corrections';
import { knownRefusals } from '../transactions/failedTransactions';
import { changeOfTask } from './taskChange';
import { recordsOfRow, withEpochTimes } from './taskRows';
import { VALUE } from './tasks';

/** The change of one edited task. It takes along what its row shows, so that it can be read without the list. */
function changeOfItem(key: string, value: unknown, { layout, content }: ChildList): EntityUpload {
  const row = content?.FilterRow.find(({ PrimaryKey }) => StringUtils.equalsIgnoreCase(PrimaryKey, key));
  const records = mergeEntityMaps(row && layout && recordsOfRow(withEpochTimes(row, layout), layout), {
    [VALUE]: {
      PrimaryKey: key,
      ReportedValue: value,
      ServiceAssignmentElementID: InspectionTaskStore.getServiceAssignmentElementID()[key],
      ResultIdentity: InspectionTaskStore.getServiceAssignmentResultIdentity()[key],
      SequenceNumber: InspectionTaskStore.getServiceAssignmentElementSequenceNumber()[key],
    },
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
  const edited = Object.entries(InspectionTaskStore.getChangedInspectionItems());
  const changes = edited.map(([key, value]) => changeOfItem(key, value, list));
  const refused = await knownRefusals(LeftPanelLocalStorage.serviceAssignmentData.get());
  await settleAll<unknown>(
    changes.map((change) => {
      const own = refused.filter(({ key }) => StringUtils.equalsIgnoreCase(key, change.entityId));
      const request = correctedBy(change, own);
      if (request) return editTransaction(request.id, request.type, change, undefined, request.overtaken);
      return isKeptOnly
        ? LocalCache.upsertEntityAndMergeEntityMap(change)
        : EntityAPI.updateInspectionEntityOnly(change, true);
    }),
  );
}
