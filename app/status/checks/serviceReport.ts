import { ServiceReportStatus } from 'tavrin-common/common/constants';
import type { EntityMap } from 'tavrin-common/common/records/uploads';
import { ParseUtils } from 'tavrin-common/common/utils/ParseUtils';
import { StringUtils } from 'tavrin-common/common/utils/StringUtils';
import type { Check } from './CheckRun';

const FILED_NOTES: readonly number[] = [10, 20, 30];

/** Whether the assignment has a service report, at least as a draft, and its repair notes. */
export function isReportFiled({ ServiceAssignment, ServiceRepairNotebook: notes }: EntityMap): boolean {
  const hasNotes =
    FILED_NOTES.includes(ParseUtils.parseInt(notes?.Status)) ||
    !StringUtils.isNullOrEmptyOrNULLString(notes?.TextData);
  return hasNotes && ParseUtils.parseInt(ServiceAssignment?.ServiceReportStatus) >= ServiceReportStatus.Draft;
}

export const serviceReport: Check = async ({ request, record, flags }) => {
  if (!request.isRevert && !isReportFiled(record)) flags.add('HAS_NO_SERVICE_REPORT');
};
