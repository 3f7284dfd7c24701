import { useState } from 'react';
import type { FlatRow } from '../../../common/cache/filterRows';
import type { FilterColumn, FilterLayoutResponse } from '../../../common/records/lists';
import { cardOf, flatCells } from '../cards/cardOf';
import { FilterListImage, hasPictures } from '../cards/FilterListImage';
import { ListCard } from '../cards/ListCard';
import type { CardTexts } from '../rowTypes';
import { ItemImageDialog } from './ItemImageDialog';

export interface FilterListItemV2Props extends CardTexts {
  layout: FilterLayoutResponse;
  filterRow: FlatRow;
  mainTableName?: string | null;
  /** A tap picks the row, whatever `showDetail` says. */
  allowSelect?: boolean;
  /** A tap shows the item, and the row is picked there. */
  showDetail?: boolean;
  onValueChange?: (columns: readonly FilterColumn[], row: FlatRow) => void;
  /** Closes the list after a pick. With it a tap picks also where neither of the two flags is set. */
  onClose?: () => void;
}

function itemNumberOf({ ColumnList }: FilterLayoutResponse, row: FlatRow): string {
  const column = ColumnList.toSorted((a, b) => a.ColumnOrder - b.ColumnOrder).findLast(
    ({ ColumnName, Caption }) => ColumnName === 'ServiceLine.ProductNo' || Caption === 'Item Number',
  );
  return column ? String(flatCells(row)(column)) : '';
}

/** A card of a list from which a row is picked for a form. */
export function FilterListItemV2(props: FilterListItemV2Props) {
  const { layout, filterRow, mainTableName, allowSelect, showDetail, onValueChange, onClose } = props;
  const [isDetailShown, setIsDetailShown] = useState(false);
  const [isSelected, setIsSelected] = useState(false);
  const card = cardOf(filterRow.PrimaryKey, layout.ColumnList, flatCells(filterRow), props);

  function pick(): void {
    setIsDetailShown(false);
    if (!filterRow.PrimaryKey) return;
    onValueChange?.(layout.ColumnList, filterRow);
    setIsSelected(Boolean(onClose));
    onClose?.();
  }
  const onTap = showDetail && !allowSelect ? () => setIsDetailShown(true) : pick;
  return (
    <>
      <ListCard
        {...card}
        id={`select_${card.primaryKey}`}
        isSelected={isSelected}
        picture={
          hasPictures(mainTableName) && (
            <FilterListImage mainTableName={mainTableName} primaryKey={card.primaryKey} />
          )
        }
        onClick={allowSelect || showDetail || onClose ? onTap : undefined}
      />
      {isDetailShown && (
        <ItemImageDialog
          codeGroups={props.codeGroups}
          statusList={props.statusList}
          itemNumber={itemNumberOf(layout, filterRow)}
          description={card.title}
          columnList={layout.ColumnList}
          filterRow={filterRow}
          onSelect={pick}
          onCloseFromDetail={() => setIsDetailShown(false)}
        />
      )}
    </>
  );
}
