/*
 * Draws what the model of a base data list holds: its rows, a failure notice above them, or an
 * empty state in their place, with a tag for a download that runs or has finished. useStore ties
 * the drawing to the model, and taps and requests for further pages go back to it. Reloading the
 * tables and clearing the search go out through BaseDataActionCreator instead. The component keeps
 * no rows or selection itself, so these outlast it in the model.
 */
import './GenericBaseDataList.css';
import { BaseDataActionCreator } from '../../../actions/BaseDataActionCreator';
import { BaseDataStore } from '../../../stores/BaseDataStore';
import { useStore } from '../../kit/follow';
import { Icon } from '../../kit/icons/Icon';
import { useLook } from '../../kit/layout/UISwitcher';
import type { EmptyStateProps } from '../../kit/notices/EmptyStateComponent';
import { text } from '../../kit/text';
import { ListBody, ListFailure, listEmptyState } from '../cards/ListBody';
import type { BaseDataRows } from './BaseDataRows';
import { GenericBaseDataItem } from './GenericBaseDataItem';
import { InfiniteList } from './InfiniteList';
import { getNavigationMenuString } from './rowOfType';

/** The header of the screen answers both actions: it loads the tables anew, or empties its search bar. */
function emptyStateOf({
  baseDataType,
  hasError,
  isNotDownloaded,
  isSearching,
}: BaseDataRows): EmptyStateProps {
  const { refreshBaseData: onReload, resetSearch: onResetSearch } = BaseDataActionCreator;
  const name = getNavigationMenuString(baseDataType);
  const state = listEmptyState({ name, hasError, isNotDownloaded, isSearching, onReload, onResetSearch });
  // A failure or a search keeps what listEmptyState made. In other cases, also when the tables are
  // not on the device, the info and the action are replaced and the rest of the state stays.
  if (hasError || isSearching) return state;
  return {
    ...state,
    messageInfo: text(
      'MessageBox_NoRecordsAvailableReloadPage',
      'There are no records available. Reload the page to get new information.',
    ),
    messageAction: { type: 'reload', action: () => onReload() },
  };
}

/**
 * The status container is drawn even without a tag in it, so that a screen reader can announce the
 * tag once it is put in. The finished tag is a button, and a tap on it dismisses it.
 */
function DownloadTag({ model }: { model: BaseDataRows }) {
  const name = getNavigationMenuString(model.baseDataType);
  return (
    <div className="tag-container" role="status">
      {model.download === 'started' && (
        <p className="download-tag info">
          {text('AppData_DownloadStarted', 'Downloading {0}', name)}
          <Icon source="#icon-in-progress" className="rotating" />
        </p>
      )}
      {model.download === 'finished' && (
        <button type="button" className="download-tag good" onClick={() => model.dismissDownloadTag()}>
          {text('MessageBox_SuccessfulDownload', '{0} downloaded', name)}
          <Icon source="#icon-check" />
        </button>
      )}
    </div>
  );
}

/**
 * The list of customers, equipment or the van's inventory. It fills its parent, which needs a height. The screen owns
 * the model, so a phone that comes back from a record finds the list at that record's row.
 */
export function GenericBaseDataList({ model }: { model: BaseDataRows }) {
  const { baseDataType, rows, isLoading, resultCount } = useStore(model, (same) => same);
  const isModern = useLook() === 'modern';
  // Outside the modern look the tag speaks for a running download, so the empty state is left out.
  // The modern look draws no tag without rows and shows the empty state.
  const isWaitingForTables = !isModern && model.download === 'started';
  // InfiniteList reads startIndex only when it is mounted. With resultCount as its key, a new
  // result mounts it anew and brings the selected row into view, while an unchanged count keeps
  // the scroll position.
  return (
    <div className="filter basedata-list">
      {!isLoading && (rows.length > 0 || !isModern) && <DownloadTag model={model} />}
      {rows.length > 0 && model.hasError && (
        <ListFailure {...listEmptyState({ hasError: true, onReload: () => void model.readOn() })} />
      )}
      {rows.length > 0 ? (
        <InfiniteList
          key={resultCount}
          className="filter-list"
          list={rows}
          rowHeight={BaseDataStore.getRowHeight(baseDataType)}
          startIndex={model.selectedIndex}
          hasNextPage={model.hasNextPage}
          isNextPageLoading={model.isNextPageLoading}
          loadNextPage={() => model.loadNextPage()}
          renderRow={(row, place) => (
            <GenericBaseDataItem
              {...place}
              baseDataType={baseDataType}
              row={row}
              isSelected={model.isMarked(row)}
              onClick={() => model.select(row)}
            />
          )}
        />
      ) : (
        !isWaitingForTables && <ListBody isLoading={isLoading} empty={emptyStateOf(model)} />
      )}
    </div>
  );
}
