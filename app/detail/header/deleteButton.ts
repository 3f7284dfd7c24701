import {
  RowLinks,
  ServiceAssignmentReportedTimeStatus,
  ServiceLineMiscCostStatuses,
  ServiceLineStatus,
  StatusType,
} from 'tavrin-common/common/constants';
import { IsFeatureEnabled } from 'tavrin-common/common/facts/features';
import { ParseUtils } from 'tavrin-common/common/utils/ParseUtils';
import { TimeReportUtils } from '../../rules/time/TimeReportUtils';
import { isBatch } from '../batchTab';
import {
  isDeletionRefused,
  isFromCachedTransaction,
  isNew,
  isStillHere,
  type OpenRecord,
} from '../OpenRecord';
import { isToTakeBack } from '../pending/deleteRecord';
import {
  assignmentStatus,
  hideIf,
  isApproved,
  isReset,
  lastAnswer,
  type RuleStep,
  showIf,
  takesEntries,
} from './buttonRule';

const whole = ParseUtils.parseInt;
const lineStatus = ({ loaded }: OpenRecord): unknown => loaded.ServiceLine?.LineStatus;
const costStatus = ({ loaded }: OpenRecord): number => whole(loaded.ServiceLine?.MiscCostStatus);
/** Whether the assignment lets this line be deleted: after a reset, only a definite line. */
const isLineOpen = (record: OpenRecord): boolean =>
  !isReset(record) || lineStatus(record) === ServiceLineStatus.Definite;

const material: RuleStep = (record) =>
  showIf(record.isEditMode ? isLineOpen(record) : lineStatus(record) === ServiceLineStatus.ReqNotAlloc);

const expense: RuleStep = (record) => {
  const { cacheStatus, isEditMode, loaded } = record;
  if (cacheStatus === 'NO_ENTITY_STATUS' && IsFeatureEnabled('MiscCostReporting'))
    return loaded.ServiceLine?.ServiceLineNumber !== 0;
  return showIf(isEditMode && (isStillHere(record) ? !isReset(record) : !cacheStatus && isLineOpen(record)));
};

const time: RuleStep = (record) =>
  showIf(
    record.isEditMode &&
      isStillHere(record) &&
      !isReset(record) &&
      assignmentStatus(record) !== StatusType.Dispatched,
  );

const LINES: Readonly<Partial<Record<string, RuleStep>>> = {
  [RowLinks.material]: material,
  [RowLinks.expense]: expense,
  [RowLinks.labor]: time,
  [RowLinks.travel]: time,
};

const serviceLine: RuleStep = (record) => {
  if (record.table !== 'ServiceLine' || !takesEntries(record)) return undefined;
  const rule = LINES[record.route.rowLink ?? ''];
  return rule ? rule(record) : record.isEditMode;
};

/** The warehouse has begun to work on the line, or the office has closed it. Neither has heard of one that never left the device. */
const allocatedLine: RuleStep = (record) =>
  hideIf(
    record.table === 'ServiceLine' &&
      (record.standing.isAccepted || !isStillHere(record)) &&
      record.view.list !== 'inspection' &&
      Math.max(record.latestLineStatus ?? 0, whole(lineStatus(record))) > ServiceLineStatus.ReqNotAlloc,
  );

/** Whatever its status says: nobody else can take back what the office has refused and never accepted. */
const neverAccepted: RuleStep = ({ standing: { isAccepted, refused } }) =>
  showIf(!isAccepted && refused.length > 0);

const timeReport: RuleStep = (record) => {
  if (record.table !== 'ServiceAssignmentReportedTime') return undefined;
  // A refused change can be undone where it is listed, also once the office has approved the hours.
  if (isFromCachedTransaction(record) && record.standing.change === 'REFUSED') return undefined;
  const status = whole(record.loaded.ServiceAssignmentReportedTime?.Status);
  const isStillOwn = isStillHere(record) || status <= ServiceAssignmentReportedTimeStatus.Rejected;
  return isStillOwn ? TimeReportUtils.evaluateDeleteButton() : undefined;
};

const unsentExpense: RuleStep = (record) =>
  showIf(
    IsFeatureEnabled('MiscCostReporting') &&
      record.table === 'ServiceLine' &&
      record.route.rowLink === RowLinks.expense &&
      isStillHere(record) &&
      costStatus(record) !== ServiceLineMiscCostStatuses.Deleted,
  );

const costLeftOver: RuleStep = (record) =>
  showIf(
    IsFeatureEnabled('FlagMiscCostsStatus10And20AsPending') &&
      isApproved(record) &&
      costStatus(record) === ServiceLineMiscCostStatuses.Preliminary,
  );

const costNotInvoiced: RuleStep = ({ table, loaded }) =>
  showIf(
    IsFeatureEnabled('UseTkw402MiForMiscCost') &&
      table === 'ServiceMiscCostLine' &&
      whole(loaded.ServiceMiscCostLine?.MiscCostStatus) < ServiceLineMiscCostStatuses.Invoiced,
  );

/** A later step overrides an earlier one. */
const STEPS: readonly RuleStep[] = [
  isToTakeBack,
  serviceLine,
  allocatedLine,
  neverAccepted,
  (record) => hideIf(isApproved(record) || isBatch(record.route)),
  ({ route, canCancelTransaction = false }) => (route.isFromTransaction ? canCancelTransaction : undefined),
  (record) => showIf(record.table === 'Opportunity' && isStillHere(record)),
  timeReport,
  unsentExpense,
  costLeftOver,
  costNotInvoiced,
  (record) => showIf(isDeletionRefused(record)),
];

/** Whether the record, or the transaction that has opened it, can be deleted. */
export const showsDelete = (record: OpenRecord): boolean => !isNew(record) && lastAnswer(STEPS, record);
