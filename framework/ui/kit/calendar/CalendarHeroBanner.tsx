import './CalendarHeroBanner.css';
import { type ReactNode, type Ref, useRef } from 'react';
import type { CalendarViewType } from '../../../common/constants';
import { DateUtils } from '../../../common/dates/DateUtils';
import { appDoes } from '../../../common/facts/application';
import { text } from '../text';
import { useSafeTapsBelow } from '../useSafeTaps';
import { shownNow } from './periods';

export interface BannerTexts {
  /** Begins the sentence that stands in place of a card. The period ends it. */
  noEventLabel?: string;
  /** A style value, such as `url("…")`. */
  bannerImagePath?: string;
  greetingText?: string;
}
export interface CalendarHeroBannerProps extends BannerTexts {
  selectedCalendarCard?: ReactNode;
  /** The card has taken another's place by itself, and a finger may be on its way to that one. */
  isReplacement?: boolean;
  selectedCalendarView: CalendarViewType;
  /** A date in the month shown. Only the other application names that month; this one names the present one. */
  currentMonth?: Date;
  ref?: Ref<HTMLDivElement>;
}

const PERIODS: Readonly<Record<CalendarViewType, (month: Date) => string>> = {
  day: () => text('Label_Today', 'today').toLowerCase(),
  week: () => text('Label_ThisWeek', 'this week').toLowerCase(),
  month: (month) => `${DateUtils.getTranslatedMonths()[month.getMonth()]} ${month.getFullYear()}`,
};

/** Greets the user above the calendar, and shows the card of the selected event or says that there is none. */
export function CalendarHeroBanner(props: CalendarHeroBannerProps) {
  const { noEventLabel = '', bannerImagePath = '', greetingText = '' } = props;
  const isGreeted = appDoes('greetsAboveCalendar');
  const period = PERIODS[props.selectedCalendarView]((!isGreeted && props.currentMonth) || shownNow());
  const banner = useRef<HTMLElement>(null);
  useSafeTapsBelow(banner, '.calendar-v2');
  return (
    <section className="hero-banner in-hand" ref={banner}>
      {!isGreeted ? (
        <div className="color-background color-background--hux" />
      ) : (
        <>
          <div
            className="color-background img-background--vokl"
            style={{ backgroundImage: bannerImagePath }}
          />
          <div className="color-background color-background--vokl" />
        </>
      )}
      <div
        ref={props.ref}
        id="expandable-card-1"
        className={props.isReplacement ? 'group-card-v2 is-replacement' : 'group-card-v2'}
      >
        {isGreeted && <h2>{greetingText}</h2>}
        {props.selectedCalendarCard || <p className="no-event-label">{`${noEventLabel} ${period}`}</p>}
      </div>
    </section>
  );
}
