/*
 * Draws one agenda card in the modern look, with the labor and travel time reported on its job.
 * The row's cells become a heading and lines through cardLines, while the foot with the status
 * button, signs and totals is for assignments alone. All but the totals builds on what the props
 * hand in; the totals are fetched once the card is mounted, and again when its key or status
 * changes.
 */
import './CalendarCardV2.css';
import { type ReactNode, useEffect, useState } from 'react';
import { announce } from 'tavrin-common/actions/announce';
import { fetchServiceAssignmentReportedTimeEntries } from 'tavrin-common/api/time/readReports';
import { getTotalTimeForLaborAndTravel } from 'tavrin-common/api/time/timeValues';
import { isLaborOrTravel } from 'tavrin-common/common/constants';
import { lengthOfTime } from 'tavrin-common/common/dates/lengthOfTime';
import { Icon } from 'tavrin-common/ui/kit/icons/Icon';
import { text } from 'tavrin-common/ui/kit/text';
import { cardLines } from './cardLines';
import {
  CardHeading,
  CardLines,
  type CardProps,
  CardStatusButton,
  NextVisit,
  OfflineMark,
  SignNotes,
  UnsentCount,
} from './cardParts';
import { isAssignment } from './cardRecords';

function TimeTotals({ card: { PrimaryKey }, status }: CardProps) {
  const [[labour, travel], setMinutes] = useState([0, 0] as readonly [number, number]);
  // biome-ignore lint/correctness/useExhaustiveDependencies: a status change may have reported time
  useEffect(() => {
    // Each run of the effect has its own flag. An answer that arrives after the key or status has
    // changed, or after the card has gone, is dropped, so it cannot overwrite newer totals.
    let isShown = true;
    void announce(
      'CalendarCardV2 - setupLaborAndTravelTime',
      () => fetchServiceAssignmentReportedTimeEntries(PrimaryKey),
      (reports) => {
        const counted = reports.filter((report) => isLaborOrTravel(Number(report.TimeReportLineType)));
        if (isShown) setMinutes(getTotalTimeForLaborAndTravel(counted));
      },
    );
    return () => {
      isShown = false;
    };
  }, [PrimaryKey, status]);
  // Nothing is drawn before the first answer or while both totals are zero. With [90, 0] both
  // lines appear, the travel line with its zero.
  if (!labour && !travel) return null;
  return (
    <p className="note">
      {text('Label_LaborOnJob', 'Labor on this job:')} {lengthOfTime(labour)}
      <br />
      {text('Label_TravelOnJob', 'Travel on this job:')} {lengthOfTime(travel)}
    </p>
  );
}

/** One job in the modern look, for the banner above the calendar. Its countdown is handed in as its child. */
export function CalendarCardV2({ children, ...props }: CardProps & { children?: ReactNode }) {
  const { card, words, isDownloaded } = props;
  const { heading, lines } = cardLines(card, words);
  return (
    <div className="assignment-v2" data-key={card.PrimaryKey.toUpperCase()}>
      {children}
      <CardHeading {...props} title={heading?.text} canOpen>
        <Icon source="#icon-caret-right" className="way-in" />
      </CardHeading>
      <CardLines lines={lines} />
      {isAssignment(card) && (
        <div className="foot">
          <CardStatusButton {...props} isEnabled />
          <UnsentCount {...props} />
          <SignNotes {...props} />
          <NextVisit {...props} />
          <TimeTotals {...props} />
          {isDownloaded && <OfflineMark />}
        </div>
      )}
    </div>
  );
}
