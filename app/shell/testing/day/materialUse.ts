import { assignment } from 'tavrin-server/data/keys';
import type { Day, Deed } from './Day';

/** The report of how much was used of a line of a job's material. */
export const materialUse = (day: Day, job: number, key: string, quantity: number): Omit<Deed, 'isKept'> => ({
  what: `UsedQty ${quantity} of ${key} on job ${job}`,
  ...{ place: `UsedQty ${key}`, clears: `UsedQty ${key}`, job, row: key, value: quantity },
  ...{ words: quantity < 0 ? `given back: ${-quantity} ` : `Used ${quantity} `, tab: 'Material' },
  timesAtOffice: day.office.timesIn('ServiceLine', key, 'UsedQty', quantity),
});

/**
 * The reports to which the technician has said yes when he was asked about picked parts. Without a network the app also
 * asks about those that the office has deleted.
 */
export function confirmedUses(day: Day, job: number, asked: readonly string[]): Omit<Deed, 'isKept'>[] {
  const question = asked.find((each) => each.includes('Report them as used?')) ?? '';
  return day.office
    .known('ServiceLine')
    .filter(
      ({ ServiceAssignmentID, ServiceLineNumber, ProductNo, ReportedPickQty }) =>
        ServiceAssignmentID === assignment(job) &&
        Number(ReportedPickQty) &&
        question.includes(` ${ServiceLineNumber} | ${ProductNo}`),
    )
    .map(({ PrimaryKey, ReportedPickQty, ReportedQty }) =>
      materialUse(day, job, PrimaryKey, Number(ReportedPickQty) - Number(ReportedQty)),
    );
}
