import type { AutomationAttributes } from '../../core/attributes';

export interface CirclePagerSettings {
  /** The number of slides in a view. */
  slidesToShow: number;
  /** The index of the first view. Without it, that of the slide with the class "active". */
  startingSlide: number | null;
  /** Steps from the last view to the first, and back. */
  loop: boolean;
  attributes: AutomationAttributes;
  showArrows: boolean;
  /** Moves the controls into the footer of the card or widget around the element. */
  footerContainment: boolean;
  /** Where the bullets do not fit, shows the view's text between two buttons in place of a page number. */
  hideBulletsOnOverflow: boolean;
  /** The text around the page number: "{0}" stands for the input, "{1}" for the number of views. */
  pageSelectorInputText: string | null;
}

export const CIRCLEPAGER_DEFAULTS: CirclePagerSettings = {
  slidesToShow: 1,
  startingSlide: null,
  loop: false,
  attributes: null,
  showArrows: false,
  footerContainment: false,
  hideBulletsOnOverflow: false,
  pageSelectorInputText: null,
};
