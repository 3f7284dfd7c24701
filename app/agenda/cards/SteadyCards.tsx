import { Component, type ReactNode, type RefObject } from 'react';

/** Where a card stood on the screen, by its key. */
type Place = readonly [key: string, top: number];

export interface SteadyCardsProps {
  list: RefObject<HTMLElement | null>;
  isSearching: boolean;
  children: ReactNode;
}

/**
 * Keeps the cards in sight where they are while others come and go above them, or a finger on its way would press another job.
 * After a search the list stands where it stood before. Browsers do neither at the top of a page, and some nowhere. Only a
 * class hears of a drawing right before it.
 */
export class SteadyCards extends Component<SteadyCardsProps> {
  #beforeSearch: readonly Place[] = [];

  #cards(): HTMLElement[] {
    return [...(this.props.list.current?.querySelectorAll<HTMLElement>('[data-key]') ?? [])];
  }
  override getSnapshotBeforeUpdate(): readonly Place[] {
    return this.#cards().flatMap((card) => {
      const { top, bottom } = card.getBoundingClientRect();
      return bottom > 0 && top < innerHeight ? [[card.dataset.key ?? '', top]] : [];
    });
  }
  override componentDidUpdate(last: SteadyCardsProps, _: unknown, inSight: readonly Place[]): void {
    const { isSearching } = this.props;
    if (isSearching && !last.isSearching) this.#beforeSearch = inSight;
    const places = last.isSearching && !isSearching ? this.#beforeSearch : inSight;
    const moves = this.#cards().flatMap((card) => {
      const place = places.find(([key]) => key === card.dataset.key);
      return place ? card.getBoundingClientRect().top - place[1] : [];
    });
    // A single card may have gone to another day. The list doesn't follow it.
    const [least = 0] = moves.sort((one, other) => Math.abs(one) - Math.abs(other));
    if (least) document.documentElement.scrollTop += least;
  }
  override render(): ReactNode {
    return this.props.children;
  }
}
