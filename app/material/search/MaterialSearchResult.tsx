/*
 * Renders the answer to a material search as tabs and one paged grid for the selected kind of
 * warehouse. The selected tab, the page numbers, the searched text and the kinds still loading
 * come from MaterialStore; rows, counts and errors come from the results, under names built from
 * ANSWER_NAMES. Choosing a tab writes to the store, while paging, adding and searching again go
 * through the model. When the grid is empty, the count, the error and the other tabs decide which
 * message takes its place.
 */
import { MaterialActionCreator } from 'tavrin-common/actions/MaterialActionCreator';
import { EmptyStateIconTypes, WarehouseType } from 'tavrin-common/common/constants';
import { ANSWER_NAMES, type MaterialSearchAnswer, MaterialStore } from 'tavrin-common/stores/MaterialStore';
import { moveAlongTabs } from 'tavrin-common/ui/kit/layout/TabBar';
import { EmptyStateComponent } from 'tavrin-common/ui/kit/notices/EmptyStateComponent';
import { text } from 'tavrin-common/ui/kit/text';
import { useIsServerUsable } from 'tavrin-common/ui/kit/useIsOnline';
import { AppCodeGroupIDs } from '../../base/AppCodeGroupIDs';
import { useCodes } from '../../base/codes';
import { MaterialGrid } from '../MaterialGrid';
import type { MaterialModel } from '../MaterialModel';
import { TechnicianChoice } from '../warehouses/TechnicianChoice';
import { canChooseMore, chosenWarehouses, warehouseLabel } from '../warehouses/warehouses';
import { MaterialSearchResultRow } from './MaterialSearchResultRow';
import { MaterialTab } from './MaterialTab';

/**
 * The limit itself counts as too many: a count of exactly 100 gets that message.
 */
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
  // Undefined means that no number came for this kind, and 0 that the search found nothing. The
  // labels and the empty messages depend on that difference, so the two must not be merged.
  const countOf = (type: WarehouseType): number | undefined =>
    results.materialResultCount[`${ANSWER_NAMES[type].stem}Count`];
  /** A kind that was not searched has no number. */
  function labelOf(type: WarehouseType): string {
    // While a kind is awaited, the loading word takes the place of its count, so a number from
    // before isn't shown as the current one. A count of 12 adds "(12)" to the label and 0 adds
    // "(0)".
    const found = MaterialStore.awaited.has(type) ? text('Label_Loading', 'Loading') : countOf(type);
    return found === undefined ? warehouseLabel(type) : `${warehouseLabel(type)} (${found})`;
  }
  // A kind without rows in the answer gives an empty list, which leads to the empty messages
  // below.
  const rows = results[ANSWER_NAMES[selected].rows] ?? [];
  // The count is used as a truth value, so kinds with 0 and kinds without a number both drop out.
  // With 0 in the selected tab, 3 in a second and no number in a third, just the second remains.
  const othersWithMatches = tabs.filter((type) => type !== selected && countOf(type));
  // Kept apart from the count, so that a failure without a number isn't taken for a kind that was
  // not searched, nor a failure with 0 for a real lack of matches.
  const hasFailed = Boolean(results.materialResultError[`${ANSWER_NAMES[selected].stem}Error`]);
  const heading = `${text('Label_SearchResultsFor', 'Search Results for')} "${MaterialStore.searchBarValue}"`;

  // The order of the empty messages matters: no number and no error means not searched; 0 without
  // an error, while another tab has matches, points to that tab; the rest goes to NothingFound.
  // The row keys join tab, place and product number, so a product listed twice on a page still has
  // distinct keys, and changing the tab mounts new rows instead of carrying over the state of old
  // ones.
  return (
    <>
      <div className="tabs">
        {/* biome-ignore lint/a11y/noNoninteractiveElementToInteractiveRole: a list of tabs */}
        <ul role="tablist" onKeyDown={moveAlongTabs}>
          {tabs.map((type) => (
            <MaterialTab
              key={type}
              label={labelOf(type)}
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
        isTableLoading={MaterialStore.awaited.has(selected)}
        pageLimit={model.state.pageSize}
        pageNumber={MaterialStore.pageNumber[selected]}
        totalNumberOfRecords={countOf(selected)}
        paginationButtonClick={(page) => void model.showPage(page)}
        changePageLimit={(size) => void model.setPageSize(size)}
        bodyStyleClassNames={isOnline ? 'data-grid-body-material' : 'data-grid-body-material-offline'}
        renderEmptyStateMessage={() =>
          countOf(selected) === undefined && !hasFailed ? (
            <NotSearched onSearch={() => void model.searchSelected()} />
          ) : countOf(selected) === 0 && !hasFailed && othersWithMatches.length ? (
            <FoundElsewhere types={othersWithMatches} labelOf={labelOf} />
          ) : (
            <NothingFound
              count={countOf(selected) ?? 0}
              hasFailed={hasFailed}
              canSearchMore={canChooseMore(isOnline)}
            />
          )
        }
      />
    </>
  );
}

/**
 * The selected kind of warehouse was ticked, or came within reach, after the search; or it is that of a colleague who is
 * still to be chosen.
 */
const NotSearched = ({ onSearch }: { onSearch: () => void }) =>
  MaterialStore.selectedTabIndex === WarehouseType.OtherTechWarehouse &&
  !MaterialStore.warehouseIDs.otherWarehouseID ? (
    <section className="empty-state">
      <h2>{text('Label_ChooseTechnician', 'Choose a technician')}</h2>
      <TechnicianChoice onChosen={onSearch} />
    </section>
  ) : (
    <EmptyStateComponent
      messageType={EmptyStateIconTypes.EmptySearchData}
      messageTitle={text('Label_NotSearched', 'Not searched yet')}
      messageInfo={text('MessageBox_NotSearched', 'The last search has left out this warehouse.')}
      messageAction={{ type: 'search', action: onSearch }}
    />
  );

/** The selected kind of warehouse has none of what others have. */
function FoundElsewhere({
  types,
  labelOf,
}: {
  /**
   * Must hold at least one kind, as the first is the target of the button; the caller checks the
   * length before rendering this.
   */
  types: readonly WarehouseType[];
  labelOf: (type: WarehouseType) => string;
}) {
  // The first match in tab order is the one the button opens, while the message lists the others
  // too, with the same labels as their tabs.
  const [selectedTabIndex] = types;
  return (
    <EmptyStateComponent
      messageType={EmptyStateIconTypes.EmptyGeneric}
      messageTitle={text('Label_NoMatchesFoundEmptySearch', 'No Matches Found')}
      messageInfo={text('MessageBox_FoundElsewhere', 'Found elsewhere: {0}', types.map(labelOf).join(', '))}
      messageAction={{ type: 'show', action: () => MaterialStore.choose({ selectedTabIndex }) }}
    />
  );
}

interface NothingFoundProps {
  /**
   * The caller passes 0 when there is no number. That happens here just after a failure, where the
   * count isn't read.
   */
  count: number;
  hasFailed: boolean;
  /** Whether more warehouses within reach could be searched. */
  canSearchMore: boolean;
}
function NothingFound({ count, hasFailed, canSearchMore }: NothingFoundProps) {
  // Shared by the outcomes below. The const assertion keeps the type of 'search' a literal instead
  // of widening it to string.
  const messageAction = { type: 'search', action: MaterialActionCreator.resetMaterialSearchBar } as const;
  // Failure is handled before the count is looked at, since a failed search with 0 would otherwise
  // be reported as having no matches.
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
  // The count can be above zero although no rows came: 100 or more gives the title for too many
  // matches, and 0 the one for none. The hint to choose more warehouses is added just in the
  // second case, because a wider search wouldn't shorten a result that is already too long.
  const [title, info] =
    count >= TOO_MANY
      ? [
          text('Label_TooManyMatchesFound', 'Too Many Matches Found'),
          `${text('MessageBox_TooManySearchResults', 'There are too many results for this search. ')} ${advice}`,
        ]
      : [
          text('Label_NoMatchesFoundEmptySearch', 'No Matches Found'),
          canSearchMore
            ? `${advice} ${text('MessageBox_SearchMoreWarehouses', 'Or choose more under "Warehouses".')}`
            : advice,
        ];
  return (
    <EmptyStateComponent
      messageType={EmptyStateIconTypes.EmptyGeneric}
      messageTitle={title}
      messageInfo={info}
      messageAction={messageAction}
    />
  );
}
