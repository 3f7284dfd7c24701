import type { EntityRecord } from '../../../common/records/uploads';
import type { UserDefinedData } from '../../kit/fields/fieldTypes';
import { OnlineCard } from './OnlineCard';
import { resultLines } from './searchResult';

export interface ElasticSearchResultItemProps {
  row: EntityRecord;
  /** The field's user-defined data, whose "Cols" name the columns of each line. */
  userDefinedData: UserDefinedData;
  /** The card offers the item's picture. */
  isESDisplayImage?: boolean;
  onItemSelected: (row: EntityRecord) => void;
}

/** The card of one result from a search index. */
export function ElasticSearchResultItem(props: ElasticSearchResultItemProps) {
  const { row } = props;
  return (
    <OnlineCard
      lines={resultLines(row, props.userDefinedData)}
      itemNumber={props.isESDisplayImage ? String(row.Product_ProductNo ?? '') : undefined}
      onClick={() => props.onItemSelected(row)}
    />
  );
}
