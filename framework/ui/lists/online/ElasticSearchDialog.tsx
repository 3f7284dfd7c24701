import type { EntityRecord } from '../../../common/records/uploads';
import type { UserDefinedData } from '../../kit/fields/fieldTypes';
import { ElasticSearchResultItem } from './ElasticSearchResultItem';
import { indexPages } from './indexPages';
import { OnlineDialog } from './OnlineDialog';
import { OnlineResults } from './OnlineResults';
import { shownValues } from './searchResult';

export interface ElasticSearchDisplayProps {
  /** The index ("ESType", "ESSubType", "ESParams") and its cards ("Cols", "barcodeEnabled"). */
  userDefinedData: UserDefinedData;
  onItemSelected: (result: EntityRecord) => void;
  /** Closes the dialog; it is also called after a choice. */
  onClose: () => void;
  /** The cards offer the item's picture. */
  isESDisplayImage?: boolean;
}

/** Searches an index of the server by words. */
export function ElasticSearchDisplay(props: ElasticSearchDisplayProps) {
  const { userDefinedData, isESDisplayImage } = props;
  function choose(result: EntityRecord): void {
    props.onItemSelected(result);
    props.onClose();
  }
  return (
    <OnlineResults
      pagesFor={(searchString) => indexPages(userDefinedData, searchString)}
      hasBarcode={userDefinedData.barcodeEnabled === 'true'}
      shownIn={(result) => shownValues(result, userDefinedData)}
      onOnlyResult={choose}
      renderRow={(result) => (
        <ElasticSearchResultItem
          row={result}
          userDefinedData={userDefinedData}
          isESDisplayImage={isESDisplayImage}
          onItemSelected={choose}
        />
      )}
    />
  );
}

export const ElasticSearchDialog = ({
  title,
  ...display
}: ElasticSearchDisplayProps & { title?: string }) => (
  <OnlineDialog title={title} minWidthPx={350} onClose={display.onClose}>
    <ElasticSearchDisplay {...display} />
  </OnlineDialog>
);
