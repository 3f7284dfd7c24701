import type { ListView } from './ListView';
import type { ListRecord } from './settings';

export interface SortOptions {
  orderBy?: string;
  /** The sort order. Without one, each call turns the last one round. */
  order?: string;
  reloadApi?: boolean;
  /** Loads the records again, and keeps the present order. */
  reloadApiNoSort?: boolean;
}
/** The field that is sorted by, and under each field's name its last direction. */
export interface SortState {
  field?: string;
  [field: string]: string | { reverse: boolean } | undefined;
}

/** Compares records by a field: texts without regard to case and with their numbers in order, the rest by value. */
export function sortFunction(field: string, reverse = false): (a: ListRecord, b: ListRecord) => number {
  const collator = new Intl.Collator(undefined, { numeric: true, sensitivity: 'base' });
  const compare = (a: unknown, b: unknown): number =>
    typeof a === 'string' || typeof b === 'string'
      ? collator.compare(String(a ?? ''), String(b ?? ''))
      : Number(a ?? 0) - Number(b ?? 0);
  return (a, b) => (reverse ? -1 : 1) * compare(Reflect.get(a, field), Reflect.get(b, field));
}

/** Brings records into the order that was chosen, if one was. */
export function sortRecords<T extends ListRecord[] | undefined>(
  { list, sortFunction }: ListView,
  records: T,
): T {
  const { field } = list.sort;
  const direction = field ? list.sort[field] : undefined;
  if (field && typeof direction === 'object') records?.sort(sortFunction(field, direction.reverse));
  return records;
}

export function setSortColumn(this: ListView, options: SortOptions = {}): void {
  const { sort } = this.list;
  const keepsOrder = !!options.reloadApiNoSort && !!sort.field;
  const field = (!keepsOrder && options.orderBy) || sort.field;
  if (!field) return;
  const last = sort[field];
  const wasReversed = typeof last === 'object' && last.reverse;
  const asked = options.order ? options.order === 'desc' : !wasReversed;
  const reverse = keepsOrder ? wasReversed : asked;
  if (options.reloadApi || options.reloadApiNoSort) this.loadData();

  Object.assign(sort, { [field]: { reverse }, field });
  sortRecords(this, this.records);
  this.render(sortRecords(this, this.filteredDataset) ?? this.records, this.pagerAPI?.state);
  this.raise('sorted', this.element, sort);
}
