import './FilterList.css';
import { useCallback, useEffect, useEffectEvent, useLayoutEffect, useMemo, useRef, useState } from 'react';
import { FilterListActionCreator } from '../../../actions/FilterListActionCreator';
import type { FlatRow } from '../../../common/cache/filterRows';
import type { StatusList } from '../../../common/lists/cardText';
import { FilterUtils } from '../../../common/lists/FilterUtils';
import { FilterSelectedItemLocalStorage as Selection } from '../../../common/storage/FilterSelectedItemLocalStorage';
import { StringUtils } from '../../../common/utils/StringUtils';
import { FilterListStore } from '../../../stores/FilterListStore';
import { NavigationStore } from '../../../stores/NavigationStore';
import { useModel, useStore } from '../../kit/follow';
import { useLook } from '../../kit/layout/UISwitcher';
import { useIsWide } from '../../kit/layout/useIsWide';
import { BusyIndicator } from '../../kit/notices/BusyIndicator';
import { ListBody, listEmptyState } from '../cards/ListBody';
import { MissingColumns, missingColumns } from '../cards/MissingColumns';
import { showRow } from '../cards/showRow';
import { TimeReportFooter } from '../cards/TimeReportFooter';
import { useReadWhileAwaited } from '../useReadWhileAwaited';
import { FilterListItemVer2 } from './FilterListItemVer2';
import { FilterRows } from './FilterRows';
import { inListOrder, isTimeLog } from './rowOrder';
import { showsShortTimeReports } from './timeReportCard';

export interface FilterListProps {
  filterGroupId: string;
  /** Rows of "Account" and "Contact" show their picture. */
  mainTableName?: string | null;
  statusList?: StatusList | null;
  /** The screen's search bar is open: a list without rows has found nothing. */
  isSearching?: boolean;
  /** While the selected record is edited, a tap selects no other. */
  isEditMode?: boolean;
  showBusyIndicator?: boolean;
  /** Each new value reads the list anew, all its pages too. A quiet one leaves the rows in their places meanwhile. */
  reload?: { readonly isQuiet: boolean };
  onSelectedFilterItemChanged?: (row: FlatRow, isSelectedSame: boolean) => void;
  /** The last result of a queue. Each new value, also null, is answered by `onSyncDone`. */
  syncData?: { readonly queueId: string } | null;
  /** Hears whether that queue was the one of a row. */
  onSyncDone?: (shouldRefresh: boolean) => void;
  displayErrorMsg?: (text: string) => void;
}

/** A list of the server on a screen of its own. One row is selected: the screen shows that record beside it. */
export const FilterList = (props: FilterListProps) => <OneList key={props.filterGroupId} {...props} />;

function OneList(props: FilterListProps) {
  const { filterGroupId, syncData, isEditMode } = props;
  const model = useModel(() => new FilterRows(filterGroupId, { standsAlone: true }));
  const { layout, rawRows, arrivals } = model;
  const { reload } = props;
  useEffect(() => {
    if (reload) void (reload.isQuiet ? model.readAgain() : model.load());
  }, [model, reload]);
  const isModern = useLook() === 'modern';
  const rows = useMemo(() => (layout ? inListOrder(layout, model.rows) : []), [layout, model.rows]);
  const allRows = useMemo(() => [...rawRows.values()], [rawRows]);
  const missing = useMemo(() => (layout ? missingColumns(layout, allRows) : []), [layout, allRows]);

  useReadWhileAwaited(layout, allRows, () => model.readQuietly());

  // The first row is the selected one until the technician has chosen one, by a tap or by editing it.
  const [chosenIn, setChosenIn] = useState<string>();
  const hasChosen = chosenIn !== undefined;
  const storedKey = useStore(FilterListStore, () => Selection.primaryKey(filterGroupId).get());
  if (isEditMode && storedKey && chosenIn !== model.searched) setChosenIn(model.searched);
  const isWide = useIsWide();
  // Beside the hits of a search stands the first, until another is chosen there.
  const leadsWithFirst = props.isSearching && isWide && !isEditMode;
  const isNewSearch = leadsWithFirst && model.searched && model.searched !== chosenIn;
  const chosen =
    hasChosen && !isNewSearch
      ? rows.find(({ PrimaryKey }) => StringUtils.equalsIgnoreCase(PrimaryKey, storedKey))
      : rows[0];
  const selected = chosen ?? (leadsWithFirst ? rows[0] : undefined);
  // The classic look opens no record until one is chosen.
  const isOpen = isModern || hasChosen;
  // Behind a search that is left there are other rows above the selected one.
  const list = useRef<HTMLUListElement>(null);
  useEffect(() => {
    const row = model.searched ? undefined : list.current?.querySelector('[aria-current]');
    if (row) showRow(row);
  }, [model.searched]);

  const store = useCallback(
    ({ PrimaryKey }: FlatRow): void => {
      const raw = model.rawRows.get(PrimaryKey);
      Selection.primaryKey(filterGroupId).set(PrimaryKey);
      Selection.row(filterGroupId).set(raw ? { ...raw } : null);
    },
    [model, filterGroupId],
  );
  // biome-ignore lint/correctness/useExhaustiveDependencies: fresh rows are stored again: the screen's buttons go by the state of the selected one
  useEffect(() => {
    if (isOpen && selected) store(selected);
  }, [isOpen, selected, rawRows, store]);
  // This comes after the selection is stored: the screen reads it when it hears of the rows.
  const hasLayout = Boolean(layout);
  const sayArrival = useEffectEvent(() => FilterListStore.isInitialContentRetrieved(rows.length > 0));
  useEffect(() => {
    if (arrivals && hasLayout) sayArrival();
  }, [arrivals, hasLayout]);

  // The rows get handlers that stay the same, or each of them would be drawn again with the screen.
  const latest = useRef(props);
  useLayoutEffect(() => {
    latest.current = props;
  });
  const select = useCallback(
    (row: FlatRow): void => {
      if (latest.current.isEditMode) return;
      const isSelectedSame = Selection.primaryKey(filterGroupId).get() === row.PrimaryKey;
      setChosenIn(model.searched);
      store(row);
      FilterListActionCreator.setSelectedItem({ ...row });
      latest.current.onSelectedFilterItemChanged?.(row, isSelectedSame);
    },
    [model, filterGroupId, store],
  );
  const displayErrorMsg = useCallback((text: string) => latest.current.displayErrorMsg?.(text), []);

  const answered = useRef(syncData);
  const answerSync = useEffectEvent(() =>
    props.onSyncDone?.(FilterUtils.existInFilterContent([...rawRows.values()], syncData?.queueId ?? '')),
  );
  useEffect(() => {
    if (answered.current !== syncData) answerSync();
    answered.current = syncData;
  }, [syncData]);

  const name = NavigationStore.getSelectedStartMenu()?.name;
  const empty = listEmptyState({
    name,
    hasError: model.hasError,
    isNotDownloaded: model.isNotDownloaded,
    isSearching: props.isSearching,
    onReload: FilterListActionCreator.refreshFilterFromEmptyMessage,
    onResetSearch: FilterListActionCreator.resetFilterSearchBar,
  });
  // The screen stays busy after a failure, and after an answer without rows.
  const hasNothingToWaitFor = model.hasError || model.isPaging || (isModern && !rows.length);
  const isBusy =
    model.isLoading || (!layout && !model.hasError) || (props.showBusyIndicator && !hasNothingToWaitFor);
  const hasTotals = layout?.RowLink && isTimeLog(layout) && !isBusy;
  const isShortTimeReport = showsShortTimeReports();
  const { statusList } = props;
  useLayoutEffect(() => {
    model.texts = { statusList, isShortTimeReport };
  }, [model, statusList, isShortTimeReport]);

  return (
    <div className={`filter-list ${hasTotals ? 'has-time-log-summary-footer' : ''}`.trim()}>
      {model.isPaging && <BusyIndicator line text={`Fetching data ${rawRows.size}`} />}
      <MissingColumns listId={filterGroupId} columns={missing} />
      <ListBody ref={list} isLoading={isBusy} empty={empty} aria-label={name}>
        {layout &&
          rows.map((row) => (
            <FilterListItemVer2
              key={row.PrimaryKey}
              layout={layout}
              filterRow={row}
              rawRow={rawRows.get(row.PrimaryKey)}
              codeGroups={model.codeGroups}
              statusList={props.statusList}
              mainTableName={props.mainTableName}
              isSelected={(hasChosen || (isOpen && isWide)) && row === selected}
              isShortTimeReport={isShortTimeReport}
              onClick={select}
              displayErrorMsg={props.displayErrorMsg && displayErrorMsg}
            />
          ))}
      </ListBody>
      {hasTotals && (
        <TimeReportFooter
          layout={layout}
          rows={rows.flatMap(({ PrimaryKey }) => rawRows.get(PrimaryKey) ?? [])}
        />
      )}
    </div>
  );
}
