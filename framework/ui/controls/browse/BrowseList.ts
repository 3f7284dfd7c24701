import type { BaseDataQuerySpec } from '../../../common/records/baseData';
import type { EntityMap, EntityRecord } from '../../../common/records/uploads';
import { UserLocalStorage } from '../../../common/storage/UserLocalStorage';
import { ArrayUtils } from '../../../common/utils/ArrayUtils';
import { searchesFor } from '../../../common/utils/findItems';
import { StringUtils } from '../../../common/utils/StringUtils';
import { BaseDataDbService } from '../../../services/basedata/BaseDataDbService';
import { SettingsStore } from '../../../stores/SettingsStore';
import type { BrowseEntry, UserDefinedData } from '../../kit/fields/fieldTypes';
import { readRecentChoices } from '../../kit/fields/recentChoices';
import type { PageSource } from '../../kit/paging/PagedWindow';
import { emptyKeyLike, isSameKey, listOf } from '../recordValues';
import { rememberChoice } from '../rememberChoice';
import { columnsToRead, isColumnName, keyColumnOf } from './columns';
import { joinedBy, oneOf } from './conditions';
import { generateDescription, generateItem, generatePrimaryKey, getConcatString, PAGING_KEY } from './item';
import { currentRowQuery, keyQuery, listQuery, narrowed } from './query';
import { placeColumnsOf } from './rowColumns';
import {
  eachServiceOnce,
  hasVariants,
  SERVICE,
  type ServiceWish,
  serviceOf,
  variantColumns,
} from './serviceVariants';

/** Variants of a service take rows that are not shown, so their list reads and holds more. */
const PAGING = { usual: { pageSize: 10, pagesHeld: 3 }, services: { pageSize: 20, pagesHeld: 5 } };

/** The rows that one browse field reads from the base data, for one state of the open record. */
export class BrowseList {
  readonly #controlName: string;
  readonly #data: UserDefinedData;
  readonly #record: EntityMap;
  readonly #query: BaseDataQuerySpec;
  readonly #columns: readonly string[];
  /** Present where each service is offered only once. */
  readonly #wish: ServiceWish | undefined;

  constructor(controlName: string, data: UserDefinedData, record: EntityMap) {
    const user = UserLocalStorage.crmUser.get();
    if (user && hasVariants(controlName, data))
      this.#wish = {
        productId: record.ServiceAssignment?.EquipmentProductID,
        facilityIds: [user.FacilityID, SettingsStore.getConsolidatedFacility()],
      };
    const more = this.#wish && variantColumns(listOf(data.Tbl));
    this.#controlName = controlName;
    this.#data = data;
    this.#record = record;
    this.#columns = columnsToRead(data, more);
    // Filters may take values from the signed-in user.
    this.#query = listQuery(
      data,
      user && !record.CRMUser ? { ...record, CRMUser: { ...user } } : record,
      more,
    );
  }

  /** The entry of a value that the field holds. Where the device lacks its row, a key that people can read is shown. */
  async entryOf(value: unknown): Promise<BrowseEntry> {
    const isOwn = (entry: BrowseEntry): boolean => isSameKey(entry.value, value);
    // The service logs a failure.
    const read = (query: BaseDataQuerySpec) => this.#read(query).catch((): BrowseEntry[] => []);
    const found = await read(currentRowQuery(this.#data, this.#record, value));
    const own = found.filter(isOwn);
    // An item may have a row for each language and warehouse. The list offers the one that goes with the record.
    const ofKey = narrowed(this.#query, oneOf(keyColumnOf(this.#data), [value]));
    const offered = own.length > 1 ? await read(ofKey) : [];
    const row = offered.find(isOwn) ?? own[0] ?? (found.length === 1 ? found[0] : undefined);
    if (row) return row;
    // What has no row in its place is still called the same.
    const elsewhere = placeColumnsOf(this.#data).length ? await read(keyQuery(this.#data, value)) : [];
    const key = typeof value === 'string' && !StringUtils.isGUID(value) ? value : '';
    return { value: String(value), description: elsewhere.find(isOwn)?.description ?? key, item: null };
  }

  /** Services go with a machine, and none is chosen yet. */
  get waitsForEquipment(): boolean {
    return Boolean(this.#wish) && StringUtils.isNullOrEmptyOrNULLString(this.#wish?.productId);
  }

  /** The pages of the rows that a search finds. The first one begins with the empty entry. */
  pages(searchString: string): PageSource<BrowseEntry, string> {
    const { pageSize, pagesHeld } = this.#paging;
    const options = {
      pageSize,
      concatString: this.#separator,
      overrideOrderBy: Boolean(this.#wish),
    };
    let searches = searchesFor(searchString);
    return {
      pagesHeld,
      keyOf: ({ item }) => String(item?.[PAGING_KEY]),
      read: async (pageNumber, endIdentifier) => {
        const withFirstItemBlank = pageNumber === 1;
        await BaseDataDbService.generateIndices(this.#query);
        let rows: EntityRecord[] = [];
        for (const wanted of searches) {
          const paging = { ...options, searchString: wanted, pageNumber, endIdentifier, withFirstItemBlank };
          rows = await BaseDataDbService.fetchPagedFilterFromDbAsRawQuery(this.#query, paging);
          if (!rows.length) continue;
          searches = [wanted]; // the further pages keep it
          break;
        }
        const entries = rows.map((row) => this.#entryOfRow(row));
        if (!withFirstItemBlank || !entries[0]) return entries;
        return [{ value: emptyKeyLike(entries[0].value), description: '', item: null }, ...entries];
      },
    };
  }

  /**
   * What the menu shows of the entries that it holds. A list of one page is sorted by its descriptions. A longer one
   * keeps the order of its query: else a new page would scatter among rows that were scrolled past.
   */
  shown(held: readonly BrowseEntry[], isFromStart: boolean): BrowseEntry[] {
    const entries = this.#offered(held);
    if (isFromStart && held.length < this.#paging.pageSize)
      entries.sort((a, b) => a.description.localeCompare(b.description));
    if (this.#controlName !== 'ServiceAssignmentElementValue.ReportedValue') return entries;
    const results = entries.filter(({ item }) => item);
    return [
      ...entries.filter(({ item }) => !item),
      ...ArrayUtils.getSortedArrayByNumericKey(results, 'description'),
    ];
  }

  /** The one entry that a search has found. A full page may have another one behind it. */
  onlyRow(firstPage: readonly BrowseEntry[]): BrowseEntry | undefined {
    const [only, ...others] = this.#offered(firstPage).filter(({ item }) => item);
    return others.length || firstPage.length >= this.#paging.pageSize ? undefined : only;
  }

  /** The entries chosen before, read anew: a remembered row would bring the price of its day. */
  async recent(): Promise<BrowseEntry[]> {
    return this.offersOf(await readRecentChoices(this.#controlName, this.#filterText));
  }
  /** What the list offers now of these choices: of a service the variant for the machine, whichever was chosen. */
  async offersOf(chosen: readonly BrowseEntry[]): Promise<BrowseEntry[]> {
    if (!chosen.length) return [];
    const column = this.#wish ? SERVICE : keyColumnOf(this.#data);
    const nameOf = this.#wish ? serviceOf : ({ value }: BrowseEntry) => String(value).toUpperCase();
    const keys = chosen.map(({ item }) => item?.[column]);
    const entries = this.#offered(await this.#read(narrowed(this.#query, oneOf(column, keys))));
    const offers = chosen.flatMap((one) => entries.find((entry) => nameOf(entry) === nameOf(one)) ?? []);
    return [...new Set(offers)];
  }
  /** The one entry of which a shown or searched column is the scanned code, in any letter case. */
  async entryOfCode(code: string): Promise<BrowseEntry | undefined> {
    const columns = [...listOf(this.#data.Col), ...listOf(this.#data.SearchCol)].filter(isColumnName);
    const conditions = columns.map((column) => oneOf(`${column} COLLATE NOCASE`, [code]));
    const entries = this.#offered(await this.#read(narrowed(this.#query, joinedBy('OR', conditions))));
    return entries.length === 1 ? entries[0] : undefined;
  }
  async remember(entry: BrowseEntry): Promise<void> {
    if (entry.item) await rememberChoice(this.#controlName, entry, this.#filterText);
  }

  get #paging() {
    return this.#wish ? PAGING.services : PAGING.usual;
  }
  get #separator(): string {
    return getConcatString(this.#controlName);
  }
  /** Each filter has favourites of its own. */
  get #filterText(): string | undefined {
    const filter = this.#query.multiFilters;
    return filter && [filter.filters, ...filter.values].join(' ');
  }

  /** Gives the entries to offer: each key once, and no row without a description: it would look like the empty entry. */
  #offered(entries: readonly BrowseEntry[]): BrowseEntry[] {
    const wanted = this.#wish ? eachServiceOnce(entries, this.#wish) : entries;
    const named = wanted.filter(({ item, description }) => !item || description);
    return named.filter(
      (entry) => !entry.item || entry === named.find(({ item, value }) => item && value === entry.value),
    );
  }
  async #read(query: BaseDataQuerySpec): Promise<BrowseEntry[]> {
    return (await BaseDataDbService.fetchFilterFromDbAsRawQuery(query)).map((row) => this.#entryOfRow(row));
  }
  #entryOfRow(row: EntityRecord): BrowseEntry {
    const item = generateItem(row, this.#columns);
    const description = generateDescription(item, this.#data, this.#separator);
    return { value: generatePrimaryKey(item, this.#data), description, item };
  }
}
