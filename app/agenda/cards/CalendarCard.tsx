/*
 * Draws one job as an item of the classic list. cardLines turns the cells into a heading and
 * lines, and the shared card parts draw them; start time and foot appear only for assignments. The
 * card keeps no state of its own: selection, mode and status come in as props, and presses go out
 * through `actions`. Since it is memoized, it is drawn again only when a prop changes, so changed
 * data has to arrive as a new value and not as a mutated one.
 */
import './CalendarCard.css';
import { memo, useRef } from 'react';
import { DateUtils } from 'tavrin-common/common/dates/DateUtils';
import { Icon } from 'tavrin-common/ui/kit/icons/Icon';
import { text } from 'tavrin-common/ui/kit/text';
import { useSafeTapsBelow } from 'tavrin-common/ui/kit/useSafeTaps';
import { COLUMN } from '../columns';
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
import { isAssignment, textOn } from './cardRecords';
import { isRunning } from './cardStatus';

/** What the technician is doing with the list: working, picking one job or several, or choosing days to download. */
export type ListMode = 'work' | 'one selected' | 'several selected' | 'download';

export interface CalendarCardProps extends CardProps {
  mode: ListMode;
  groupByColumn: string;
  isNext: boolean;
  /**
   * Alone decides the check icon and aria-pressed. A card that was merely used last shares just
   * the class of the circle.
   */
  isSelected: boolean;
  isInDownloadRange: boolean;
  /** The technician has opened this card or its status menu last. */
  isLastUsed: boolean;
}

function PlannedStart({ card, groupByColumn }: CalendarCardProps) {
  const start = textOn(card, 'plannedStart');
  if (!start) return null;
  // In a list grouped by planned start the group already tells the day, so the time gets another
  // format and loses the 'with-date' class.
  const isUnderItsDay = groupByColumn === COLUMN.plannedStart;
  return (
    <time dateTime={DateUtils.addZToUTCDateTime(start)} className={isUnderItsDay ? undefined : 'with-date'}>
      {DateUtils.utcDateTimeToLocalDateTime(start, isUnderItsDay ? 3 : 1)}
    </time>
  );
}

/** While jobs are chosen for a download, colour marks those alone. */
function groundOf({ mode, isSelected, isInDownloadRange, status }: CalendarCardProps): string {
  // The first match wins: a running job that is also selected gets 'selected-for-multi', not
  // 'in-hand'.
  if (isSelected) return 'selected-for-multi';
  if (isInDownloadRange) return 'selected-for-download';
  return isRunning(status) && mode !== 'download' ? 'in-hand' : '';
}

/** One job of the agenda in the classic look. */
export const CalendarCard = memo(function CalendarCard(props: CalendarCardProps) {
  // `mode` limits what a press can do: opening needs 'work', the status button 'work' or 'one
  // selected', and the circle anything but 'download'. With several jobs selected, the circle
  // still works while opening and the status button do not.
  const { card, words, actions, mode, groupByColumn, isNext, isSelected, isLastUsed, isDownloaded } = props;
  // The heading can be missing; then the circle is left out and CardHeading gets no title.
  const { heading, lines } = cardLines(card, words, groupByColumn);
  const own = useRef<HTMLLIElement>(null);
  useSafeTapsBelow(own, '.agenda'); // what is unsent or still to do has lines of its own
  // The key is put in upper case, so whoever looks up the element by data-key has to use upper
  // case too. Trimming removes the space left when groundOf returns an empty string.
  return (
    <li ref={own} className={`assignment ${groundOf(props)}`.trim()} data-key={card.PrimaryKey.toUpperCase()}>
      {heading?.text && (
        <button
          type="button"
          className={isSelected || isLastUsed ? 'circle selected-assignment' : 'circle'}
          aria-label={text('Label_SelectAssignment', 'Select {0}', heading.text)}
          aria-pressed={isSelected}
          disabled={mode === 'download'}
          onClick={() => actions.toggleSelected(card)}
        >
          <span>
            <Icon source={isSelected ? '#icon-check' : heading.icon} />
          </span>
        </button>
      )}
      <CardHeading {...props} title={heading?.text} canOpen={mode === 'work'} />
      {isAssignment(card) && <PlannedStart {...props} />}
      <CardLines lines={lines} />
      {isAssignment(card) && (
        <div className="foot">
          <CardStatusButton
            {...props}
            isNext={isNext}
            isEnabled={mode === 'work' || mode === 'one selected'}
          />
          {isNext && <p className="note">{text('Label_NextJob', 'Your next job')}</p>}
          <UnsentCount {...props} />
          <SignNotes {...props} />
          <NextVisit {...props} />
          {isDownloaded && <OfflineMark />}
        </div>
      )}
    </li>
  );
});
