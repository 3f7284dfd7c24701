import { LocalCache } from '../../common/cache/LocalCache';
import { ServiceLineTypes, TableIDs } from '../../common/constants';
import { LoggerUtils } from '../../common/device/LoggerUtils';
import type { EntityMap, EntityRecord } from '../../common/records/uploads';
import { EntityService } from '../EntityService';
import { WebAPIExecutor } from '../WebAPIExecutor';

export interface PendingLines {
  /** Not sent yet. */
  readonly cachedServiceLines: readonly EntityRecord[];
  /** In full, without those that wait on this device. */
  readonly serverServiceLines: readonly EntityRecord[];
}
type LineFilter = (line: EntityRecord) => boolean;

const BY_PICK_LIST = 1;
/** Issued by the back office itself when the work is completed. */
const BY_ITSELF: readonly number[] = [4, 6];
const CLOSED = 90;

const { Material_LineType_0, Material_LineType_1, Material_LineType_2, Material_LineType_3 } =
  ServiceLineTypes;
const MATERIAL: readonly number[] = [
  Material_LineType_0,
  Material_LineType_1,
  Material_LineType_2,
  Material_LineType_3,
];

/** Nothing of it is reported yet, or only a part. */
function isOpen({ LineStatus, UsedQty, ReportedQty, Qty }: EntityRecord): boolean {
  const [used, reported, ordered] = [UsedQty, ReportedQty, Qty].map((quantity) => Number(quantity ?? 0));
  const isUntouched = used === 0 && reported === 0;
  const isPart = [used, reported].every((quantity = 0) => quantity > 0 && quantity < (ordered ?? 0));
  return Number(LineStatus ?? 0) < CLOSED && (isUntouched || isPart);
}
const isToBePicked: LineFilter = (line) =>
  Number(line.IssueMethod) === BY_PICK_LIST && Number(line.LineType) !== Material_LineType_2 && isOpen(line);
const isMaterial: LineFilter = ({ LineType }) => MATERIAL.includes(Number(LineType));

const lineIn = ({ ServiceLine }: EntityMap): EntityRecord[] => (ServiceLine ? [ServiceLine] : []);

export const readPendingLines = (assignmentId: string): Promise<readonly EntityRecord[]> =>
  WebAPIExecutor.getRequest({
    urlResource: '/Transaction/ServiceAssignment/PendingLines',
    data: { ServiceAssignmentID: assignmentId },
  });

/** Never fails: a side that cannot be read has no lines. */
export async function fetchPendingLines(
  assignmentId: string,
  isWanted: LineFilter = () => true,
): Promise<PendingLines> {
  const [cached, pending] = await Promise.allSettled([
    LocalCache.getServiceLines(assignmentId),
    readPendingLines(assignmentId),
  ]);
  for (const side of [cached, pending])
    if (side.status === 'rejected')
      LoggerUtils.logZelkError('[transactionService - fetchPendingLines]', side.reason);

  const waiting = (cached.status === 'fulfilled' ? cached.value : [])
    .filter(({ status }) => status !== 'QM_SYNC_WITH_SUCCESS')
    .flatMap(({ entityMap }) => lineIn(entityMap));
  const waitingIds = new Set(waiting.map(({ PrimaryKey }) => String(PrimaryKey).toUpperCase()));
  const serverIds = (pending.status === 'fulfilled' ? pending.value : [])
    .map(({ ServiceLineID }) => String(ServiceLineID))
    .filter((id) => !waitingIds.has(id.toUpperCase()));
  const lines = await Promise.allSettled(serverIds.map((id) => EntityService.get('ServiceLine', id)));
  return {
    cachedServiceLines: waiting.filter(isWanted),
    serverServiceLines: lines
      .flatMap((line) => (line.status === 'fulfilled' ? [line.value] : []))
      .filter(isWanted),
  };
}

/** Those that the technician has to report before the work is done. */
export const fetchPendingMaterialLines = (assignmentId: string): Promise<PendingLines> =>
  fetchPendingLines(assignmentId, (line) => isMaterial(line) && isToBePicked(line));

/** Those that will be reported in full when the work is completed. */
export const fetchPendingLinesForAutoReporting = (assignmentId: string): Promise<PendingLines> =>
  fetchPendingLines(
    assignmentId,
    (line) => isMaterial(line) && BY_ITSELF.includes(Number(line.IssueMethod)) && isOpen(line),
  );

/** Ids of the lines that wait on this device and are still to be reported. */
export async function fetchCachedServiceAssignmentPendingLines(assignmentId: string): Promise<string[]> {
  const maps = await LocalCache.getCachedPendingServiceLines(assignmentId);
  return maps
    .flatMap(lineIn)
    .filter(isToBePicked)
    .map(({ PrimaryKey }) => String(PrimaryKey));
}

/** Keeps the lines that are to be picked, so that they can be opened offline. */
export async function prefetchUnreportedPendingLines(assignmentId: string): Promise<void> {
  const ids = (await readPendingLines(assignmentId))
    .filter(({ IssueMethod }) => Number(IssueMethod) === BY_PICK_LIST)
    .map(({ ServiceLineID }) => String(ServiceLineID).toUpperCase());
  if (ids.length) await EntityService.getListEntityDetails(TableIDs.ServiceLine, ids);
}
