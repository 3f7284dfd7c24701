import type { LineTimeReport } from 'tavrin-common/common/cache/timeReports';
import { TimeReportingPriorToOperationCompletionTypes } from 'tavrin-common/common/constants';
import { DateUtils } from 'tavrin-common/common/dates/DateUtils';
import { DialogUtils } from 'tavrin-common/common/dialogs/DialogUtils';
import { visibleGroups, visibleSections } from 'tavrin-common/common/dialogs/visibleGroups';
import { IsFeatureEnabled } from 'tavrin-common/common/facts/features';
import type { LayoutAndContent } from 'tavrin-common/common/records/lists';
import { StringUtils } from 'tavrin-common/common/utils/StringUtils';
import { lastReadingIn } from 'tavrin-common/common/validation/meterReading';
import { isFormOfReturn, labelOfReturn, readPartUse } from 'tavrin-common/common/validation/usedQuantity';
import { DetailStore } from 'tavrin-common/stores/DetailStore';
import { SettingsStore } from 'tavrin-common/stores/SettingsStore';
import type { RecordCheck, RuleSettings } from './RecordCheck';
import type { KnownReports } from './time/knownReports';
import { controlsSeveralOperations } from './time/severalOperations';

/** What only the screen around the form knows. */
export interface AroundForm {
  readonly rowLink?: string | null;
  readonly hasNotebookField?: boolean;
  /** The left panel's list: its first row is the one that was opened. */
  readonly panel?: Partial<LayoutAndContent> | null;
}

/** The time that is reported already. */
export interface ReportedTime {
  /** The times of all the assignment's labour and travel lines. */
  readonly lineTimes?: readonly LineTimeReport[];
  /** What else the technician has reported, against which a time report is held. */
  readonly reports?: KnownReports;
}

export const readRuleSettings = (): RuleSettings => ({
  keepsCostsApart: IsFeatureEnabled('UseTkw402MiForMiscCost'),
  limitsCostDecimals: IsFeatureEnabled('MiscCostReporting'),
  allowsZeroHours:
    IsFeatureEnabled('AdditionalChecksOnWorkCompletionForTimeReports') &&
    SettingsStore.getTimeReportingPriorToOperationCompletion() ===
      TimeReportingPriorToOperationCompletionTypes.STOP_TECH,
  reportsTimeAutomatically: SettingsStore.getAutoreportTime(),
  draftsFutureTime: IsFeatureEnabled('HandlingFutureTimeInterval'),
  controlsSeveralOperations: controlsSeveralOperations(),
});

/** Gives the check with the other times. The record's own are left out, so that it does not overlap itself. */
export function withReportedTime(
  check: RecordCheck,
  { lineTimes = [], reports = { ofAssignment: [], ofAgenda: [] } }: ReportedTime,
): RecordCheck {
  const ownKey = check.current[check.table]?.PrimaryKey;
  const isOther = (key: string): boolean => !ownKey || !StringUtils.equalsIgnoreCase(key, String(ownKey));
  return {
    ...check,
    otherLineTimes: lineTimes.filter(({ ServiceLineId }) => isOther(ServiceLineId)),
    otherReports: reports.ofAssignment.filter(({ PrimaryKey }) => isOther(PrimaryKey)),
    reportsOfAgenda: reports.ofAgenda.filter(({ PrimaryKey }) => isOther(PrimaryKey)),
  };
}

/** Reads the open form for the rules. */
export function readRecordCheck({ rowLink, hasNotebookField = false, panel }: AroundForm = {}): RecordCheck {
  const table = DetailStore.getMainTableName() ?? '';
  const loaded = DetailStore.getEntities();
  return {
    table,
    rowLink,
    loaded,
    current: DetailStore.getCurrentEntities(true),
    changes: DetailStore.getDeltaEntityData(),
    hasNotebookField,
    otherLineTimes: [],
    otherReports: [],
    reportsOfAgenda: [],
    previousReading: lastReadingIn(panel?.Layout, panel?.Content?.FilterRow?.[0], table),
    use: readPartUse(panel?.Layout, panel?.Content?.FilterRow[0], loaded.ServiceLine),
    settings: readRuleSettings(),
    now: DateUtils.nowToEpochTime(),
    labelOf: (ofTable, column) => labelInForm(`${ofTable}.${column}`),
  };
}

/** A form may have a column in several sections, under other names, and show one of them. */
function labelInForm(columnName: string): string {
  const { ServiceLine: line = {} } = DetailStore.getCurrentEntities(true);
  if (columnName === 'ServiceLine.UsedQty' && isFormOfReturn(line)) return labelOfReturn();
  const map = DetailStore.getDialogTriggeredMap();
  const sections = visibleGroups(DetailStore.getDialog(), map).flatMap((group) =>
    visibleSections(group, map),
  );
  const fields = sections.flatMap(DialogUtils.getDialogSectionFields);
  return (
    fields.find((field) => field['@attributes'].name === columnName)?.['@attributes'].translatedname ?? ''
  );
}
