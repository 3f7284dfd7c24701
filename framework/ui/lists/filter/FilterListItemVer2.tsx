import { memo } from 'react';
import type { FlatRow } from '../../../common/cache/filterRows';
import { isDraftStatus } from '../../../common/constants/syncStatuses';
import type { FilterLayoutResponse, FilterRow } from '../../../common/records/lists';
import { text } from '../../kit/text';
import { FilterListImage, hasPictures } from '../cards/FilterListImage';
import { ListCard } from '../cards/ListCard';
import { RowSyncMark } from '../cards/RowSyncMark';
import { SyncMark } from '../cards/SyncMark';
import type { CardTexts } from '../rowTypes';
import { listCard } from './listCard';

export interface FilterListItemVer2Props extends CardTexts {
  layout: FilterLayoutResponse;
  filterRow: FlatRow;
  /** The same row as the server sent it: it knows what has become of its last change. */
  rawRow?: FilterRow;
  mainTableName?: string | null;
  isSelected?: boolean;
  /** See `showsShortTimeReports`. */
  isShortTimeReport?: boolean;
  onClick?: (row: FlatRow) => void;
  displayErrorMsg?: (text: string) => void;
}

/** A card of `FilterList`. A list may have thousands: a tap draws only the two whose selection changes. */
export const FilterListItemVer2 = memo(function FilterListItemVer2(props: FilterListItemVer2Props) {
  const { layout, filterRow, rawRow, mainTableName, isSelected, onClick } = props;
  const { isDraft: hasStatusOfDraft, ...card } = listCard(layout, filterRow, props);
  const isDraft = hasStatusOfDraft && rawRow?.IsDraft !== false; // hours that report themselves are none
  const open = onClick && (() => onClick(filterRow));
  const marks = (
    <>
      {!(isDraft && isDraftStatus(rawRow?.CacheStatus)) && (
        <RowSyncMark layout={layout} row={rawRow} onOpen={open} displayErrorMsg={props.displayErrorMsg} />
      )}
      {isDraft && <SyncMark status="draft" text={text('Label_Draft')} />}
    </>
  );
  return (
    <ListCard
      {...card}
      isSelected={isSelected}
      picture={
        hasPictures(mainTableName) && (
          <FilterListImage mainTableName={mainTableName} primaryKey={card.primaryKey} />
        )
      }
      marks={marks}
      onClick={open}
    />
  );
});
