/*
 * Gathers the status button's facts from three sources: the stored summary, the first row of the
 * list and the route. The summary is preferred where it has a field, and row cells or the route
 * fill in for some of the others. Any of the sources' optional parts may be missing; required
 * texts then become empty and optional ones undefined.
 */
import { getValueFromFilterRow } from 'tavrin-common/common/lists/rowValues';
import type { ColumnName } from 'tavrin-common/common/records/tables';
import type { DetailRoute } from '../../base/navigation/detailRoute';
import type { AgendaRow } from '../../base/state/AgendaList';
import { lastStepTime } from '../../base/state/jobStatus';
import type { AssignmentForStatus } from '../../status/gates/StatusChoice';
import { statusNameOf } from '../../status/statusNames';
import type { Surroundings } from '../loadRecord';

/**
 * Only null and undefined become empty text; a 0 becomes "0", which is truthy and so survives the
 * `||` fallbacks below.
 */
const textOf = (value: unknown): string => String(value ?? '');

/** Gives the open assignment as its status button needs it. */
export function statusFacts(
  route: DetailRoute,
  { summary, list, lastChangeStatusDate }: Pick<Surroundings, 'summary' | 'list' | 'lastChangeStatusDate'>,
): AssignmentForStatus {
  // Undefined without a list, without content or with no rows, hence the optional access to `row`
  // further down.
  const row: AgendaRow | undefined = list?.Content?.FilterRow[0];
  const cell = (column: ColumnName): string => textOf(getValueFromFilterRow(list?.Layout, row, column));
  // `??` passes over only null and undefined, so a summary status of 0 is used and the cell is not
  // consulted. `||` also passes over empty text: `equipmentId` tries the equipment's own column,
  // then the assignment's, then the route.
  return {
    id: textOf(summary?.serviceAssignmentID ?? row?.PrimaryKey),
    elementId: textOf(summary?.serviceAssignmentElementId),
    filterGroupId: textOf(list?.Layout.FilterGroupID),
    parentQueueId: route.parentQueueId,
    accountID: textOf(summary?.accountID) || undefined,
    equipmentId: cell('Equipment.EquipmentID') || cell('ServiceAssignment.EquipmentID') || route.equipmentId,
    workOrderNumber: textOf(summary?.workOrderNo),
    operationNumber: textOf(summary?.workOrderOperationNo),
    description: cell('ServiceAssignment.Description') || undefined,
    status: statusNameOf(summary?.statusInNumeric ?? cell('ServiceAssignmentElement.Status')),
    elementSyncStatus: row?.elementSyncStatus,
    lastChangeStatusDate: lastStepTime(
      lastChangeStatusDate,
      cell('ServiceAssignmentElement.StatusChangeDATE'),
    ),
    plannedStartDate: textOf(summary?.plannedStartDate) || undefined,
    plannedFinishDate: textOf(summary?.plannedFinishDate) || undefined,
    acceptedStatusDate: textOf(summary?.acceptedStatusDate) || undefined,
    listedSignatures: { customer: summary?.customerGuvIdentifier, technician: summary?.techGuvIdentifiter },
  };
}
