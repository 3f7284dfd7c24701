import { memo, useDeferredValue, useEffect, useLayoutEffect, useRef } from 'react';
import { FilterSelectedItemLocalStorage } from 'tavrin-common/common/storage/FilterSelectedItemLocalStorage';
import { listen } from 'tavrin-common/ui/kit/follow';
import { MultipleSelectionStore } from '../../selection/MultipleSelectionStore';
import type { AgendaModel } from '../AgendaModel';
import { dayKey } from '../days';
import { CalendarStore } from '../strip/CalendarStore';
import type { CardCell } from './AgendaCard';
import { CalendarCard, type ListMode } from './CalendarCard';
import type { CardWords } from './cardLines';
import type { CardActions } from './cardParts';
import { cardPropsOf } from './cardProps';
import type { CardGroup } from './groupCards';
import { groupHeading } from './groupHeadings';

/** So many cards fill the largest screen. They show first, and the others are drawn behind them. */
const FIRST_CARDS = 16;
const LONG_LIST = 40;

function firstCards(groups: readonly CardGroup[]): CardGroup[] {
  const first = new Set(groups.flatMap(({ cards }) => cards).slice(0, FIRST_CARDS));
  return groups
    .map((group) => ({ ...group, cards: group.cards.filter((card) => first.has(card)) }))
    .filter(({ cards }) => cards.length);
}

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

export interface CardSectionsProps {
  model: AgendaModel;
  actions: CardActions;
  filterGroupId: string;
  isEnabled: boolean;
}

/** The cards under their headings. It opens at the card that was used last, and follows the date strip. */
export function CardSections({ model, actions, filterGroupId, isEnabled }: CardSectionsProps) {
  const { groups, found, words, groupByColumn, next } = model.state;
  const list = useRef<HTMLDivElement>(null);
  const showsAll = useDeferredValue(true, false);
  const lastUsed = FilterSelectedItemLocalStorage.primaryKey(filterGroupId).get()?.toUpperCase() ?? '';

  // Only at the start: later the technician has scrolled, and a load must not take the list away under the finger.
  const toCentre = useRef(lastUsed);
  useLayoutEffect(() => {
    const card = elementOf(list.current, 'key', toCentre.current);
    if (MultipleSelectionStore.assignmentCount < 2) card?.scrollIntoView({ block: 'center' });
    if (card || showsAll) toCentre.current = '';
  }, [showsAll]);
  useEffect(
    () =>
      listen(CalendarStore, {
        UPDATE_SELECTED_DATE: () =>
          elementOf(list.current, 'group', dayKey(CalendarStore.getSelectedDate()))?.scrollIntoView(),
      }),
    [],
  );

  const mode = modeOf(isEnabled);
  const toDownload = new Set(isEnabled ? [] : model.cardsToDownload);
  const propsOf = cardPropsOf(model, actions);
  return (
    <div className={found.length > LONG_LIST ? 'agenda is-long' : 'agenda'} ref={list}>
      {(showsAll ? groups : firstCards(groups)).map(({ key, cell, cards }) => (
        <section key={key} data-group={key}>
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
    </div>
  );
}
