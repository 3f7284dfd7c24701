import { EntityActionCreator } from 'tavrin-common/actions/EntityActionCreator';
import { RowLinks } from 'tavrin-common/common/constants';
import { mergeOnlyExistingPropertiesOfReferenceMap } from 'tavrin-common/common/entities/entityMaps';
import { DetailStore } from 'tavrin-common/stores/DetailStore';
import type { DetailRoute } from '../base/navigation/detailRoute';

/** The `InternalStatus` by which the assignment's form shows the one tab that is filled in for several assignments. */
const BATCH_STATUSES: Readonly<Partial<Record<string, number>>> = {
  [RowLinks.multipleServiceErrorReportUpdate]: 4,
  [RowLinks.multipleInspectionTaskReportUpdate]: 5,
};

export const isBatch = ({ rowLink = '' }: DetailRoute): boolean => rowLink in BATCH_STATUSES;

/** Hands the record to the form once more, with the status that picks a batch's tab. False: it needs none, or has it. */
export function showBatchTab({ rowLink = '' }: DetailRoute): boolean {
  const InternalStatus = BATCH_STATUSES[rowLink];
  const loaded = DetailStore.getEntities();
  const present = loaded.ServiceAssignment?.InternalStatus;
  if (InternalStatus === undefined || present === undefined || present === InternalStatus) return false;
  const override = { ServiceAssignment: { InternalStatus }, ServiceAssignmentElement: { Status: null } };
  EntityActionCreator.fetchAllEntityDone(
    mergeOnlyExistingPropertiesOfReferenceMap(loaded, override),
    DetailStore.getCacheStatus(),
    null,
    DetailStore.getReading(),
  );
  return true;
}
