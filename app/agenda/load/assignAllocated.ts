import { LocalCache } from 'tavrin-common/common/cache/LocalCache';
import { StatusType } from 'tavrin-common/common/constants';
import { DateUtils } from 'tavrin-common/common/dates/DateUtils';
import { ParseUtils } from 'tavrin-common/common/utils/ParseUtils';
import { ServiceAssignmentService } from 'tavrin-common/services/ServiceAssignmentService';
import { AppConstants } from '../../base/AppConstants';
import type { AgendaRow } from '../../base/state/AgendaList';
import { COLUMN } from '../columns';
import { type AgendaLoad, keysOf, type LoadStep, type RowKeys, textIn } from './AgendaLoad';
import { statusOnRecord } from './statusOnRecord';

/**
 * Elements whose receipt was queued in this run and that may still be read as allocated: by a load that overlaps, or in
 * rows that left the server just before the receipt arrived. A second receipt would undo a later status.
 */
const received = new Set<string>();

/**
 * Leaves out what the technician has given a status since the rows were read, or since the list was brought up to date: then
 * the element's record tells whether the office has allocated it once more.
 */
async function withoutChanged(load: AgendaLoad, keys: readonly RowKeys[]): Promise<readonly RowKeys[]> {
  if (!keys.length) return keys;
  const changes = await LocalCache.getMaxChangeStatusDatePerId(keys, load.crmUserId);
  const isAllocated = await Promise.all(
    keys.map(async (key) => {
      if (!changes.some((each) => each.ServiceAssignmentElementId === key.elementId)) return true;
      if (load.areRowsKept) return false;
      return (await statusOnRecord(load, key, StatusType.TechAllocated)) === StatusType.TechAllocated;
    }),
  );
  return keys.filter((_, place) => isAllocated[place]);
}

async function queueReceipts({ layout }: AgendaLoad, keys: readonly RowKeys[]): Promise<void> {
  const date = DateUtils.nowToEpochTimeZeroSec();
  const due = keys.filter(({ elementId }) => !received.has(elementId));
  for (const { elementId } of due) received.add(elementId);
  const queued = await ServiceAssignmentService.updateAllTechAllocatedToDispatchStatus(
    due.map(({ assignmentId, elementId }) => ({
      assignmentId,
      elementId,
      date,
      status: Number(AppConstants.initialStatusCode),
      queueId: assignmentId,
      parentQueueId: '',
      filterGroupId: layout.FilterGroupID,
    })),
  );
  for (const { elementId } of due)
    if (!queued.some((each) => each.elementId === elementId)) received.delete(elementId);
}

/** Moves newly allocated work on to "Assigned", which tells the office that the technician has received it. */
export const assignAllocated: LoadStep = async (load) => {
  if (load.kind === 'device') return load;
  const isAllocated = (row: AgendaRow): boolean =>
    ParseUtils.parseInt(textIn(load, row, 'status')) === StatusType.TechAllocated;
  const elementOf = (row: AgendaRow): string => textIn(load, row, 'elementId');

  if (!load.areRowsKept) {
    const unsettled = new Set(load.rows.filter((row) => row.CacheStatus || isAllocated(row)).map(elementOf));
    for (const elementId of received) if (!unsettled.has(elementId)) received.delete(elementId);
  }
  const allocated = load.rows.filter(isAllocated).flatMap((row) => keysOf(load, row) ?? []);
  await queueReceipts(load, await withoutChanged(load, allocated));

  const place = load.layout.ColumnList.find(({ ColumnName }) => ColumnName === COLUMN.status)?.ColumnOrder;
  const assigned = (row: AgendaRow): AgendaRow => ({
    ...row,
    Row: row.Row.map((cell) =>
      cell.ColumnOrder === place ? { ...cell, Value: AppConstants.initialStatusCode } : cell,
    ),
  });
  const rows = load.rows.map((row) =>
    isAllocated(row) && received.has(elementOf(row)) ? assigned(row) : row,
  );
  return { ...load, rows };
};
