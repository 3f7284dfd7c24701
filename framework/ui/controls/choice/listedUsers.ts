import { LocalCache } from '../../../common/cache/LocalCache';
import { ZelkUtils } from '../../../common/device/ZelkUtils';
import { FilterListStoreV2 } from '../../../stores/FilterListStoreV2';

/** A user is responsible for an account's business area only once. */
export const RESPONSIBLE_COLUMN = 'AccountBusinessAreaResponsible.CRMUserID';

/** The users who already stand in the list from which the form was opened. */
export async function readListedUsers(filterGroupId: string | null | undefined): Promise<unknown[]> {
  const { layout, subFilter, parentId } = FilterListStoreV2.currentState(filterGroupId);
  if (!layout) return [];
  const filterId = subFilter?.SubFilterList[0]?.FilterID;
  const cards = await LocalCache.getCachedFilterContents(
    layout.FilterGroupID,
    filterId,
    parentId,
    ZelkUtils.isOnline(),
  );
  return cards.map(({ RawContent }) => RawContent[RESPONSIBLE_COLUMN]);
}
