/*
 * Lays out a server list and the form of its selected row, with GenericListModel holding the state
 * of both. Taps, saves and ended queues go to the model, and its state comes back as props. After
 * every drawing the model compares the list's selection with its own; it changes nothing when the
 * two are equal, which keeps that effect from going round in circles.
 */
import { useEffect, useState } from 'react';
import { Detail } from 'tavrin-common/ui/detail/Detail';
import { sayEditComesFirst } from 'tavrin-common/ui/detail/sayEditComesFirst';
import { SplitPane } from 'tavrin-common/ui/kit/layout/SplitPane';
import { useIsWide } from 'tavrin-common/ui/kit/layout/useIsWide';
import { text } from 'tavrin-common/ui/kit/text';
import { FilterList } from 'tavrin-common/ui/lists/filter/FilterList';
import { SubFilterList } from 'tavrin-common/ui/lists/filter/SubFilterList';
import { StatusFlowLocalStorage } from '../../base/state/StatusFlowLocalStorage';
import { refuseChosenType } from '../../detail/save/admitStartStop';
import { onListItemClick, showError } from '../basedata/openFromBaseData';
import type { GenericListModel } from './GenericListModel';
import { openTimeReport } from './timeLog';

const displayErrorMsg = (message: string): void => void showError(message);

/** The list and the form of its selected row: side by side on a tablet, one after the other on a phone. */
export function GenericList({ model, isSearching }: { model: GenericListModel; isSearching: boolean }) {
  // isEditMode is a getter on DetailStore's current mode, so this is its value for one drawing
  // only.
  const { menu, filterGroupId, isTimeLog, isEditMode } = model;
  const isWide = useIsWide();
  // The model's view counts on a narrow screen alone. With "detail" in the state, a window that is
  // made narrower swaps the list for the record without any change to the model.
  const hidesList = model.state.visibleView === 'detail' && !isWide;
  const { selection, isListBusy, earliestStart, syncData, reload } = model.state;
  const [statusList] = useState(StatusFlowLocalStorage.getStatusNames);
  // The list stores its selection while it is drawn, so this comes after every drawing.
  useEffect(() => model.followSelection());

  // The list is hidden rather than left out, so it stays mounted behind a phone's record and can
  // still report ended queues. During an edit it is inert, which keeps taps and focus off the
  // rows.
  const list = (
    <div className="generic-list" hidden={hidesList} inert={isEditMode}>
      <SubFilterList filterGroupId={filterGroupId} />
      <FilterList
        filterGroupId={filterGroupId}
        mainTableName={menu.mainTableName}
        statusList={statusList}
        isSearching={isSearching}
        isEditMode={isEditMode}
        showBusyIndicator={isListBusy}
        reload={reload}
        syncData={syncData}
        onSyncDone={(isOfRow) => model.onSyncDone(isOfRow)}
        onSelectedFilterItemChanged={() => model.followSelection()}
        displayErrorMsg={displayErrorMsg}
      />
    </div>
  );
  // Without a selection this is undefined, and the hint can take its place. Outside the time log
  // the value listener answers false, so only time reports have a chosen type checked.
  const detail = selection && (
    <Detail
      mainTableId={selection.mainTableId}
      primaryKey={selection.primaryKey}
      rowLink={selection.layout.RowLink}
      statusList={statusList}
      isEditMode={isEditMode}
      {...model.notices}
      isTimeLogSummaryScreen={isTimeLog}
      isSaveAsCacheShown={isTimeLog}
      isSaveToCacheNotAllowed={!isTimeLog}
      minDateValueAllowed={earliestStart}
      onSave={(action) => model.save(action)}
      handleCancelButtonClick={() => void model.cancelEdit()}
      onGroupChanged={(tab) => model.onDetailTabChanged(tab)}
      onListItemClick={(...tapped) => void onListItemClick(...tapped)}
      onValueChangeListener={(_, column, value) =>
        isTimeLog && refuseChosenType(openTimeReport(selection), column, value)
      }
      displayErrorMsg={displayErrorMsg}
    />
  );

  // The classic look opens no record until a row is tapped.
  const hint = model.state.hasRows && (
    <p className="generic-list-hint">{text('Label_TapRowToOpen', 'Tap a row to open it.')}</p>
  );

  // With neither a selection nor rows, the right pane stays empty. An inert list can't answer taps
  // itself, so during an edit the pane says that the edit comes first.
  if (isWide)
    return (
      <div className="main-content">
        <SplitPane
          left={list}
          right={detail ?? hint}
          onLeftTap={isEditMode ? sayEditComesFirst : undefined}
        />
      </div>
    );
  // The form is mounted only while it hides the list; going back to the list unmounts it.
  return (
    <div className="main-content active-pane">
      {list}
      {hidesList && detail}
    </div>
  );
}
