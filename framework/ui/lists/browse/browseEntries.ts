import type { EntityRecord } from '../../../common/records/uploads';
import { StringUtils } from '../../../common/utils/StringUtils';

/** A list that the open form browses. `Grp` and `Lbl` of its data are the keys of its title and of its own name. */
export interface BrowsedList {
  readonly filterGroupId: string;
  readonly userDefinedData: EntityRecord;
}
/** One of the lists among which the header lets the technician choose. */
export interface SubFilterEntry {
  readonly filterGroupId: string;
  readonly Grp?: string;
  readonly Lbl?: string;
}

/** Lists that are browsed by themselves, whatever others the form has. */
const NEVER_A_CHOICE: readonly string[] = [
  '94cd488a-06c2-427c-b736-c4e1164dcbf7',
  '4e5dd147-5a93-4cd6-a404-c3acbe1fb08f',
  '4063ae6a-c5a2-4787-afe4-831937ebd668',
];

const lower = (value: unknown): string => String(value ?? '').toLowerCase();

/** Leaves out each list whose title and name an earlier one has. */
export function withoutRepeats(lists: readonly BrowsedList[]): BrowsedList[] {
  const taken: BrowsedList[] = [];
  for (const list of lists) {
    const { Grp, Lbl } = list.userDefinedData;
    const ofGroup = taken.find(({ userDefinedData }) => lower(userDefinedData.Grp).includes(lower(Grp)));
    const isRepeat = Object.values(ofGroup?.userDefinedData ?? {}).some((one) =>
      lower(one).includes(lower(Lbl)),
    );
    if (!isRepeat) taken.push(list);
  }
  return taken;
}

/** What stands beside the title: the key of a name, or a choice. Undefined when there is nothing to browse. */
export function subFilterDisplay(
  filterGroupId: string,
  lists: readonly BrowsedList[],
  data: readonly SubFilterEntry[],
): { readonly nameKey: string } | 'CHOICE' | undefined {
  if (lists.length === 1 || NEVER_A_CHOICE.includes(filterGroupId.toLowerCase())) {
    const own = lists.find((list) => StringUtils.equalsIgnoreCase(list.filterGroupId, filterGroupId));
    return { nameKey: String(own?.userDefinedData.Lbl ?? '') };
  }
  if (data.length > 1) return 'CHOICE';
  return data[0] && { nameKey: data[0].Lbl ?? '' };
}
