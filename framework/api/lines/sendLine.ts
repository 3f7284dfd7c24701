import { LocalCache } from '../../common/cache/LocalCache';
import { queueAndMark } from '../../common/cache/queueAndMark';
import { removeRecord } from '../../common/cache/removeRecord';
import {
  isTimeLineType,
  ServiceLineMiscCostStatuses,
  ServiceLineStatus,
  WebApiModes,
} from '../../common/constants';
import { changedIn } from '../../common/entities/news';
import { replacedUseOf } from '../../common/entities/replacedUse';
import { IsFeatureEnabled } from '../../common/facts/features';
import type { EntityListItem, EntityMap, EntityRecord, EntityUpload } from '../../common/records/uploads';
import { ParseUtils } from '../../common/utils/ParseUtils';
import { EntityService } from '../../services/EntityService';
import type { EntityWrite } from '../../services/executor/queueWrite';
import { MultipleEntityService } from '../../services/MultipleEntityService';
import { entityListOf, withValues } from '../entityLists';
import { forgetLineTimes, keepLineTimes } from './lineTimes';

const LINE = 'ServiceLine';
const AS_SAVE = { mode: WebApiModes.SAVE, query: { Overwrite: true } };

/** Gives values that the request carries in place of the stored line's. */
export type LineValues = (line: EntityRecord) => EntityRecord;

/** The line, followed by its address if it has one. */
export const prepareServiceLineEntities = (entities: EntityMap): EntityListItem[] =>
  entityListOf(entities, LINE, 'ServiceLineAddress');

/** Saves the change and queues its line with the address: what was changed in them, or all of a new one. */
export async function sendLine(
  change: EntityUpload,
  how: Partial<EntityWrite>,
  valuesOf: LineValues = () => ({}),
): Promise<void> {
  let line = change.entityMap?.[LINE];
  await queueAndMark(change, (record, write) => {
    const stored = record.entityMap[LINE] ?? {};
    line = stored;
    const changed = prepareServiceLineEntities(changedIn(record));
    const list = withValues(changed, LINE, () => valuesOf(stored));
    const kind = record.serverHasIt === 'YES' ? { mode: WebApiModes.UPDATE } : AS_SAVE;
    const replacedUse = replacedUseOf(record);
    return MultipleEntityService.updateToQM(LINE, list, { ...write, replacedUse, ...kind, ...how });
  });
  if (isTimeLineType(ParseUtils.parseInt(line?.LineType))) await keepLineTimes(line);
}

/** Sends a line that the server knows, in place of its last state if that is not posted yet. */
export const updateEntity = (change: EntityUpload): Promise<void> =>
  sendLine(change, { mode: WebApiModes.UPDATE, isRetry: true });

/** Sends a line that the server may not know yet. */
export const saveEntity = (change: EntityUpload, valuesOf?: LineValues): Promise<void> =>
  sendLine(change, {}, valuesOf);

/** Does the same without waiting for the queue of the line's parent. */
export const saveEntityBeforeValidation = (change: EntityUpload): Promise<void> =>
  sendLine(change, { dependedQueueId: '' });

/** The line as the lists show it until the office has heard of its deletion. */
const asDeleted = (change: EntityUpload): EntityUpload => ({
  ...change,
  status: 'CACHED',
  entityMap: {
    ...change.entityMap,
    [LINE]: {
      PrimaryKey: change.entityId,
      ...change.entityMap?.[LINE],
      LineStatus: ServiceLineStatus.Deleted,
      ...(IsFeatureEnabled('MiscCostReporting') && { MiscCostStatus: ServiceLineMiscCostStatuses.Deleted }),
    },
  },
});

/** Sends the line's removal, unless the server cannot have the line. */
export async function entityRemoveInTvrCore(change: EntityUpload): Promise<void> {
  await removeRecord(asDeleted(change), ({ entityId }, write) =>
    EntityService.removeUsingPost(LINE, entityId, { ...write, mode: WebApiModes.UPDATE_WITHOUT_CACHE }),
  );
  await forgetLineTimes(change.entityId);
}

/** Removes a line that only this device knows. Any other is saved as deleted, and the next sync point sends that. */
export async function entityRemove(change: EntityUpload): Promise<void> {
  const stored = await LocalCache.getEntityUpload(change.entityId);
  if (stored?.serverHasIt === 'NO') return entityRemoveInTvrCore(change);
  await LocalCache.upsertEntityAndMergeEntityMap(asDeleted(change));
  await forgetLineTimes(change.entityId);
}
