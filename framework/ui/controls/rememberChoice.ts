import { LoggerUtils } from '../../common/device/LoggerUtils';
import type { DropdownEntry } from '../kit/fields/fieldTypes';
import { keepRecentChoice } from '../kit/fields/recentChoices';

/** Counts a choice towards a field's favourites. A failure costs only the favourite, never the choice. */
export const rememberChoice = (
  controlName: string,
  entry: DropdownEntry,
  filterText?: string,
): Promise<void> =>
  keepRecentChoice(controlName, entry, filterText).catch((error: unknown) =>
    LoggerUtils.error(`[rememberChoice - LocalCache.insertCodeGroupItem] Error: ${error}`),
  );
