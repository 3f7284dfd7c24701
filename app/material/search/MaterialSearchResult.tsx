import { MaterialActionCreator } from 'tavrin-common/actions/MaterialActionCreator';
import { EmptyStateIconTypes } from 'tavrin-common/common/constants';
import { type MaterialSearchAnswer, MaterialStore } from 'tavrin-common/stores/MaterialStore';
import { moveAlongTabs } from 'tavrin-common/ui/kit/layout/TabBar';
import { EmptyStateComponent } from 'tavrin-common/ui/kit/notices/EmptyStateComponent';
import { text } from 'tavrin-common/ui/kit/text';
import { useIsServerUsable } from 'tavrin-common/ui/kit/useIsOnline';
import { AppCodeGroupIDs } from '../../base/AppCodeGroupIDs';
import { useCodes } from '../../base/codes';
import { MaterialGrid } from '../MaterialGrid';
import type { MaterialModel } from '../MaterialModel';
import { chosenWarehouses, WAREHOUSES, warehouseLabel } from '../warehouses/warehouses';
import { MaterialSearchResultRow } from './MaterialSearchResultRow';
import { MaterialTab } from './MaterialTab';

const TOO_MANY = 100;

/** One tab for each chosen warehouse, and a page of what was found in the selected one. */
export function MaterialSearchResult({
  model,
  results,
}: {
  model: MaterialModel;
  results: MaterialSearchAnswer;
}) {
  const units = useCodes(AppCodeGroupIDs.kUnitCODE);
  const isOnline = useIsServerUsable();
  const selected = MaterialStore.selectedTabIndex;
  const tabs = chosenWarehouses();
  const countOf = (type: typeof selected): number =>
    results.materialResultCount[`${WAREHOUSES[type].stem}Count`] || 0;
  const rows = results[WAREHOUSES[selected].rows];
  const hasFailed = Boolean(results.materialResultError[`${WAREHOUSES[selected].stem}Error`]);
  const heading = `${text('Label_SearchResultsFor', 'Search Results for')} "${MaterialStore.searchBarValue}"`;

  return (
    <>
      <div className="tabs">
        {/* biome-ignore lint/a11y/noNoninteractiveElementToInteractiveRole: a list of tabs */}
        <ul role="tablist" onKeyDown={moveAlongTabs}>
          {tabs.map((type) => (
            <MaterialTab
              key={type}
              label={`${warehouseLabel(type)} (${countOf(type)})`}
              isSelected={type === selected}
              onTabClick={() => MaterialStore.choose({ selectedTabIndex: type })}
            />
          ))}
        </ul>
      </div>
      <h2 className="material-heading">{heading}</h2>
      <MaterialGrid
        label={heading}
        rows={[...rows.entries()].map(([place, row]) => (
          <MaterialSearchResultRow
            key={`${selected} ${place} ${row.Product_ProductNo}`}
            row={row}
            units={units}
            onAdd={(addition) => void model.add(addition)}
          />
        ))}
        isListEmpty={!rows.length}
        isTableLoading={model.state.isSearching}
        pageLimit={model.state.pageSize}
        pageNumber={MaterialStore.pageNumber[selected]}
        totalNumberOfRecords={countOf(selected)}
        paginationButtonClick={(page) => void model.showPage(page)}
        changePageLimit={(size) => void model.setPageSize(size)}
        bodyStyleClassNames={isOnline ? 'data-grid-body-material' : 'data-grid-body-material-offline'}
        renderEmptyStateMessage={() => <NothingFound count={countOf(selected)} hasFailed={hasFailed} />}
      />
    </>
  );
}

function NothingFound({ count, hasFailed }: { count: number; hasFailed: boolean }) {
  const messageAction = { type: 'search', action: MaterialActionCreator.resetMaterialSearchBar } as const;
  if (hasFailed)
    return (
      <EmptyStateComponent
        messageType={EmptyStateIconTypes.EmptyErrorLoading}
        messageTitle={text('Label_ErrorLoadingData', 'Error Loading Data')}
        messageInfo={text(
          'MessageBox_ProblemLoadingFromDatabaseTrySearchAgain',
          'Looks like there was a problem loading from the database. Try your search again.',
        )}
        messageAction={messageAction}
      />
    );
  const advice = text(
    'MessageBox_TrySearchAgainMoreSpecific',
    'Try your search again with more specific keywords',
  );
  const [title, info] =
    count >= TOO_MANY
      ? [
          text('Label_TooManyMatchesFound', 'Too Many Matches Found'),
          `${text('MessageBox_TooManySearchResults', 'There are too many results for this search. ')} ${advice}`,
        ]
      : [text('Label_NoMatchesFoundEmptySearch', 'No Matches Found'), advice];
  return (
    <EmptyStateComponent
      messageType={EmptyStateIconTypes.EmptyGeneric}
      messageTitle={title}
      messageInfo={info}
      messageAction={messageAction}
    />
  );
}
