import type { FilterColumn, FilterLayoutResponse, FilterRow } from '../../../common/records/lists';
import type { UserDefinedData } from '../../kit/fields/fieldTypes';
import { useModel } from '../../kit/follow';
import { text } from '../../kit/text';
import { lineOf, rawCells } from '../cards/cardOf';
import { BrowsedList } from './BrowsedList';
import { OnlineDialog } from './OnlineDialog';
import { OnlineFilterBrowseItem } from './OnlineFilterBrowseItem';
import { OnlineMessage, type OnlineMessageProps } from './OnlineMessage';
import { OnlineResults } from './OnlineResults';

export interface OnlineFilterBrowseDisplayProps extends Pick<OnlineMessageProps, 'wayWithoutList'> {
  filterGroupId: string;
  /** The field's user-defined data, whose "Params" name the columns of the open record that narrow the list. */
  userDefinedData?: UserDefinedData | null;
  /** Gets the columns that the form is to fill from the row; without a row it empties them. */
  onFilterBrowseSelect?: (
    columns: readonly FilterColumn[],
    row: FilterRow | null,
    layout: FilterLayoutResponse,
  ) => void;
  onLayoutRetrieved: (layout: FilterLayoutResponse) => void;
  /** Closes the dialog; it is also called after a choice. */
  onClose: () => void;
}

/** Lists and searches a list of the server, to pick one row. */
export function OnlineFilterBrowseDisplay(props: OnlineFilterBrowseDisplayProps) {
  const list = useModel(() => new BrowsedList(props.filterGroupId, props.onLayoutRetrieved));
  const { definition } = list;
  if (!definition) {
    const error = list.hasError ? new Error(text('Label_ErrorLoadingData', 'Error Loading Data')) : undefined;
    return (
      <div className="online-results">
        <OnlineMessage
          isLoading={!error}
          error={error}
          wayWithoutList={props.wayWithoutList}
          onRetry={() => void list.load()}
        />
      </div>
    );
  }
  const { layout } = definition;
  function choose(row: FilterRow): void {
    props.onFilterBrowseSelect?.(layout.ColumnList, row, layout);
    props.onClose();
  }
  return (
    <OnlineResults
      listsAll
      wayWithoutList={props.wayWithoutList}
      pagesFor={(searchString) => list.pagesFor(searchString, props.userDefinedData?.Params)}
      hasBarcode={props.userDefinedData?.barcodeEnabled === 'true'}
      shownIn={(row) => layout.ColumnList.filter((column) => lineOf(column) >= 0).map(rawCells(row))}
      onOnlyResult={choose}
      renderRow={(row) => <OnlineFilterBrowseItem row={row} definition={definition} onSelect={choose} />}
    />
  );
}

export const OnlineFilterBrowseDialog = ({
  title,
  ...display
}: OnlineFilterBrowseDisplayProps & { title?: string }) => (
  <OnlineDialog title={title} minWidthPx={300} onClose={display.onClose}>
    <OnlineFilterBrowseDisplay {...display} />
  </OnlineDialog>
);
