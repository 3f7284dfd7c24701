/*
 * Renders one child list of the open record, with its toolbar, rows, empty state, footer and
 * dialogs. A ChildList model holds the rows and the loading and edit state. Every render hands it
 * the current props and derives the visible rows from its list, the stored sort order and the
 * search text. Adding, refreshing and confirming go back to the model, which has the component
 * render again once its state has changed. The sort order comes from FilterListStoreV2 instead and
 * is applied while rendering.
 */
import './ChildFilterList.css';
import { useEffect, useLayoutEffect, useRef, useState } from 'react';
import { SortOrder } from '../../../common/constants';
import type { FilterLayoutResponse, FilterRow } from '../../../common/records/lists';
import type { EntityRecord } from '../../../common/records/uploads';
import { DetailStore } from '../../../stores/DetailStore';
import { FilterListStoreV2 } from '../../../stores/FilterListStoreV2';
import { SettingsStore } from '../../../stores/SettingsStore';
import { useModel, useStore } from '../../kit/follow';
import { BusyIndicator } from '../../kit/notices/BusyIndicator';
import { ListToolbar, useListSearch } from '../../kit/search/ListToolbar';
import { text } from '../../kit/text';
import { ListBody, notDownloadedText } from '../cards/ListBody';
import { MissingColumns, missingColumns } from '../cards/MissingColumns';
import { TimeReportFooter } from '../cards/TimeReportFooter';
import { isTimeReportList } from '../cards/timeReportTotals';
import { currentTabName } from '../currentTabName';
import type { ChildRowProps } from '../rowTypes';
import { useReadWhileAwaited } from '../useReadWhileAwaited';
import { ChildList, type ChildListField } from './ChildList';
import { ChildSortDialog } from './ChildSortDialog';
import { childEmptyState } from './childEmptyState';
import { InspectionNoticeDialog } from './inspection/InspectionNoticeDialog';
import { canBeSorted, hasCostRows, notesColumnOf, takesNewRecords } from './listKind';
import { rowRendererOf } from './rowRenderers';
import { shownRows } from './shownRows';
import { ZeroRunTimeDialog } from './ZeroRunTimeDialog';

export interface ChildFilterListProps
  extends ChildListField,
    Pick<ChildRowProps, 'statusList' | 'onListItemClick' | 'displayErrorMsg'> {
  /** Stands above the list, where its tab has several. */
  label?: string;
  /** A change of this number reads the rows again. */
  reloadKey?: number;
  /** Says by filter group id whether records may be added, where that is not as usual. */
  permissions?: {
    /**
     * The result is looked up by the filter group id in upper case, so its keys must be in upper
     * case too. A group without an entry falls back to takesNewRecords.
     */
    childFilterPermission?(
      layout: FilterLayoutResponse,
      entity: EntityRecord | undefined,
    ): Readonly<Partial<Record<string, { readonly canCreate: boolean }>>>;
    /** Whether an empty list invites to add. An "Add" that is going to be refused stays, and says why. */
    invitesTo?(layout: FilterLayoutResponse): boolean;
  };
}

/**
 * One shared array, so that the rows passed to useReadWhileAwaited keep their identity across
 * renders while there is no list.
 */
const NO_ROWS: readonly FilterRow[] = [];

function offersAdd(
  { onAddItemClick, permissions }: ChildFilterListProps,
  layout: FilterLayoutResponse,
): boolean {
  // An explicit canCreate of false wins over takesNewRecords, since ?? passes over null and
  // undefined only. Without onAddItemClick nothing is offered, whatever the permissions say.
  const given = permissions?.childFilterPermission?.(layout, DetailStore.getMainTableEntity());
  return (
    Boolean(onAddItemClick) &&
    (given?.[layout.FilterGroupID.toUpperCase()]?.canCreate ?? takesNewRecords(layout))
  );
}

/** A list of the server within the form of the open record: its time reports, material, costs, meters, tasks or notes. */
export const ChildFilterList = (props: ChildFilterListProps) => (
  <OneList key={`${props.filterGroupId} ${props.listType}`} {...props} />
);

/**
 * The key given by ChildFilterList mounts this anew when the group or the list type changes. The
 * model depends on that: it sets up its ListEditing once, in the constructor, and update() does
 * not replace it.
 */
function OneList(props: ChildFilterListProps) {
  const { filterGroupId, listType, label, statusList, reloadKey } = props;
  const model = useModel(() => new ChildList(props));
  // Runs after every render, as it has no dependency list, and before the effects below, so they
  // meet a model that knows the current props. It causes no endless rendering, because update()
  // reports a change only when isEdited flips. The end of an edit is noticed here as well, and a
  // read that was held back then starts.
  useLayoutEffect(() => model.update(props));
  const loadedKey = useRef(reloadKey);
  // The ref starts with the first key, so mounting does not refresh on top of the read that the
  // model's start() makes. With 3 at mount nothing happens; a later 4 refreshes once. During an
  // edit the model only notes that its rows are stale.
  useEffect(() => {
    if (loadedKey.current !== reloadKey) void model.refresh();
    loadedKey.current = reloadKey;
  }, [model, reloadKey]);

  // lookAgain() reads without setting isLoading, so these repeated reads do not show as loading.
  useReadWhileAwaited(model.list?.layout, model.list?.rows ?? NO_ROWS, () => model.lookAgain());

  const search = useListSearch();
  const sort = useStore(FilterListStoreV2, (store) => store.currentState(filterGroupId).lastSortOptionList);
  const [isSortAsked, setIsSortAsked] = useState(false);

  const { list, layout, isEdited, editableColumns, warranty } = model;
  const texts = { statusList, codeGroups: DetailStore.getCodeGroups() };
  // Empty both before the first read and when the search matches nothing. ListBody therefore
  // counts as loading only while there are no rows to show, and a refresh leaves the present ones
  // standing.
  const rows = list
    ? shownRows({ ...list, ...texts, warranty, isEdited, sort, searchText: search.text })
    : [];
  const Row = layout && rowRendererOf(layout, listType, editableColumns);
  // A column with columnName A and readOnlyColumnName B yields A and B; without the second, the
  // empty array vanishes in flat() and only A remains.
  const namedColumns = editableColumns.flatMap((one) =>
    [one.columnName, one.readOnlyColumnName ?? []].flat(),
  );
  const name = label || currentTabName();
  // Adding leaves the screen, and with it what is being typed.
  const addsTo = list?.layout ?? (model.hasError && !model.isLoading ? layout : undefined);
  // After a failed first read the layout alone is enough to add to; during the first load addsTo
  // is undefined and Add stays away.
  const onAdd = addsTo && !isEdited && offersAdd(props, addsTo) ? () => model.add() : undefined;
  // With rows under edit the model would put off the read anyway. Without a list there is nothing
  // to protect, so reloading stays possible.
  const onRefresh = isEdited && list ? undefined : () => void model.refreshWithUpload();
  // Only an explicit false withdraws the invitation, and the Add of the toolbar is not affected by
  // it.
  const isInviting = addsTo && props.permissions?.invitesTo?.(addsTo) !== false;
  // Under "This is not on the device yet" an "Add" would read as the way to get it there.
  const onInvited = isInviting && !model.isNotDownloaded ? onAdd : undefined;
  const invitation =
    onInvited && isTimeReportList(addsTo) && !SettingsStore.getAutoreportTime()
      ? text('MessageBox_AddTimeByHand', 'Add your travel and labor here. The app does not time them.')
      : undefined;
  // The order of cases lies in childEmptyState: an error comes before an open search, and both
  // come before the invitation to add.
  const empty = childEmptyState({
    name,
    hasError: model.hasError,
    isNotDownloaded: model.isNotDownloaded,
    isSearching: search.isOpen,
    notesColumn: notesColumnOf(layout),
    onReload: onRefresh,
    onResetSearch: search.reset,
    onAdd: onInvited,
    invitation,
  });
  // After an error the main empty state keeps the error's own words, while classicEmpty shows this
  // text even then.
  const notDownloaded = model.isNotDownloaded ? notDownloadedText() : undefined;

  // React would write a false data attribute out as the text "false"; undefined leaves
  // data-loading off altogether.
  return (
    <div className="child-filter-list" data-loading={model.isLoading || undefined}>
      {label && <h2>{label}</h2>}
      <ListToolbar
        search={search}
        listName={name}
        sortDown={sort.selectedSortOrderType === SortOrder.Descending}
        onSort={layout && canBeSorted(layout, listType) ? () => setIsSortAsked(true) : undefined}
        onRefresh={onRefresh}
        onAdd={onAdd}
      >
        {props.isEditMode && model.isAwaited && <BusyIndicator line />}
      </ListToolbar>
      {list && (
        <MissingColumns
          listId={filterGroupId}
          columns={missingColumns(list.layout, list.rows, namedColumns)}
        />
      )}
      <ListBody
        isLoading={model.isLoading && !rows.length}
        empty={
          notDownloaded && !model.hasError
            ? { ...empty, messageTitle: notDownloaded, messageInfo: undefined }
            : empty
        }
        classicEmpty={
          notDownloaded ??
          (model.hasError || search.isOpen
            ? undefined
            : (invitation ?? text('Label_NoRecordsFound', 'No records found.')))
        }
        aria-label={name ?? undefined}
      >
        {Row &&
          rows.map((row) => (
            <Row
              key={row.filterRow.PrimaryKey}
              {...texts}
              row={row}
              layout={layout}
              isEditMode={isEdited}
              isLocked={isEdited && Boolean(search.text) && !hasCostRows(layout)}
              editableColumns={editableColumns}
              userDefinedData={props.userDefinedData ?? null}
              dialogGroups={model.dialogGroups?.get(row.filterRow.PrimaryKey)}
              onListItemClick={props.onListItemClick}
              displayErrorMsg={props.displayErrorMsg}
            />
          ))}
      </ListBody>
      {list && isTimeReportList(layout) && <TimeReportFooter {...list} />}

      {isSortAsked && layout && (
        <ChildSortDialog
          filterGroupId={filterGroupId}
          layout={layout}
          sort={sort}
          onClose={() => setIsSortAsked(false)}
        />
      )}
      <InspectionNoticeDialog notices={model.notices} onConfirm={(notices) => void model.confirm(notices)} />
      {model.zeroRunTime && (
        <ZeroRunTimeDialog
          zeroRunTime={model.zeroRunTime}
          onAnswer={(reportsTime, hidesNextTime) => model.answerZeroRunTime(reportsTime, hidesNextTime)}
        />
      )}
    </div>
  );
}
