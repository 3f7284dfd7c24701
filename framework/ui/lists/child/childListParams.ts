import type { ParamMap } from '../../../common/records/uploads';
import { ParamLocalStorage } from '../../../common/storage/ParamLocalStorage';
import { DetailStore } from '../../../stores/DetailStore';

/**
 * The values by which the open record selects the rows of its lists. They come from the row that it was opened from; a
 * record with an unsent change brings some of its own.
 */
export function childListParams(): ParamMap {
  const own = Object.entries(DetailStore.getChildFilterParameters() ?? {}).filter(
    ([, value]) => value != null,
  );
  return { ...ParamLocalStorage.getAllParams(), ...Object.fromEntries(own) };
}
