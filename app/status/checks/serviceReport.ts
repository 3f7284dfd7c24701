import { ServiceReportStatus } from 'tavrin-common/common/constants';
import type { EntityMap } from 'tavrin-common/common/records/uploads';
import { ParseUtils } from 'tavrin-common/common/utils/ParseUtils';
import { StringUtils } from 'tavrin-common/common/utils/StringUtils';
import type { Check } from './CheckRun';

const FILED_NOTES: readonly number[] = [10, 20, 30];

const isWritten = ({ ServiceAssignment }: EntityMap): boolean =>
  ParseUtils.parseInt(ServiceAssignment?.ServiceReportStatus) >= ServiceReportStatus.Draft;
const hasNotes = ({ ServiceRepairNotebook: notes }: EntityMap): boolean =>
  FILED_NOTES.includes(ParseUtils.parseInt(notes?.Status)) ||
  !StringUtils.isNullOrEmptyOrNULLString(notes?.TextData);

/**
 * The status of a report is set with its notes: without them only the findings tell that it was saved. The symptom doesn't:
 * the office may have planned the job for it.
 */
const FINDINGS = ['ServiceErrorCauseCODE', 'ServiceActionCODE'] as const;
export const isBegun = (record: EntityMap): boolean =>
  isWritten(record) ||
  FINDINGS.some((column) => !StringUtils.isNullOrEmptyOrNULLString(record.ServiceAssignment?.[column]));

/** Whether the assignment has a service report, at least as a draft, and its repair notes. */
export const isReportFiled = (record: EntityMap): boolean => isWritten(record) && hasNotes(record);

export const serviceReport: Check = async ({ request, record: read, flags }) => {
  const record = await read;
  if (request.isRevert || isReportFiled(record)) return;
  flags.add(isBegun(record) && !hasNotes(record) ? 'HAS_NO_REPAIR_NOTES' : 'HAS_NO_SERVICE_REPORT');
};
