/*
 * Lets the technician choose a range of days and start the download for it. A valid range goes
 * through the action creator to `AssignmentSelectionStore` and comes back from there as the
 * selector's values. Until one is chosen, the selector shows the first to the last day with work.
 * The component itself keeps just whether the last input was in order.
 */
import './AssignmentSelection.css';
import { useEffect, useState } from 'react';
import { AssignmentSelectionActionCreator } from 'tavrin-common/actions/AssignmentSelectionActionCreator';
import { DateUtils } from 'tavrin-common/common/dates/DateUtils';
import { displayZone, fromWallTime } from 'tavrin-common/common/dates/displayZone';
import { noConnectionText } from 'tavrin-common/common/device/noConnectionText';
import { AssignmentSelectionStore } from 'tavrin-common/stores/AssignmentSelectionStore';
import { DateRangeSelector } from 'tavrin-common/ui/kit/dates/DateRangeSelector';
import { useStore } from 'tavrin-common/ui/kit/follow';
import { Icon } from 'tavrin-common/ui/kit/icons/Icon';
import { text } from 'tavrin-common/ui/kit/text';
import { useIsOnline } from 'tavrin-common/ui/kit/useIsOnline';
import { CalendarFilterStore } from '../base/state/CalendarFilterStore';

export interface AssignmentSelectionProps {
  assignmentFilterGroupId: string;
  /**
   * Makes the whole section inert and disables the button, so the range cannot be changed from
   * here during a download.
   */
  isDownloading: boolean;
}

/** Gives an instant that falls on this day in the display zone. */
const noonOf = (day: Date): number =>
  fromWallTime(Date.UTC(day.getFullYear(), day.getMonth(), day.getDate(), 12), displayZone());

/**
 * The selector works with epoch numbers and the store with UTC date times, so the range is
 * converted here and converted back when it is read.
 */
const announceRange = (start: number, end: number): void =>
  AssignmentSelectionActionCreator.onDateRangeChanged(
    DateUtils.epochTimeToUTCDateTime(start),
    DateUtils.epochTimeToUTCDateTime(end),
  );

/** The days whose jobs are to be taken offline, and the button that downloads them. At first these are all days with work. */
export function AssignmentSelection({ assignmentFilterGroupId, isDownloading }: AssignmentSelectionProps) {
  const withWork = useStore(CalendarFilterStore, (store) => store.getIndicatorDates().map(noonOf));
  // `Math.min` and `Math.max` of an empty list give infinities, which are no dates. Without any
  // work, both ends therefore fall on the present moment.
  const days = withWork.length ? withWork : [Date.now()];
  const chosen = useStore(AssignmentSelectionStore, (store) => store.getDateRange());
  // A missing start or end is falsy after the conversion, and `||` below then takes the earliest
  // or latest day instead.
  const [start, end] = [chosen?.start, chosen?.end].map(DateUtils.utcDateTimeToEpochTime); // no number while none is chosen
  // Leaving the selection drops the range, so the next opening starts again from all days with
  // work.
  useEffect(() => () => AssignmentSelectionStore.clearDateRange(), []);
  const isOnline = useIsOnline();
  // A range in the wrong order is not announced, and the store keeps the one before it. The button
  // has to be disabled meanwhile, or it would download days other than those on the screen.
  const [isInOrder, setIsInOrder] = useState(true);
  return (
    <section
      className="sub-header assignment-selection"
      aria-label={text('Label_SelectAssignmentForOffline', 'Select assignments for offline use')}
      inert={isDownloading}
    >
      <DateRangeSelector
        isHorizontalView
        startDateValue={start || Math.min(...days)}
        endDateValue={end || Math.max(...days)}
        onDateRangeChangedListener={(...range) => {
          // Picking a valid range is what enables the button again after a wrong one.
          setIsInOrder(true);
          announceRange(...range);
        }}
        onInvalidDateRangeListener={() => setIsInOrder(false)}
      />
      <p>
        {isOnline
          ? text(
              'Label_TakeAlongHint',
              'The marked assignments are copied to this device and open without a network.',
            )
          : noConnectionText()}
      </p>
      {isOnline && (
        <button
          type="button"
          className="btn-secondary"
          disabled={isDownloading || !isInOrder}
          onClick={() => AssignmentSelectionActionCreator.startDownloading(assignmentFilterGroupId)}
        >
          <Icon source="#icon-download" />
          {text('Button_Download', 'Download')}
        </button>
      )}
    </section>
  );
}
