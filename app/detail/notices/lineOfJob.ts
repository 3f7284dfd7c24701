import { isNumbered } from 'tavrin-common/common/entities/isNumbered';
import { jobNumber } from 'tavrin-common/common/entities/jobNumber';
import { text } from 'tavrin-common/ui/kit/text';

/** The line by which a notice names a job that the office has taken back. */
export function lineOfJob(order: unknown, operation: unknown, description: unknown): string {
  const number = isNumbered(operation)
    ? text('Label_WorkOrderOperationNumber', 'Work Order {0} Operation {1}', order ?? '', operation)
    : jobNumber([order]);
  return description ? `${number}: ${description}` : number;
}
