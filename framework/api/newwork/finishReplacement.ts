import { inTurn } from '../../common/cache/inTurn';
import { LocalCache } from '../../common/cache/LocalCache';
import { selectUploads } from '../../common/cache/uploadRows';
import { LoggerUtils } from '../../common/device/LoggerUtils';
import { giveUp } from '../cancel/newWork';
import { moveEntries, stayingText } from './moveEntries';
import type { Replacement } from './NewWork';
import { REPLACEMENT } from './recordsToCache';

/**
 * Files under new work what waits for the refused one whose place it takes, and only then cancels that. Rejects when
 * something had to be left there.
 */
export const finishReplacement = (requestId: string): Promise<void> =>
  inTurn([requestId], async () => {
    const record = await LocalCache.getEntityUpload(requestId);
    const replacement = record?.linkEntityParams.replacement as Replacement | undefined;
    if (!replacement) return;
    const left = await moveEntries(replacement.refused, replacement.made);
    if (!left.length) await giveUp(String(replacement.refused.ServiceAssignment?.PrimaryKey));
    await LocalCache.removeEntityUpload(requestId);
    if (left.length) throw new Error(stayingText(left));
  });

/** Finishes the replacements that the app was killed in. One that fails is tried again at the next start. */
export async function finishReplacements(): Promise<void> {
  for (const { entityId } of await selectUploads('entity_name = ?', [REPLACEMENT]))
    await finishReplacement(entityId).catch((error: unknown) =>
      LoggerUtils.logZelkError(`[finishReplacement] ${entityId} is not finished:`, error),
    );
}
