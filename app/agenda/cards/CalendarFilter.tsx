/*
 * Puts the agenda's body together: a busy sign, an empty state, the card list or the calendar,
 * with the bottom sheet for selected jobs. AgendaModel holds the state that decides between them,
 * and the owner's callbacks reach the cards through one lasting actions object. A tap hands over a
 * card's key, which is looked up in CalendarFilterStore before the owner is called, so the owner
 * gets the store's present row.
 */
import './CalendarFilter.css';
import { type MouseEvent, useEffect, useEffectEvent, useRef, useState } from 'react';
import { EmptyStateIconTypes, StatusType } from 'tavrin-common/common/constants';
import type { FilterLayoutResponse } from 'tavrin-common/common/records/lists';
import { FilterSelectedItemLocalStorage } from 'tavrin-common/common/storage/FilterSelectedItemLocalStorage';
import { useModel } from 'tavrin-common/ui/kit/follow';
import { BusyIndicator } from 'tavrin-common/ui/kit/notices/BusyIndicator';
import { EmptyStateComponent, type EmptyStateProps } from 'tavrin-common/ui/kit/notices/EmptyStateComponent';
import { text } from 'tavrin-common/ui/kit/text';
import { ListFailure } from 'tavrin-common/ui/lists/cards/ListBody';
import { listEmptyState } from 'tavrin-common/ui/lists/cards/listEmptyState';
import type { AgendaRow } from '../../base/state/AgendaList';
import { CalendarFilterStore } from '../../base/state/CalendarFilterStore';
import { AgendaModel } from '../AgendaModel';
import { ListActionCreator } from '../ListActionCreator';
import { AgendaCalendar } from './AgendaCalendar';
import {
  type BatchActions,
  CalendarCardBottomsheet,
  CalendarCardBottomsheetV2,
} from './CalendarCardBottomsheet';
import { CardSections } from './CardSections';
import type { CardActions } from './cardParts';

export interface CalendarFilterProps extends BatchActions {
  /** The agenda's entry of the start menu. */
  navigationData: { filterGroupId: string };
  /** False while the technician chooses days to download. */
  isEnabled?: boolean;
  /** The modern look: a calendar under a banner takes the place of the list. */
  displayEnhancedCalendarAndHeroBanner?: boolean;
  onCalendarListItemClick: (layout: FilterLayoutResponse, row: AgendaRow, parentQueueId?: string) => void;
  /** A job's status button was tapped. False: its menu stays closed. */
  onStatusClick: (layout: FilterLayoutResponse, row: AgendaRow) => Promise<boolean>;
  onPendingIconClicked: () => void;
  onScreenLoadingStatusUpdate?: (isLoading: boolean) => void;
}

/**
 * Read at the moment of the tap, not when the card was drawn. Either part may be missing, so
 * callers check both.
 */
const listed = (primaryKey: string) =>
  [CalendarFilterStore.getLayout(), CalendarFilterStore.getSelectedFilterRow(primaryKey)] as const;

/** Gives one object for the life of the list, whatever callbacks its owner hands in: else all cards would be redrawn. */
function useCardActions(model: AgendaModel, props: CalendarFilterProps): CardActions {
  // The actions below are created once and would otherwise keep the callbacks of the first render.
  // They go through this ref, which is renewed on every render, so a tap reaches the owner's
  // newest callback.
  const latest = useRef(props);
  latest.current = props;
  const [actions] = useState<CardActions>({
    open({ PrimaryKey, ParentQueueId }) {
      const [layout, row] = listed(PrimaryKey);
      // A job in this status does not open: the tap ends here without a message. Number lets a
      // status that comes as text match as well.
      const isHandedOn = row && 'Status' in row && Number(row.Status) === StatusType.ToBeReasigned;
      if (layout && row && !isHandedOn) latest.current.onCalendarListItemClick(layout, row, ParentQueueId);
    },
    toggleSelected: (card) => model.toggleSelected(card),
    async settleChanges({ PrimaryKey }) {
      const [layout, row] = listed(PrimaryKey);
      // Without a layout or row there is nothing to ask the owner, and the answer is true, which
      // lets the menu open. Otherwise the owner's promise decides.
      return !layout || !row || latest.current.onStatusClick(layout, row);
    },
    showPendingItems: () => latest.current.onPendingIconClicked(),
  });
  return actions;
}

const failure = (model: AgendaModel): EmptyStateProps =>
  listEmptyState({ hasError: true, onReload: () => model.reload() });

function emptyState(model: AgendaModel): EmptyStateProps {
  const { hasFailed, isSearching } = model.state;
  const reload = { type: 'reload', action: () => model.reload() } as const;
  // Failure goes before search: when a load has failed during a search, the technician is offered
  // a reload, as clearing the search would not bring the rows.
  if (hasFailed) return failure(model);
  if (isSearching) {
    const clear = { type: 'clear', action: ListActionCreator.resetCalendarFilterList } as const;
    return { ...listEmptyState({ isSearching }), messageAction: clear };
  }
  return {
    messageType: EmptyStateIconTypes.EmptyNoTasks,
    messageTitle: text('Label_NoNewTasks', 'No New Tasks'),
    messageInfo: text(
      'MessageBox_CheckOfficeForAssignmentsOrReload',
      'Check with your back office for newly allocated assignments or reload again to retrieve new data',
    ),
    messageAction: reload,
  };
}

/** Holds back all status buttons at once, without drawing a card again. */
function holdBackStatusButtons(event: MouseEvent): void {
  // Runs in the capture phase, so stopping the event here keeps it from the button's own handler.
  // The tap may land on an element inside the button, hence closest. Other taps pass.
  if (event.target instanceof Element && event.target.closest('button.status')) event.stopPropagation();
}

/** The body of the agenda: its jobs as cards or in a calendar. Another list is another screen: give it a `key`. */
export function CalendarFilter(props: CalendarFilterProps) {
  const {
    navigationData,
    isEnabled = true,
    displayEnhancedCalendarAndHeroBanner: isCalendar = false,
  } = props;
  const model = useModel(() => new AgendaModel(navigationData));
  const actions = useCardActions(model, props);
  const { groups, isLoading, isSearching, isStatusChanging, refresh } = model.state;

  // An effect event sees the newest props, so a new callback from the owner does not run the
  // effect below again and report the same loading twice.
  const tellLoading = useEffectEvent((isNowLoading: boolean) =>
    props.onScreenLoadingStatusUpdate?.(isNowLoading),
  );
  useEffect(() => {
    // The owner hears true when loading begins, and false from the cleanup, when it ends or the
    // screen closes in the middle of it. A list that never loads reports nothing.
    if (!isLoading) return;
    tellLoading(true);
    return () => tellLoading(false);
  }, [isLoading]);

  function body() {
    if (isLoading) return <BusyIndicator />;
    const lastUsed = FilterSelectedItemLocalStorage.primaryKey(navigationData.filterGroupId).get() ?? '';
    // CardSections compares this with upper-cased card keys, so a key stored as "ab12" still finds
    // the card "AB12".
    const shared = { model, actions, lastUsed: lastUsed.toUpperCase() };
    // After a failure the calendar gives way to the branch below, which shows the failure with its
    // reload when there are no groups, and the cards when there are some.
    if (isCalendar && !model.state.hasFailed) return <AgendaCalendar {...shared} />;
    return (
      <>
        {!groups.length && <EmptyStateComponent {...emptyState(model)} />}
        {/* A search that finds nothing leaves the list its place, too. */}
        {(groups.length > 0 || isSearching) && <CardSections {...shared} isEnabled={isEnabled} />}
      </>
    );
  }
  // A running or failed refresh is told above the body and does not replace it, so the cards at
  // hand stay in view.
  return (
    <div
      className={isStatusChanging ? 'calendar-filter is-status-changing' : 'calendar-filter'}
      onClickCapture={isStatusChanging ? holdBackStatusButtons : undefined}
    >
      {refresh === 'running' && <BusyIndicator line />}
      {refresh === 'failed' && <ListFailure {...failure(model)} />}
      {body()}
      {!isLoading && (isCalendar ? <CalendarCardBottomsheetV2 /> : <CalendarCardBottomsheet {...props} />)}
    </div>
  );
}
