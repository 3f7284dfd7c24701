import { splitColumnName } from '../../../common/entities/entityMaps';
import { StringUtils } from '../../../common/utils/StringUtils';
import type { BrowseEntry, UserDefinedData } from '../../kit/fields/fieldTypes';
import { isSameKey } from '../recordValues';

/** What picks one of the variants of a service. */
export interface ServiceWish {
  /** The product of the assignment's equipment. */
  readonly productId: unknown;
  /** The user's own facility, then the consolidated one. */
  readonly facilityIds: readonly unknown[];
}

export const SERVICE = 'Service.Service';
const CODE = 'Code.GlobalCodeId';
const [PRODUCT, FACILITY] = ['Service.ProductID', 'ServiceFacility.FacilityID'];

/** Whether each service is offered only once, by the variant that goes with the machine. */
export const hasVariants = (controlName: string, { RemoveDuplicate }: UserDefinedData): boolean =>
  controlName === 'ServiceAssignment.ServiceID' && Number(RemoveDuplicate) === 1;

/** What the variants of one service have in common. */
export const serviceOf = ({ item }: BrowseEntry): string => JSON.stringify([item?.[SERVICE], item?.[CODE]]);

/** The columns that tell variants apart, as far as a query has their tables. */
export const variantColumns = (tables: readonly string[]): string[] =>
  [SERVICE, CODE, PRODUCT, FACILITY].filter((column) => tables.includes(splitColumnName(column)[0]));

const isBlank = StringUtils.isNullOrEmptyOrNULLString;
const having = (variants: readonly BrowseEntry[], column: string, value: unknown): BrowseEntry[] =>
  isBlank(value) ? [] : variants.filter(({ item }) => isSameKey(item?.[column], value));

function bestVariant(variants: readonly BrowseEntry[], { productId, facilityIds }: ServiceWish) {
  const ofProduct = having(variants, PRODUCT, productId);
  const candidates = ofProduct.length ? ofProduct : variants;
  if (candidates.length === 1) return candidates[0];
  return facilityIds.flatMap((id) => having(candidates, FACILITY, id))[0];
}

/** Offers each service once. Without an equipment, only those that are tied to no product. */
export function eachServiceOnce(entries: readonly BrowseEntry[], wish: ServiceWish): BrowseEntry[] {
  const services = new Map<string, BrowseEntry[]>();
  for (const entry of entries) {
    const { item } = entry;
    if (!item || (isBlank(wish.productId) && !isBlank(item[PRODUCT]))) continue;
    const name = serviceOf(entry);
    services.set(name, [...(services.get(name) ?? []), entry]);
  }
  const chosen = new Set([...services.values()].map((variants) => bestVariant(variants, wish)));
  return entries.filter((entry) => !entry.item || chosen.has(entry));
}
