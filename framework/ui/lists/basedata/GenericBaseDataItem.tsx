/*
 * Draws a row of base data as a ListCard: rowOfType supplies its key and texts, while the
 * selection, the click and the place in the list are handed on as they came.
 */
import type { GenericBaseDataType } from '../../../common/constants';
import type { EntityRecord } from '../../../common/records/uploads';
import { FilterListImage } from '../cards/FilterListImage';
import { ListCard } from '../cards/ListCard';
import type { RowPlace } from './InfiniteList';
import { rowOfType } from './rowOfType';

export interface GenericBaseDataItemProps extends Partial<RowPlace> {
  baseDataType: GenericBaseDataType;
  row: EntityRecord;
  isSelected: boolean;
  onClick: () => void;
}

/** One customer, with its picture; one machine; or one item of the van. */
export function GenericBaseDataItem({ baseDataType, row, ...item }: GenericBaseDataItemProps) {
  const card = rowOfType(baseDataType, row);
  const picture = baseDataType === 'CUSTOMER' && (
    <FilterListImage mainTableName="Account" primaryKey={card.primaryKey} />
  );
  // The spread of the item wins over fields of the card, and the class name and picture win over
  // both.
  return <ListCard {...card} {...item} className="basedata-filter-item" picture={picture} />;
}
