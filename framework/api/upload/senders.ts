// How each kind of pending change is sent at a sync point. Every sender is handed the record as it was read.

import { assignmentOf } from '../../common/cache/overtaking';
import { queueAndMark } from '../../common/cache/queueAndMark';
import { isWaiting } from '../../common/cache/recordLife';
import { removeRecord } from '../../common/cache/removeRecord';
import { toCachedTransaction, UNREADABLE } from '../../common/cache/uploadRows';
import {
  ServiceAssignmentReportedTimeStatus,
  ServiceLineMiscCostStatuses,
  ServiceLineStatus,
  ServiceLineTypes,
} from '../../common/constants';
import { DateUtils } from '../../common/dates/DateUtils';
import { dispatch } from '../../common/dispatch/CommonDispatcher';
import { mergeEntityMaps } from '../../common/entities/entityMaps';
import { IsFeatureEnabled } from '../../common/facts/features';
import type { EntityRecord, EntityUploadRecord } from '../../common/records/uploads';
import { ParseUtils } from '../../common/utils/ParseUtils';
import { StringUtils } from '../../common/utils/StringUtils';
import { RequestError } from '../../core/errors';
import { EntityService } from '../../services/EntityService';
import { isRequest, queueAgain } from '../../services/executor/queueRequest';
import { KabroService } from '../../services/KabroService';
import { ServiceAssignmentService } from '../../services/ServiceAssignmentService';
import { AsBuiltRemoveInstallAPI } from '../AsBuiltRemoveInstallAPI';
import { cancelNewAssignment } from '../cancel/newWork';
import { EntityAPI } from '../EntityAPI';
import { MeterAPI } from '../MeterAPI';
import { isToBeCreated, sendWaitingCreation } from '../newwork/waitingCreations';
import { ServiceAssignmentReportedTimeAPI } from '../ServiceAssignmentReportedTimeAPI';
import { ServiceErrorReportAPI } from '../ServiceErrorReportAPI';
import { ServiceLineAPI } from '../ServiceLineAPI';
import { ServiceMiscCostLineAPI } from '../ServiceMiscCostLineAPI';
import { ServiceOrderHeadAPI } from '../ServiceOrderHeadAPI';

type Change = EntityUploadRecord;
type Sender = (change: Change) => Promise<void>;

const whole = ParseUtils.parseInt;

/** The status with which a cost, labour or travel line is reported, by its type. */
const REPORTED_AS: Readonly<Record<number, number>> = {
  [ServiceLineTypes.MiscCost]: ServiceLineStatus.Approved,
  [ServiceLineTypes.Labor]: 90,
  [ServiceLineTypes.Travel]: 90,
};
function reportedStatus({ LineType, LineStatus }: EntityRecord): EntityRecord {
  const status = REPORTED_AS[whole(LineType)];
  return status && whole(LineStatus) <= ServiceLineStatus.Definite ? { LineStatus: status } : {};
}
/** Whether the line is a cost that came with the order. Never reported, it is saved as deleted rather than removed. */
const isPlannedCost = (line: EntityRecord): boolean =>
  IsFeatureEnabled('MiscCostReporting') &&
  whole(line.LineType) === ServiceLineTypes.MiscCost &&
  whole(line.TransactionNumber) === 0 &&
  whole(line.ServiceLineNumber) > 0;

const sendLine: Sender = (change) => {
  const line = mainRecord(change);
  const isToBeRemoved = whole(line.LineStatus) === ServiceLineStatus.Deleted && !isPlannedCost(line);
  return isToBeRemoved
    ? ServiceLineAPI.entityRemoveInTvrCore(change)
    : ServiceLineAPI.saveEntity(change, reportedStatus);
};

const sendInspection: Sender = (change) => {
  const today = { [change.entityName]: { ReportingDATE: DateUtils.todayToEpochTime() } };
  const entityMap = mainRecord(change).ReportingDATE
    ? change.entityMap
    : mergeEntityMaps(change.entityMap, today);
  return EntityAPI.updateInspectionEntityOnly({ ...change, entityMap });
};

const sendReport: Sender = (change) => {
  if (IsFeatureEnabled('AllowAppendSignOffEventsInRepairNotes'))
    dispatch('SET_APPEND_SIGN_OFF_UPON_COMPLETION', {
      appendSignOffUponCompletion: { currentCacheItem: toCachedTransaction(change), cache: change },
    });
  return ServiceErrorReportAPI.submitServiceErrorReportWithNotes(change);
};

const sendMainRecord: Sender = async (change) => {
  mainRecord(change);
  await EntityAPI.updateEntityMainOnly(change);
};

/** Gives the record that the change is named after. Throws without one: an empty request would pass for the change. */
function mainRecord({ entityMap, entityName }: Change): EntityRecord {
  const record = entityMap[entityName];
  if (!record) throw new RequestError(`The change holds no ${entityName}`);
  return record;
}

/** What is kept under "ServiceAssignment"; the first row that fits counts. */
const OF_ASSIGNMENT: readonly (readonly [fits: (change: Change) => unknown, send: Sender])[] = [
  // A status change and a new date are records beside the assignment's own. The former has its request in P1.
  [
    ({ childFilterParams }) => Array.isArray(childFilterParams.P1),
    ServiceAssignmentService.uploadAssignmentStatus,
  ],
  [({ entityId }) => !StringUtils.isGUID(entityId), ServiceAssignmentService.rescheduleAssignment],
  [isToBeCreated, sendWaitingCreation],
  [
    ({ linkEntityName }) => linkEntityName === 'ServiceOrderHead',
    ServiceOrderHeadAPI.updateCustomerOrderNumber,
  ],
  [
    ({ entityMap, linkEntityName }) =>
      linkEntityName === 'ServiceErrorReport' || entityMap.ServiceRepairNotebook,
    sendReport,
  ],
];

const SAVES: Readonly<Record<string, Sender>> = {
  ServiceLine: sendLine,
  ServiceMiscCostLine: (change) =>
    IsFeatureEnabled('UseTkw402MiForMiscCost')
      ? ServiceMiscCostLineAPI.saveEntity(change)
      : sendMainRecord(change),
  ServiceAssignmentReportedTime: ServiceAssignmentReportedTimeAPI.saveEntity,
  AssignmentMeter: (change) => MeterAPI.updateAssignmentMeterEntity(assignmentOf(change), change, false),
  EquipmentMeter: (change) => MeterAPI.updateEquipmentMeterEntity(change, false),
  AsBuiltStructureMeters: (change) => MeterAPI.updateAsBuiltMeterEntity(assignmentOf(change), change, false),
  AsBuiltRemoveInstall: AsBuiltRemoveInstallAPI.saveAsBuiltRemoveInstall,
  ServiceAssignmentElementValue: sendInspection,
  Opportunity: (change) =>
    change.serverHasIt === 'YES'
      ? sendMainRecord(change)
      : EntityAPI.saveEntityMainOnly(change, { isSave: true, isResponsible: true }),
  ServiceAssignment: (change) =>
    (OF_ASSIGNMENT.find(([fits]) => fits(change))?.[1] ?? sendMainRecord)(change),
  ServiceAssignment_Close: (change) =>
    queueAndMark(change, (record, write) =>
      ServiceAssignmentService.completeAssignment(assignmentOf(record), false, write),
    ),
  CustomerSignature: KabroService.saveSignature,
  TechnicianSignature: KabroService.saveSignature,
  CustomerServiceAssignmentDocument: ServiceAssignmentService.saveServiceAssignmentDocument,
  TechnicianServiceAssignmentDocument: ServiceAssignmentService.saveServiceAssignmentDocument,
};

/** Removals that were saved and never queued, or given up. */
const REMOVALS: Readonly<Record<string, Sender>> = {
  ServiceLine: ServiceLineAPI.entityRemoveInTvrCore,
  ServiceAssignmentReportedTime: ServiceAssignmentReportedTimeAPI.entityRemove,
  ServiceAssignment: cancelNewAssignment,
};
const removeAny: Sender = (change) =>
  removeRecord(change, ({ entityName, entityId }, write) =>
    EntityService.remove(entityName, entityId, write),
  );

/** Table → its status column, and the statuses in which a record stays on the device. */
const HELD_BACK: Readonly<Record<string, readonly [column: string, ...statuses: number[]]>> = {
  ServiceMiscCostLine: [
    'MiscCostStatus',
    ServiceLineMiscCostStatuses.Draft,
    ServiceLineMiscCostStatuses.Deleted,
  ],
  ServiceAssignmentReportedTime: [
    'Status',
    ServiceAssignmentReportedTimeStatus.Draft,
    ServiceAssignmentReportedTimeStatus.Deleted,
  ],
};

/** Whether the record is a draft, which stays on the device. */
export function isHeldBack({ entityName, entityMap }: Pick<Change, 'entityName' | 'entityMap'>): boolean {
  const [column, ...statuses] = HELD_BACK[entityName] ?? [''];
  const own = entityMap[entityName]?.[column];
  return StringUtils.isNumeric(own) && statuses.includes(Number(own));
}

/** Whether a sync point sends the change. Drafts stay, and so does what has been sent as it is. */
export function isToBeSent(change: Change): boolean {
  // The notes that a new assignment was made with follow once the server has that.
  if (!isWaiting(change))
    return (
      change.status === 'CACHED_SERVICE_REPORT' && Boolean(change.entityMap.ServiceRepairNotebook?.TextData)
    );
  return change.isRemoved || !isHeldBack(change);
}

/** Hands a change to its queue. */
export async function sendChange(change: Change): Promise<void> {
  if (change.isRemoved) return (REMOVALS[change.entityName] ?? removeAny)(change);
  if (change.errorMsg === UNREADABLE) throw new RequestError(UNREADABLE);
  if (isRequest(change)) return queueAgain(change);
  return (SAVES[change.entityName] ?? sendMainRecord)(change);
}
