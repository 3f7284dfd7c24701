import { LocalCache } from '../../common/cache/LocalCache';
import { HuxTableIDs, isContactRelation } from '../../common/constants';
import type { CardViewItem, FilterGroupMetadata, FilterLayoutResponse } from '../../common/records/lists';
import type { EntityRecord } from '../../common/records/uploads';
import { UserLocalStorage } from '../../common/storage/UserLocalStorage';
import { type Card, type CodeGroups, toCard } from './listCards';

/** One saved record of one table. */
export interface SavedRecord {
  readonly tableName: string;
  readonly values: EntityRecord;
}
/** The list whose card it becomes. */
export interface CardList {
  readonly filterGroupID: string;
  /** null: its parts are not known, so nothing of it is shown yet. */
  readonly filterIDs: FilterGroupMetadata | null;
  readonly layout: FilterLayoutResponse;
  readonly codeGroupIds?: CodeGroups;
  readonly accountID?: string | null;
}

/** Columns that a list of relations takes from the contact behind the relation. */
const OF_CONTACT = ['FirstName', 'Title', 'Department'];
const COUNTS = ['Notebook_Count', 'Document_Count'];

/** What the card shows: of the saved record, else of the stored card, else what a new record begins with. */
function rawContentOf(
  { tableName, values }: SavedRecord,
  layout: FilterLayoutResponse,
  stored: EntityRecord,
): EntityRecord {
  const main = layout.MainTableID.toUpperCase();
  const showsContact = isContactRelation(main) || main === HuxTableIDs.KEY_MAINTABLE_RELOPPORTUNITYFOCUSAREA;
  const saved = new Map(
    Object.entries(values).map(([column, value]) => {
      const table = showsContact && OF_CONTACT.includes(column) ? 'Contact' : tableName;
      return [`${table}.${column}`, value];
    }),
  );
  const contentOf = (name: string): unknown => {
    if (saved.has(name.trim())) return saved.get(name.trim());
    const isOwner = name.includes('CRMUserID') && tableName !== 'AccountBusinessAreaResponsible';
    const atFirst = COUNTS.includes(name) ? '0' : isOwner ? UserLocalStorage.getCrmUserId() : null;
    return stored[name] ?? atFirst ?? null;
  };
  return Object.fromEntries(layout.ColumnList.map(({ ColumnName }) => [ColumnName, contentOf(ColumnName)]));
}

/** Writes the record on each card by which the list shows it: usually one, in a list of relations one for each. */
export async function parseCardViewFromDetail(
  record: SavedRecord,
  { layout, filterGroupID, codeGroupIds = {} }: CardList,
): Promise<readonly (Card & Pick<CardViewItem, 'PrimaryKey' | 'AccountID'>)[]> {
  const PrimaryKey = String(record.values.PrimaryKey);
  const found = await LocalCache.getFilterItem(PrimaryKey, {
    filterGroupID,
    layoutMaintableID: layout.MainTableID,
  }).catch(() => []); // the list's next answer brings what the record itself does not say
  const stored: typeof found = found.length ? found : [{ rawContent: {} }];
  return stored.map(({ rawContent, primaryKey, accountID }) => ({
    PrimaryKey: primaryKey ?? PrimaryKey,
    ...(accountID && { AccountID: accountID }),
    ...toCard(layout, rawContentOf(record, layout, rawContent), codeGroupIds),
  }));
}

/** Gives the record's cards as the list keeps them; none while the list's parts are not known. */
export async function processResultFromDetail(
  record: SavedRecord,
  list: CardList,
): Promise<readonly CardViewItem[]> {
  if (!list.filterIDs) return [];
  const place = {
    FilterGroupID: list.filterGroupID,
    FilterID: list.filterIDs.SubFilterList[0]?.FilterID ?? '',
  };
  return (await parseCardViewFromDetail(record, list)).map((card) => ({ ...card, ...place }));
}
