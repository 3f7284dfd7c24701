import type { LineTimeReport } from 'tavrin-common/common/cache/timeReports';
import { TimeReportingPriorToOperationCompletionTypes } from 'tavrin-common/common/constants';
import { isDraftStatus } from 'tavrin-common/common/constants/syncStatuses';
import { DateUtils } from 'tavrin-common/common/dates/DateUtils';
import { DialogUtils } from 'tavrin-common/common/dialogs/DialogUtils';
import { IsFeatureEnabled } from 'tavrin-common/common/facts/features';
import { getValueFromFilterRow } from 'tavrin-common/common/lists/rowValues';
import type { LayoutAndContent } from 'tavrin-common/common/records/lists';
import { StringUtils } from 'tavrin-common/common/utils/StringUtils';
import { DetailStore } from 'tavrin-common/stores/DetailStore';
import { SettingsStore } from 'tavrin-common/stores/SettingsStore';
import type { RecordCheck, RuleSettings } from './RecordCheck';
import type { KnownReports } from './time/knownReports';
import { controlsSeveralOperations } from './time/severalOperations';

/** What only the screen around the form knows. */
export interface AroundForm {
  readonly rowLink?: string | null;
  readonly hasNotebookField?: boolean;
  /** The times of all the assignment's labour and travel lines. */
  readonly lineTimes?: readonly LineTimeReport[];
  /** The time that is reported already; only a time report is held against it. */
  readonly reports?: KnownReports;
  /** The left panel's list: its first row is the one that was opened. */
  readonly panel?: Partial<LayoutAndContent> | null;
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

/** Reads the open form for the rules. Its own stored times are left out, so that a record does not overlap itself. */
export function readRecordCheck({
  rowLink,
  hasNotebookField = false,
  lineTimes = [],
  reports = { ofAssignment: [], ofAgenda: [] },
  panel,
}: AroundForm = {}): RecordCheck {
  const [table = '', dialog] = [DetailStore.getMainTableName(), DetailStore.getDialog()];
  const current = DetailStore.getCurrentEntities(true);
  const ownKey = current[table]?.PrimaryKey;
  const isOther = (key: string): boolean => !ownKey || !StringUtils.equalsIgnoreCase(key, String(ownKey));
  return {
    table,
    rowLink,
    loaded: DetailStore.getEntities(),
    current,
    hasNotebookField,
    otherLineTimes: lineTimes.filter(({ ServiceLineId }) => isOther(ServiceLineId)),
    otherReports: reports.ofAssignment.filter(({ PrimaryKey }) => isOther(PrimaryKey)),
    reportsOfAgenda: reports.ofAgenda.filter(({ PrimaryKey }) => isOther(PrimaryKey)),
    // The row of an unsent reading shows that, and no longer the office's.
    previousReading: isDraftStatus(DetailStore.getCacheStatus())
      ? undefined
      : getValueFromFilterRow(
          panel?.Layout,
          panel?.Content?.FilterRow?.[0],
          `${table}.LastMeterReadingValue`,
        ),
    settings: readRuleSettings(),
    now: DateUtils.nowToEpochTime(),
    labelOf: (ofTable, column) =>
      (dialog && DialogUtils.findColumnLabelFromDialog(dialog, ofTable, [column])[`${ofTable}.${column}`]) ??
      '',
  };
}
