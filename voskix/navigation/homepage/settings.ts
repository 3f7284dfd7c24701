export interface HomepageSettings {
  /** The most columns, from 1 to 6. */
  columns: number;
  gutterSize: number;
  widgetWidth: number;
  widgetHeight: number;
  /** Takes the small measures, where the three above are the defaults. */
  useSmall: boolean;
  /** "blockslide" moves the cards by a transition; any other name is an easing of jQuery. */
  easing: string;
  /** How long jQuery's animation takes, in milliseconds. */
  timeout: number;
  animate: boolean;
  /** Starts in edit mode. */
  editing: boolean;
  /** Allows the removal of a card with a true value, or with a promise that resolves. */
  onBeforeRemoveCard: ((card: JQuery) => unknown) | null;
}
export const HOMEPAGE_DEFAULTS: HomepageSettings = {
  columns: 6,
  gutterSize: 20,
  widgetWidth: 320,
  widgetHeight: 320,
  useSmall: false,
  easing: 'blockslide',
  timeout: 100,
  animate: true,
  editing: false,
  onBeforeRemoveCard: null,
};
export const SMALL_MEASURES = [
  ['gutterSize', 24],
  ['widgetWidth', 260],
  ['widgetHeight', 260],
] as const;

export const CARDS = '.card, .widget, .small-widget';
/** The classes of the widths from 2 to 6 columns. */
export const WIDTH_CLASSES = ['double', 'triple', 'quad', 'quintuple', 'sextuple'].map(
  (word) => `${word}-width`,
);
/** The marks of a card that was narrowed to a width from 1 to 5 columns. */
export const REDUCTION_CLASSES = ['to-single', 'to-double', 'to-triple', 'to-quad', 'to-quintuple'];
