import { IsFeatureEnabled } from '../../../common/facts/features';
import type { FilterLayoutResponse } from '../../../common/records/lists';
import type { EntityMap } from '../../../common/records/uploads';
import { ParseUtils } from '../../../common/utils/ParseUtils';
import { isTimeReportList } from '../cards/timeReportTotals';

/** What is said before time is reported on work for which none was planned. */
export type ZeroRunTime = 'IS_REPORTED_BY_ITSELF' | 'ASKS';

export interface ZeroSettings {
  /** The server's setting: zero time is reported when such work is completed. */
  readonly reportsZeroTime: boolean;
  /** The technician has asked not to be warned again. */
  readonly isWarningHidden: boolean;
}

/** The hours that were planned for the open assignment; undefined when that is not known. */
function runTimeOf({ ServiceAssignment, ServiceAssignmentElement }: EntityMap): number | undefined {
  if (!ServiceAssignment || !ServiceAssignmentElement) return undefined;
  const hoursOf = (value: unknown): number | undefined => {
    const hours = ParseUtils.parseWithDefault(value, -1, ParseUtils.parseFloat);
    return hours >= 0 ? hours : undefined;
  };
  const planned = hoursOf(ServiceAssignment.PlannedCompletionTime);
  const type = String(ServiceAssignmentElement.ElementType);
  if (type === '2') return planned;
  return type === '1' ? planned || hoursOf(ServiceAssignmentElement.RunTime) : undefined;
}

/** What stands between Add and a new record of the list; undefined when nothing does. */
export function zeroRunTimeOf(
  layout: FilterLayoutResponse,
  entities: EntityMap,
  { reportsZeroTime, isWarningHidden }: ZeroSettings,
): ZeroRunTime | undefined {
  if (!isTimeReportList(layout) || !IsFeatureEnabled('AllowZeroReporting') || runTimeOf(entities) !== 0)
    return undefined;
  if (reportsZeroTime) return 'IS_REPORTED_BY_ITSELF';
  return isWarningHidden ? undefined : 'ASKS';
}
