import { getValueFromFilterRow } from 'tavrin-common/common/lists/rowValues';
import type { FilterLayoutResponse } from 'tavrin-common/common/records/lists';
import type { ListedJob } from 'tavrin-common/common/storage/ListedJobsLocalStorage';
import { ParseUtils } from 'tavrin-common/common/utils/ParseUtils';
import { StringUtils } from 'tavrin-common/common/utils/StringUtils';
import type { ListedElements } from 'tavrin-common/services/assignments/whoseJob';
import type { AgendaRow, LatestStatusChange, OpenWork } from '../../base/state/AgendaList';
import { COLUMN, type Column } from '../columns';

/** A 'device' load asks no server, removes nothing and sends nothing. A 'refresh' waits for a slow server. */
export type LoadKind = 'device' | 'full' | 'refresh';

/** A job that the device has, and the server's list lacks. */
export interface UnlistedJob extends ListedJob {
  /** Its status at the office, 0 for none; undefined unless the server has said that it is still the technician's. */
  readonly status?: number;
}

/** One load of the agenda on its way through the steps. */
export interface AgendaLoad {
  readonly kind: LoadKind;
  readonly filterGroupId: string;
  readonly crmUserId: string;
  readonly layout: FilterLayoutResponse;
  readonly rows: readonly AgendaRow[];
  /** The rows are an earlier answer of the server. */
  readonly areRowsKept: boolean;
  /** When the server was asked for the rows, in epoch ms. */
  readonly rowsAskedAt: number;
  /** The list as `whoseJob` asks for it: no older than the rows. */
  readonly listed: ListedElements;
  /** The jobs as the last load has left them. */
  readonly knownJobs: readonly ListedJob[];
  readonly unlisted: readonly UnlistedJob[];
  /** Jobs that the list has through another element than before, of which the server hasn't said why. The next load asks again. */
  readonly undecided: readonly ListedJob[];
  readonly openWork: readonly OpenWork[];
  readonly latestChanges: readonly LatestStatusChange[];
}

/** Hands the load on with a better result. A step that throws ends the load. */
export type LoadStep = (load: AgendaLoad) => Promise<AgendaLoad>;

/** Gives a row's value as text; empty when the layout lacks the column or the row the cell. */
export const textIn = ({ layout }: AgendaLoad, row: AgendaRow, column: Column): string =>
  String(getValueFromFilterRow(layout, row, COLUMN[column]) ?? '');

/** Whether the list tells that the office has made a new version of the row's job, or of its element. */
export const hasNewVersion = (
  load: AgendaLoad,
  row: AgendaRow,
  of: 'newAssignment' | 'newElement',
): boolean => ParseUtils.parseInt(textIn(load, row, of)) === 1;

export const unlistedJob = ({ unlisted }: AgendaLoad, id: string): UnlistedJob | undefined =>
  unlisted.find(({ assignmentId }) => StringUtils.equalsIgnoreCase(assignmentId, id));

export interface RowKeys {
  readonly assignmentId: string;
  readonly elementId: string;
  readonly equipmentId: string;
}

/** Gives the ids of a row, unless it lacks that of its assignment or its element. */
export function keysOf(load: AgendaLoad, row: AgendaRow): RowKeys | undefined {
  const assignmentId = textIn(load, row, 'assignmentId');
  const elementId = textIn(load, row, 'elementId');
  if (!assignmentId || !elementId) return undefined;
  return { assignmentId, elementId, equipmentId: textIn(load, row, 'equipmentId') };
}
