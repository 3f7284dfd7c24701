// The spans of labour and travel lines, kept apart from the lines: the next line begins where they end.
import { LocalCache } from '../../common/cache/LocalCache';
import { LoggerUtils } from '../../common/device/LoggerUtils';
import { isNews } from '../../common/entities/news';
import type { FilterContentResponse } from '../../common/records/lists';
import type { EntityRecord, EntityUploadRecord } from '../../common/records/uploads';
import { askedAtOf } from '../../core/read/answerOrigin';

/** The line itself is saved or removed by then, and that must not pass for a failure. */
const onlyLog = (error: unknown): void =>
  LoggerUtils.logZelkError('[lineTimes] The times are not kept:', error);

export const forgetLineTimes = (lineId: string): Promise<void> =>
  LocalCache.removeTimeReportByLineID(lineId).catch(onlyLog);

/** Keeps the line's span in place of the one that it had; a line without start or finish has none. Never rejects. */
export function keepLineTimes(line: EntityRecord = {}): Promise<void> {
  const { ServiceAssignmentID, PrimaryKey, ActualStartDATE, ActualFinishDATE, LineType } = line;
  if (!ActualStartDATE || !ActualFinishDATE) return forgetLineTimes(String(PrimaryKey));
  return LocalCache.saveTimeReport(
    String(ServiceAssignmentID),
    String(PrimaryKey),
    Number(ActualStartDATE),
    Number(ActualFinishDATE),
    Number(LineType),
  ).catch(onlyLog);
}

/** Forgets the times of those changed lines that the office has deleted: their list lacks them, though it was asked for later. */
export async function forgetDeletedLines(
  content: FilterContentResponse,
  changes: readonly EntityUploadRecord[],
): Promise<void> {
  const listed = new Set(content.FilterRow?.map(({ PrimaryKey }) => PrimaryKey.toUpperCase()));
  const deleted = changes.filter(
    (change) =>
      change.entityName === 'ServiceLine' &&
      !listed.has(change.entityId) &&
      !isNews(change, askedAtOf(content)),
  );
  await Promise.all(deleted.map(({ entityId }) => forgetLineTimes(entityId)));
}
