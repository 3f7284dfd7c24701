import { LocalCache } from '../../../common/cache/LocalCache';
import type { DropdownEntry } from './fieldTypes';

/** Entries chosen before in a field, the favourite first; `filterText` where a paged menu had been asked for one. */
export async function readRecentChoices<E extends DropdownEntry>(
  controlName: string,
  filterText?: string,
): Promise<E[]> {
  const rows = await LocalCache.selectTopCodeGroupSelection(controlName, filterText);
  return rows.flatMap(({ RawData }) => {
    try {
      return [JSON.parse(RawData) as E];
    } catch {
      return []; // a favourite less does no harm
    }
  });
}

/** The empty entry is no choice to remember. */
export async function keepRecentChoice(
  controlName: string,
  entry: DropdownEntry,
  filterText?: string,
): Promise<void> {
  if (entry.value === null || entry.value === '') return;
  await LocalCache.insertCodeGroupItem(String(entry.value), controlName, JSON.stringify(entry), filterText);
}

/** Codes that may no longer be chosen never come back as favourites. */
export async function dropInactiveChoices(
  codes: readonly { readonly PrimaryKey?: unknown; readonly Inactive?: unknown }[],
): Promise<void> {
  const inactive = codes
    .filter(({ Inactive }) => Number(Inactive) === 1)
    .map(({ PrimaryKey }) => String(PrimaryKey));
  if (inactive.length) await LocalCache.deleteCodeGroup(inactive);
}
