// Cards of the paged lists. A card of a start-menu list belongs to no account.
import type { SqlParam } from 'platform/sql/engine';
import { rowsOf } from '../../core/database/rows';
import { isContactRelation } from '../constants/ids';
import type { CardViewItem } from '../records/lists';
import type { EntityRecord } from '../records/uploads';
import { inTransaction, readRows, upper, write } from './cacheDatabase';
import type { CacheRow } from './cacheRows';

export interface CachedCard {
  /**
   * The primary key, followed by "-" and the sub-filter's id when the card has one, so a record
   * can stand under several sub-filters.
   */
  ID: string;
  PrimaryKey: string;
  AccountId: string;
  FilterGroupId: string;
  FilterId: string;
  CardHeading: string;
  CardDetail: string;
  CardDetailExtraline: string;
  RawContent: EntityRecord;
  /**
   * Counts from 0 within the page for cards stored online, but through the whole list for those
   * placed by `placeBehind`, so it gives an order only together with `Page`.
   */
  Index: number;
  Page: number;
  isAvailableOffline: boolean;
}
export interface CardQuery {
  filterGroupID: string;
  layoutMaintableID?: string;
}
type CardRow = CacheRow<'filter_card'>;
type Place = Pick<CachedCard, 'Index' | 'Page' | 'isAvailableOffline'>;

const PAGE_SIZE = 30;

/** The stored key of an account: '' for none, which callers also write as the texts "NULL" and "UNDEFINED". */
function accountKey(accountId: string | null | undefined): string {
  // Compared after upper-casing, so "null" and "undefined" give '' too. Writing and reading both
  // go through here, or cards without an account would not be found again.
  const id = upper(accountId);
  return id === 'NULL' || id === 'UNDEFINED' ? '' : id;
}

/** The cards of a sub-filter and parent by page; offline only those that were downloaded. */
export async function getCachedFilterContents(
  filterGroupId: string,
  filterId: string | null | undefined,
  parentId: string | null | undefined,
  isOnline: boolean,
): Promise<CachedCard[]> {
  // `isOnline` as true lets each row of the list pass, so the offline mark filters only when it is
  // false. Page sorts before position because online positions start again at 0 on each page.
  const rows = await readRows<CardRow>(
    `SELECT * FROM filter_card WHERE filter_group_id = ? AND filter_id = ? AND account_id = ?
      AND (? OR is_available_offline) ORDER BY page, position`,
    [upper(filterGroupId), upper(filterId), accountKey(parentId), isOnline],
  );
  return rows.map(toCard);
}

/** Stores cards. Online they are that page of the list; offline, new ones follow behind `cachedRows`. */
export async function saveFilterContents(
  cards: readonly CardViewItem[],
  filterGroupId: string,
  page: number | string,
  parentId: string | null | undefined,
  isOnline: boolean,
  cachedRows: readonly CachedCard[] = [],
): Promise<void> {
  const known = new Map(cachedRows.map((row) => [row.PrimaryKey, row]));
  // New cards are numbered from the number of cached rows: with 30 of them, the first unknown card
  // gets index 30 and page 2, the next one index 31. Known cards use up no number.
  let count = cachedRows.length;
  await store(cards, filterGroupId, parentId, (card, index, stored) => {
    if (isOnline) {
      // A refresh keeps the offline mark of a stored card; a card that is new to the list starts
      // without one.
      return { Index: index, Page: Number(page), isAvailableOffline: stored?.isAvailableOffline ?? false };
    }
    const { Index, Page } = known.get(card.PrimaryKey) ?? placeBehind(count++);
    return { Index, Page, isAvailableOffline: true };
  });
}

/** Brings a list up to date with a record saved on this device: in its place, or behind the others. */
export async function saveFilterItem(
  cards: readonly CardViewItem[],
  params: { filterGroupId?: string; filterGroupID?: string; accountID?: string | null },
  isOnline: boolean,
): Promise<void> {
  const group = params.filterGroupId || params.filterGroupID || '';
  await store(
    cards,
    group,
    params.accountID,
    (_, index, stored, count) => stored ?? { ...placeBehind(count + index), isAvailableOffline: !isOnline },
  );
}

/**
 * Pages count from 1 and indexes from 0: count 29 gives ceil(30 / 30) = page 1, count 30 gives
 * ceil(31 / 30) = page 2.
 */
const placeBehind = (count: number): Pick<Place, 'Index' | 'Page'> => ({
  Index: count,
  Page: Math.ceil((count + 1) / PAGE_SIZE),
});

/**
 * Reads the list's cards, asks `placeOf` where each passed card goes and writes them, all in one
 * transaction, so that the places rest on the cards as they stand at the write. Stored cards that
 * are not passed in stay; without cards or a group id nothing happens.
 */
async function store(
  cards: readonly CardViewItem[],
  filterGroupId: string,
  accountId: string | null | undefined,
  placeOf: (card: CardViewItem, index: number, stored: CachedCard | undefined, count: number) => Place,
): Promise<void> {
  const group = upper(filterGroupId);
  if (!group || !cards.length) return;
  await inTransaction(async (tx) => {
    const rows = rowsOf<CardRow>(
      await tx.run('SELECT * FROM filter_card WHERE filter_group_id = ?', [group]),
    );
    const stored = new Map(rows.map((row) => [row.primary_key, toCard(row)]));
    const lists = cards.map((card, index): SqlParam[] => {
      const { Index, Page, isAvailableOffline } = placeOf(
        card,
        index,
        stored.get(card.PrimaryKey),
        rows.length,
      );
      // The values go in by position, so their order and number must match the table's columns and
      // the twelve placeholders below. A card's own account goes before the one passed in.
      return [
        group,
        card.FilterID ? `${card.PrimaryKey}-${card.FilterID}` : card.PrimaryKey,
        card.PrimaryKey,
        accountKey(card.AccountID ?? accountId),
        upper(card.FilterID),
        card.CardHeading,
        card.CardDetail,
        card.CardDetailExtraline,
        JSON.stringify(card.RawContent),
        Index,
        Page,
        isAvailableOffline,
      ];
    });
    await tx.runMany(`INSERT OR REPLACE INTO filter_card VALUES(?${', ?'.repeat(11)})`, lists);
  });
}

export async function deleteCachedFilterContents(
  filterGroupId: string,
  filterId: string | null | undefined,
): Promise<void> {
  // The account is no part of the condition, so the sub-filter's cards go for all accounts.
  await write('DELETE FROM filter_card WHERE filter_group_id = ? AND filter_id = ?', [
    upper(filterGroupId),
    upper(filterId),
  ]);
}

/** The stored cards of a record; in a list of relations to contacts, those of that contact. */
export async function getFilterItem(
  primaryKey: string,
  query: CardQuery,
): Promise<{ rawContent: EntityRecord; accountID?: string; primaryKey?: string }[]> {
  const ofContact = isContactRelation(query.layoutMaintableID ?? '');
  // `json_each` walks the top-level fields of the content, so a field such as "Relation.ContactID"
  // with the value "ab1" matches the key "AB1". Both conditions take one parameter, which lets
  // them share the parameters below.
  const condition = ofContact
    ? `EXISTS(SELECT 1 FROM json_each(raw_content) WHERE key LIKE '%.ContactID' AND upper(value) = ?)`
    : 'upper(primary_key) = ?';
  const rows = await readRows<CardRow>(
    `SELECT * FROM filter_card WHERE filter_group_id = ? AND ${condition}`,
    [upper(query.filterGroupID), upper(primaryKey)],
  );
  // Spreading `false` adds nothing, so `accountID` and `primaryKey` are absent outside lists of
  // contact relations.
  return rows.map(toCard).map(({ RawContent, AccountId, PrimaryKey }) => ({
    rawContent: RawContent,
    ...(ofContact && { accountID: AccountId, primaryKey: PrimaryKey }),
  }));
}

/** Marks every card of the list as there offline, or not. */
export async function updateAccountMenuEntites(filterGroupId: string, value: boolean | 0 | 1): Promise<void> {
  await write('UPDATE filter_card SET is_available_offline = ? WHERE filter_group_id = ?', [
    value,
    upper(filterGroupId),
  ]);
}

function toCard(row: CardRow): CachedCard {
  return {
    ID: row.id,
    PrimaryKey: row.primary_key,
    AccountId: row.account_id,
    FilterGroupId: row.filter_group_id,
    FilterId: row.filter_id,
    CardHeading: String(row.heading),
    CardDetail: String(row.detail),
    CardDetailExtraline: String(row.extra_line),
    RawContent: JSON.parse(row.raw_content),
    Index: row.position,
    Page: row.page,
    isAvailableOffline: Boolean(row.is_available_offline),
  };
}
