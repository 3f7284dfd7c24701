/*
 * Tests status and version columns of the given records against a short table of rules and answers
 * with the names of the columns whose rule applies. mergeRow passes the server's values and leaves
 * the cells of those columns as they are.
 */
import { OperationStatus, StatusType } from '../constants';
import { IsFeatureEnabled } from '../facts/features';
import type { EntityMap } from '../records/uploads';
import { ParseUtils } from '../utils/ParseUtils';

export type IgnoreMode = 'ENTITY_UPLOAD' | 'STATUS_UPDATES';

/** The fields ("Table.Column") in which the server's record counts, whatever was changed on the device. */
export function getIgnoreEntityFieldList(entities: EntityMap, mode: IgnoreMode): string[] {
  const is = (table: string, column: string, value: number): boolean =>
    ParseUtils.parseWithDefault(entities[table]?.[column], undefined) === value;
  const isUpload = mode === 'ENTITY_UPLOAD';
  const isCompletedByServer =
    IsFeatureEnabled('SyncCompletedStatusFromK8') &&
    is('ServiceAssignmentElement', 'Status', StatusType.WorkApprovedByCustomer);

  // The rules are independent, so several fields can come out at once. With STATUS_UPDATES the
  // first four drop out, and just the last one can still name a field.
  const rules: readonly (readonly [isIgnored: boolean, field: string])[] = [
    [
      isUpload && is('ServiceAssignment', 'Status', OperationStatus.CancelledNotification),
      'ServiceAssignment.Status',
    ],
    [
      isUpload && is('ServiceAssignmentElement', 'Status', StatusType.CancelledNotification),
      'ServiceAssignmentElement.Status',
    ],
    [isUpload && is('ServiceAssignment', 'NewVersion', 1), 'ServiceAssignment.NewVersion'],
    [isUpload && is('ServiceAssignmentElement', 'NewVersion', 1), 'ServiceAssignmentElement.NewVersion'],
    [isCompletedByServer, 'ServiceAssignmentElement.Status'],
  ];
  return rules.flatMap(([isIgnored, field]) => (isIgnored ? field : []));
}
