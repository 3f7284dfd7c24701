/*
 * Draws the agenda's title bar with the logo, the menu and, depending on the look, the search
 * field and the buttons for calendar and sorting. Choices go out through ListActionCreator, which
 * writes them to calendarFilterSetting and then dispatches, or through CalendarActionCreator; the
 * useStore calls bring the results back into the drawing. The search text and whether its field is
 * open are kept in that setting too, so a header that is mounted later starts from them. While
 * days are being selected, the search, the list buttons and the menu are left out, but the search
 * model lives on.
 */
import './Header.css';
import { useEffect, useState } from 'react';
import { FilterUtils } from 'tavrin-common/common/lists/FilterUtils';
import { UXSettingsStore } from 'tavrin-common/stores/UXSettingsStore';
import { IconButton } from 'tavrin-common/ui/kit/buttons/IconButton';
import { listen, useModel, useStore } from 'tavrin-common/ui/kit/follow';
import { useLook } from 'tavrin-common/ui/kit/layout/UISwitcher';
import { text } from 'tavrin-common/ui/kit/text';
import { useLogoUrl } from 'tavrin-common/ui/kit/useLogoUrl';
import { HeaderSearch } from '../base/kit/headerSearch';
import { MorePopupMenu } from '../base/kit/MorePopupMenu';
import { SearchHeader } from '../base/kit/SearchHeader';
import { CalendarActionCreator } from '../base/state/CalendarActionCreator';
import { CalendarFilterStore } from '../base/state/CalendarFilterStore';
import { calendarFilterSetting } from '../base/state/calendarFilterSetting';
import { GroupByPopup } from './GroupByPopup';
import { ListActionCreator } from './ListActionCreator';
import type { Creation } from './openAssignment';
import { CalendarStore } from './strip/CalendarStore';

export interface HeaderProps {
  title: string;
  /** Days are being chosen for a download: only the way back and the title stand. */
  isSelecting: boolean;
  onActionButtonClick: () => void;
  onStartSelecting: () => void;
  onRefresh: () => void;
  /**
   * The menu calls it with 'createAssignment', 'createWorkOrder' or 'createWorkRequest'.
   */
  onCreate: (kind: Creation) => void;
}

/**
 * Starts the model from the kept text and open state. Typed text goes to filterCalendarFilterList,
 * which can be handed over as a bare function because it does not use `this`.
 */
function newSearch(): HeaderSearch {
  const { searchString, isSearchVisible } = calendarFilterSetting.get();
  return new HeaderSearch({
    kept: { text: searchString, isOpen: isSearchVisible },
    filter: ListActionCreator.filterCalendarFilterList,
    // Only the setting is written here, with no dispatch: opening or closing the field does not by
    // itself filter the list anew.
    keepOpen: (isOpen) => calendarFilterSetting.change({ isSearchVisible: isOpen }),
  });
}

function toggleCalendarDisplay(): void {
  if (CalendarStore.isOneWeekCalendarDisplay()) CalendarActionCreator.displayFourWeekCalendar();
  else CalendarActionCreator.displayOneWeekCalendar();
  // Runs after either switch, so a change of the number of weeks also asks for the calendar to be
  // shown.
  CalendarActionCreator.showCalendar();
}

/** The classic look's buttons for the strip of days and for the order of the cards. */
function ListButtons() {
  // The store serves only as the signal to look again; the value comes from the setting. That
  // works because sortCalendarFilterList writes the setting before it dispatches.
  const isAscending = useStore(CalendarFilterStore, () => calendarFilterSetting.get().isAscending);
  const isOneWeek = useStore(CalendarStore, (store) => store.isOneWeekCalendarDisplay());
  // The icon shows the present order, while the label names what a press will do: when ascending,
  // the icon is 'sort-up', the label is 'Sort descending', and the press sends false.
  const direction = isAscending ? 'sort-up' : 'sort-down';
  return (
    <>
      <IconButton
        name="button-calendar"
        source="#icon-calendar"
        label={
          isOneWeek
            ? text('Label_ShowFourWeeks', 'Show four weeks')
            : text('Label_ShowOneWeek', 'Show one week')
        }
        onClick={toggleCalendarDisplay}
      />
      <IconButton
        name={`button-${direction}`}
        source={`#icon-${direction}`}
        label={
          isAscending
            ? text('Label_SortDescending', 'Sort descending')
            : text('Label_SortAscending', 'Sort ascending')
        }
        onClick={() => ListActionCreator.sortCalendarFilterList(!isAscending)}
      />
    </>
  );
}

/**
 * The group-by popup has its own flag and stands beside the menu, not inside it, so it stays open
 * when the menu closes.
 */
function More({ onRefresh, onStartSelecting, onCreate }: HeaderProps) {
  const [isMenuShown, setIsMenuShown] = useState(false);
  const [isGroupByShown, setIsGroupByShown] = useState(false);
  // Drives both the circle beside the button and the badge inside the menu, so the two agree.
  const hasSyncError = useStore(CalendarFilterStore, (store) => store.isQMSyncErrorEncounterred());
  return (
    <>
      <IconButton
        name="button-more"
        source="#icon-more"
        label={text('Label_More', 'More')}
        onClick={() => setIsMenuShown(true)}
      />
      {hasSyncError && (
        <span className="error-notification-circle" role="img" aria-label={text('Label_Error', 'Error')} />
      )}
      {isMenuShown && (
        <MorePopupMenu
          hasErrorBadge={hasSyncError}
          onRefresh={onRefresh}
          onResendEventsWithSyncErrors={async () =>
            (await import('../status/resendTransactions')).resendTransactions()
          }
          onGroupBy={() => setIsGroupByShown(true)}
          onToggleAssignmentSelection={onStartSelecting}
          onCreateAssignment={() => onCreate('createAssignment')}
          onCreateWorkOrder={() => onCreate('createWorkOrder')}
          onCreateWorkRequest={() => onCreate('createWorkRequest')}
          onClose={() => setIsMenuShown(false)}
        />
      )}
      {isGroupByShown && <GroupByPopup onClose={() => setIsGroupByShown(false)} />}
    </>
  );
}

/** The agenda's header. The modern look has only the menu in it, and a search field while a search is open. */
export function Header(props: HeaderProps) {
  const { title, isSelecting } = props;
  const search = useModel(newSearch);
  const isClassic = useLook() === 'classic';
  const logo = useLogoUrl();
  const layout = useStore(CalendarFilterStore, (store) => store.getLayout());
  // Empties the field when the store reports a reset of the list. What `listen` returns goes to
  // React as the cleanup of the effect.
  useEffect(() => listen(CalendarFilterStore, { RESET_LIST_DISPLAY: () => search.clear() }), [search]);
  useEffect(
    () => () => {
      // Runs when the header is unmounted, and reads the look at that moment, not the one at
      // mounting. In the classic look the search is kept for the next header.
      if (UXSettingsStore.useModernUi) calendarFilterSetting.clearSearch();
    },
    [],
  );
  // A search passed as undefined means no field. That is so in either look while days are
  // selected, and in the modern look while the search is closed; the classic look otherwise passes
  // it even when closed.
  return (
    <SearchHeader
      title={
        isSelecting ? text('Label_SelectAssignmentForOffline', 'Select assignments for offline use') : title
      }
      detailView={isSelecting}
      isForChildView={isSelecting}
      search={!isSelecting && (isClassic || search.isOpen) ? search : undefined}
      placeholder={FilterUtils.getPlaceholderFromLayout(layout, title)}
      onActionButtonClick={props.onActionButtonClick}
    >
      <img className="header-center-logo" src={logo} alt="" />
      {!isSelecting && isClassic && <ListButtons />}
      {!isSelecting && <More {...props} />}
    </SearchHeader>
  );
}
