import type { AutomationAttributes } from '../../core/attributes';

export interface CardsSettings {
  /** Makes the header open and close the card's pane. */
  expandableHeader: boolean;
  /** How the cards inside the element are selected. */
  selectable: false | 'single' | 'multiple';
  /** True draws a stronger border, false none. */
  bordered: boolean | null;
  verticalButtonAction: boolean;
  attributes: AutomationAttributes;
  noHeader: boolean;
  noShadow: boolean;
  /** The content's padding in pixels: 0, 4, 8, 16 or 32. */
  contentPaddingX: string | number | null;
  contentPaddingY: string | number | null;
  dataset: readonly unknown[];
  /** The markup for `{ dataset }`: a text, or the element that holds it, or that element's id. */
  template: string | JQuery | null;
  /** The id of the element in the content that opens the detail view. */
  detailRefId: string | null;
}

export const CARDS_DEFAULTS: CardsSettings = {
  expandableHeader: false,
  selectable: false,
  bordered: null,
  verticalButtonAction: false,
  attributes: null,
  noHeader: false,
  noShadow: false,
  contentPaddingX: null,
  contentPaddingY: null,
  dataset: [],
  template: null,
  detailRefId: null,
};

export const CARD = '.card, .widget';
/** The selector for a part of a card, which a widget has under its own name. */
export const part = (name: string): string => `.card-${name}, .widget-${name}`;
