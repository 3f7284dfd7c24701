import { memo, useDeferredValue, useEffect, useEffectEvent, useLayoutEffect, useRef } from 'react';
import { DateUtils } from 'tavrin-common/common/dates/DateUtils';
import { listen, useStore } from 'tavrin-common/ui/kit/follow';
import { useSafeTaps } from 'tavrin-common/ui/kit/useSafeTaps';
import { MultipleSelectionStore } from '../../selection/MultipleSelectionStore';
import type { AgendaModel } from '../AgendaModel';
import { dayKey } from '../days';
import { CalendarStore } from '../strip/CalendarStore';
import type { CardCell } from './AgendaCard';
import { CalendarCard, type ListMode } from './CalendarCard';
import type { CardWords } from './cardLines';
import type { CardActions } from './cardParts';
import { cardPropsOf } from './cardProps';
import { groupHeading } from './groupHeadings';
import { firstCards, openingPlace } from './openingPlace';
import { SteadyCards } from './SteadyCards';
import { showInMiddle } from './showInMiddle';
import { useCardsInSight } from './useCardsInSight';
import { useShowsAll } from './useShowsAll';
import { useUntouched } from './useUntouched';

const LONG_LIST = 40;

function modeOf(isEnabled: boolean): ListMode {
  if (!isEnabled) return 'download';
  if (MultipleSelectionStore.isEmpty()) return 'work';
  return MultipleSelectionStore.assignmentCount > 1 ? 'several selected' : 'one selected';
}

const Heading = memo(function Heading(props: { groupKey: string; cell?: CardCell; words: CardWords }) {
  const { title, subtitle } = groupHeading({ key: props.groupKey, cell: props.cell }, props.words);
  return (
    <header className="group-heading">
      <h2>{title}</h2>
      {subtitle && <p className="note">{subtitle}</p>}
    </header>
  );
});

function elementOf(list: HTMLElement | null, name: 'key' | 'group', value: string): HTMLElement | undefined {
  const elements = list?.querySelectorAll<HTMLElement>(`[data-${name}]`) ?? [];
  return [...elements].find(({ dataset }) => dataset[name] === value);
}

/** Whether the strip of days stays while the cards scroll. Elsewhere four weeks of it are seen only above the first card. */
const isStripFixed = (section: HTMLElement): boolean =>
  getComputedStyle(section).getPropertyValue('--agenda-strip-height') !== '';

export interface CardSectionsProps {
  model: AgendaModel;
  actions: CardActions;
  /** The key of the job that was opened or changed last, in upper case. */
  lastUsed: string;
  isEnabled: boolean;
}

/** The cards under their headings. It opens at the card that was used last or at today, and follows the date strip. */
export function CardSections({ model, actions, lastUsed, isEnabled }: CardSectionsProps) {
  const { groups, found, words, groupByColumn, isAscending, isSearching, next } = model.state;
  const list = useRef<HTMLDivElement>(null);
  const showsAll = useShowsAll();
  const today = dayKey(DateUtils.todayToLocaleDate());
  const place = openingPlace(groups, { lastUsed, groupByColumn, today });
  const drawn = showsAll ? groups : firstCards(groups, place);
  useSafeTaps(list, drawn.flatMap(({ cards }) => cards.map(({ PrimaryKey }) => PrimaryKey)).join(' '));

  // Loads add and drop cards above the place, and it stays. After a touch nothing takes the list from under the finger.
  const isUntouched = useUntouched();
  const goToPlace = useEffectEvent(() => {
    if (!place || !isUntouched.current || MultipleSelectionStore.assignmentCount > 1) return;
    const card = elementOf(list.current, 'key', place.card.PrimaryKey.toUpperCase());
    if (place.day) elementOf(list.current, 'group', place.day)?.scrollIntoView();
    else if (card) showInMiddle(card);
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: they say which cards are drawn
  useLayoutEffect(() => goToPlace(), [groups, showsAll]);
  useCardsInSight(list, groups, showsAll, (keys) => model.setInSight(keys));
  const goToSelectedDay = useEffectEvent(() =>
    elementOf(list.current, 'group', dayKey(CalendarStore.getSelectedDate()))?.scrollIntoView(),
  );
  useEffect(() => listen(CalendarStore, { UPDATE_SELECTED_DATE: () => goToSelectedDay() }), []);

  // In another order, or pushed by another strip, the list has other cards where the technician looked.
  const isOneWeek = useStore(CalendarStore, (store) => store.isOneWeekCalendarDisplay());
  const look = [groupByColumn, isAscending, isOneWeek].join();
  const lastLook = useRef(look);
  const beginAnew = useEffectEvent(() => {
    const selected = dayKey(CalendarStore.getSelectedDate());
    const { day = '' } = openingPlace(groups, { lastUsed: '', groupByColumn, today: selected }) ?? {};
    const section = elementOf(list.current, 'group', day);
    if (section && (isOneWeek || isStripFixed(section))) section.scrollIntoView();
    else document.documentElement.scrollTop = 0;
  });
  useLayoutEffect(() => {
    if (lastLook.current !== look) beginAnew();
    lastLook.current = look;
  }, [look]);

  // Another mode is another drawing of every card. The card that was tapped does not wait for it.
  const mode = useDeferredValue(modeOf(isEnabled));
  const toDownload = new Set(isEnabled ? [] : model.cardsToDownload);
  const propsOf = cardPropsOf(model, actions);
  return (
    <div className={found.length > LONG_LIST ? 'agenda is-long' : 'agenda'} ref={list}>
      <SteadyCards list={list} isSearching={isSearching}>
        {drawn.map(({ key, cell, cards }) => (
          <section key={key} data-group={key} className={key === today ? 'is-today' : undefined}>
            <Heading groupKey={key} cell={cell} words={words} />
            <ul className="assignments">
              {cards.map((card) => (
                <CalendarCard
                  key={card.PrimaryKey}
                  {...propsOf(card)}
                  mode={mode}
                  groupByColumn={groupByColumn}
                  isNext={card === next}
                  isSelected={MultipleSelectionStore.containsServiceAssignment(card.PrimaryKey)}
                  isInDownloadRange={toDownload.has(card)}
                  isLastUsed={card.PrimaryKey.toUpperCase() === lastUsed}
                />
              ))}
            </ul>
          </section>
        ))}
      </SteadyCards>
    </div>
  );
}
