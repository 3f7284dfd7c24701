import { LocalCache } from '../../common/cache/LocalCache';
import { isPartType, ServiceLineTypes, TableIDs } from '../../common/constants';
import { LoggerUtils } from '../../common/device/LoggerUtils';
import { isLastUseReported, openQuantity } from '../../common/entities/lineQuantities';
import { isGone, withNews } from '../../common/entities/news';
import type { EntityMap, EntityRecord } from '../../common/records/uploads';
import { askedAtOf, originOf } from '../../core/read/answerOrigin';
import type { ReadMode } from '../../core/types';
import { EntityService } from '../EntityService';
import { WebAPIExecutor } from '../WebAPIExecutor';

export interface PendingLines {
  /** The lines that this device has changed since the server told of them. */
  readonly cachedServiceLines: readonly EntityRecord[];
  /** The server's other lines, in full. */
  readonly serverServiceLines: readonly EntityRecord[];
  /** True when everything was read, and no kept answer stood in for the server's. */
  readonly isCertain: boolean;
}
type LineFilter = (line: EntityRecord) => boolean;

/** The issue methods of lines that nobody issues, such as parts from the van, and of those that the technician picks. */
const [NONE, BY_PICK_LIST] = [0, 1];
const CLOSED = 90;

/** Whether nothing of a line is reported yet, or only a part. */
function isOpen({ LineStatus, UsedQty, ReportedQty, Qty }: EntityRecord): boolean {
  const [used, reported, ordered] = [UsedQty, ReportedQty, Qty].map((quantity) => Number(quantity ?? 0));
  const isUntouched = used === 0 && reported === 0;
  const isPart =
    [used, reported].every((quantity = 0) => quantity > 0 && quantity < (ordered ?? 0)) &&
    isLastUseReported(used, reported);
  return Number(LineStatus ?? 0) < CLOSED && (isUntouched || isPart);
}
const isByPickList: LineFilter = ({ IssueMethod }) => Number(IssueMethod) === BY_PICK_LIST;
/** Whether only the technician can say what was used of a line. With the other issue methods the office books it. */
export const isReportedByTechnician: LineFilter = ({ IssueMethod }) =>
  [NONE, BY_PICK_LIST].includes(Number(IssueMethod ?? NONE));
const isUnreported: LineFilter = (line) =>
  Number(line.LineType) !== ServiceLineTypes.Material_LineType_2 && isOpen(line);
const isToBePicked: LineFilter = (line) => isByPickList(line) && isUnreported(line);
/** Whether anything may still be used of a line. A part that goes back to the stock is entered as needed less than none. */
const isNeeded: LineFilter = ({ IsComplete, Qty }) => !Number(IsComplete) && Number(Qty ?? 0) >= 0;
const isToBeReported: LineFilter = (line) =>
  isMaterial(line) && isReportedByTechnician(line) && isNeeded(line) && isUnreported(line);
/** What was picked of an open line, and was never reported as used. */
export function unreportedQuantity(line: EntityRecord): number {
  return isOpen(line) ? openQuantity(line.ReportedPickQty, line.ReportedQty) : 0;
}
const isMaterial: LineFilter = ({ LineType }) => isPartType(Number(LineType));

const lineIn = ({ ServiceLine }: EntityMap): EntityRecord[] => (ServiceLine ? [ServiceLine] : []);

export const readPendingLines = (assignmentId: string, mode?: ReadMode): Promise<readonly EntityRecord[]> =>
  WebAPIExecutor.getList({
    urlResource: '/Transaction/ServiceAssignment/PendingLines',
    data: { ServiceAssignmentID: assignmentId },
    zelk: { mode },
  });

const NAMING_FIELDS = ['PrimaryKey', 'ProductNo', 'LineType'];

/** The assignment's lines that are still to be reported. Never fails: a side that cannot be read has no lines. */
export const fetchPendingLines = (
  assignmentId: string,
  isWanted: LineFilter = () => true,
): Promise<PendingLines> => linesOfBothSides(assignmentId, isWanted, NAMING_FIELDS);

/** The same with all fields of the lines that wait on the device. */
export const fetchPendingLinesInFull = (assignmentId: string, isWanted: LineFilter): Promise<PendingLines> =>
  linesOfBothSides(assignmentId, isWanted);

async function linesOfBothSides(
  assignmentId: string,
  isWanted: LineFilter,
  cachedFields?: readonly string[],
): Promise<PendingLines> {
  const [cached, pending] = await Promise.allSettled([
    LocalCache.getServiceLines(assignmentId),
    readPendingLines(assignmentId),
  ]);
  for (const side of [cached, pending])
    if (side.status === 'rejected')
      LoggerUtils.logZelkError('[transactionService - fetchPendingLines]', side.reason);

  const listed = pending.status === 'fulfilled' ? pending.value : [];
  const ids = listed.map(({ ServiceLineID }) => String(ServiceLineID).toUpperCase());
  const reads = await Promise.allSettled(ids.map((id) => EntityService.get('ServiceLine', id)));
  const unchanged = new Map(reads.map((read, place) => [ids[place] ?? '', read]));
  const changed: EntityRecord[] = [];
  for (const change of cached.status === 'fulfilled' ? cached.value : []) {
    const read = unchanged.get(change.entityId);
    const line = read?.status === 'fulfilled' ? read.value : undefined;
    const askedAt = askedAtOf(read ? line : listed);
    const record = withNews(change, 'ServiceLine', line, askedAt);
    if (!record) continue;
    if (!isGone(change, askedAt)) changed.push(record);
    unchanged.delete(change.entityId);
  }
  const others = [...unchanged.values()];
  return {
    cachedServiceLines: changed
      .filter(isWanted)
      .map((line) =>
        cachedFields ? Object.fromEntries(cachedFields.map((field) => [field, line[field]])) : line,
      ),
    serverServiceLines: others
      .flatMap((read) => (read.status === 'fulfilled' && read.value ? [read.value] : []))
      .filter(isWanted),
    isCertain:
      cached.status === 'fulfilled' &&
      [pending, ...others].every((read) => read.status === 'fulfilled' && originOf(read.value) === 'SERVER'),
  };
}

/** The material lines that the technician has to report before the work is done. */
export const fetchPendingMaterialLines = (assignmentId: string): Promise<PendingLines> =>
  linesOfBothSides(assignmentId, isToBeReported);

/** The material lines of which something was picked that can be reported in one go. */
export const fetchPendingLinesForAutoReporting = (assignmentId: string): Promise<PendingLines> =>
  linesOfBothSides(assignmentId, (line) => isMaterial(line) && unreportedQuantity(line) > 0);

/** Ids of the lines that wait on this device and are still to be reported. */
export async function fetchCachedServiceAssignmentPendingLines(
  assignmentId: string,
): Promise<{ pendingLines: string[]; queuedLines: string[] }> {
  const maps = await LocalCache.getCachedPendingServiceLines(assignmentId);
  const pendingLines = maps
    .flatMap(lineIn)
    .filter(isToBePicked)
    .map(({ PrimaryKey }) => String(PrimaryKey));
  return { pendingLines, queuedLines: [] };
}

/** Keeps the lines that wait for the technician, so that they can be asked for and opened offline. */
export async function prefetchUnreportedPendingLines(assignmentId: string, mode?: ReadMode): Promise<void> {
  const ids = (await readPendingLines(assignmentId, mode))
    .filter(isReportedByTechnician)
    .map(({ ServiceLineID }) => String(ServiceLineID).toUpperCase());
  if (ids.length) await EntityService.getListEntityDetails(TableIDs.ServiceLine, ids);
}
