// An operation that one technician does in several visits has a row for each, and one card: whatever is entered belongs to
// the job as a whole. These steps find the visit for which the card stands.
import { isApproved } from 'tavrin-common/api/approvedWork';
import { StatusType } from 'tavrin-common/common/constants';
import { asOldAs } from 'tavrin-common/core/read/answerOrigin';
import type { AgendaRow } from '../../base/state/AgendaList';
import { latestStatus } from '../../base/state/jobStatus';
import { HANDED_BACK } from '../../status/statusNames';
import { type LoadStep, textIn } from './AgendaLoad';

const RANK = { begun: 0, toCome: 1, over: 2 } as const;

const jobOf = ({ PrimaryKey }: AgendaRow): string => PrimaryKey.toUpperCase();

function rankOf(status: number): number {
  if (status > StatusType.WorkCompleted || HANDED_BACK.includes(status)) return RANK.over;
  return status > StatusType.Assigned ? RANK.begun : RANK.toCome;
}

/** Drops the visits that the customer has approved, as long as their job has others. */
export const dropPastVisits: LoadStep = async (load) => {
  const isPast = (row: AgendaRow): boolean => isApproved(textIn(load, row, 'status'));
  const past = new Set(load.rows.filter(isPast).map(jobOf));
  const open = new Set(load.rows.filter((row) => !isPast(row)).map(jobOf));
  const rows = load.rows.flatMap((row) => {
    if (!past.has(jobOf(row)) || !open.has(jobOf(row))) return [row];
    return isPast(row) ? [] : [asOldAs(row, { ...row, hasPastVisit: true })];
  });
  return { ...load, rows };
};

/**
 * Leaves each job one row: that of the visit which the technician has begun, else of the first one to come. The server may
 * list them in another order each time.
 */
export const keepPresentVisits: LoadStep = async (load) => {
  const elementOf = (row: AgendaRow): string => textIn(load, row, 'elementId').toUpperCase();
  const changes = new Map(
    load.latestChanges.map((each) => [each.ServiceAssignmentElementId.toUpperCase(), each]),
  );
  const rank = (row: AgendaRow): number => {
    const ofRow = textIn(load, row, 'status');
    return rankOf(latestStatus(ofRow, changes.get(elementOf(row))?.Status) || Number(ofRow));
  };
  const present = new Map<string, AgendaRow>();
  const followed = new Set<string>();
  for (const row of load.rows.toSorted((one, other) => rank(one) - rank(other))) {
    const known = present.get(jobOf(row));
    if (!known) present.set(jobOf(row), row);
    else if (rank(row) !== RANK.over && elementOf(row) !== elementOf(known)) followed.add(jobOf(row));
  }
  const rows = load.rows
    .filter((row) => present.get(jobOf(row)) === row)
    .map((row) => (followed.has(jobOf(row)) ? asOldAs(row, { ...row, hasNextVisit: true }) : row));
  const shown = new Set(rows.map(elementOf));
  const latestChanges = load.latestChanges.filter(({ ServiceAssignmentElementId: id }) =>
    shown.has(id.toUpperCase()),
  );
  return { ...load, rows, latestChanges };
};
