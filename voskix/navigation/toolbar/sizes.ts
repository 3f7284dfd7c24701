// Shares a toolbar's width between its title and its button set.
import { controlOf } from '../../core/Control';
import { getHiddenSize } from '../../core/measure';
import type { Toolbar } from './Toolbar';

/** Widths in pixels that a caller asks for. */
export interface ContainerWidths {
  title?: number;
  buttonset?: number;
}

const LEAST_TITLE_PX = 74;
const MORE_BUTTON_PX = 50;
/** What the favoured part gets on top of its measure, so that rounding cuts nothing off. */
const SLACK_PX = 2;
/** What the title may reach into the more button's room. */
const OVERLAP_PX = 10;

const numeric = (value: unknown): number | undefined =>
  Number.isFinite(Number.parseFloat(String(value))) ? Number.parseFloat(String(value)) : undefined;

/** The width that the title needs to be read whole. */
function wholeTitleWidth(bar: Toolbar): number {
  bar.setStyle(bar.title, { flex: 'none', width: 'max-content' });
  const width = bar.title.outerWidth() ?? 0;
  bar.setStyle(bar.title, { flex: null, width: null });
  return width;
}

/** The room that the search field needs: beside the buttons for its Go button, and at least its own width. */
function withSearchField(bar: Toolbar, width: number): number {
  const field = controlOf(bar.buttonset.find('.searchfield'), 'searchfield');
  if (!field) return width;
  const goButton = field.settings.showGoButton ? (field.goButton.outerWidth() ?? 0) : 0;
  return Math.max(width + goButton, field.wrapper.outerWidth() ?? 0);
}

export function sizeContainers(
  this: Toolbar,
  askedTitle?: number | null,
  askedButtons?: number | null,
): void {
  const { element, title, buttonset, settings } = this;
  if (!title.length) return;
  this.setStyle(title.add(buttonset), { width: null });
  this.setClass(element, 'do-resize', !this.isHidden);
  if (this.isHidden) return;

  const wholeTitle = wholeTitleWidth(this);
  const room = element.width() ?? 0;
  const more = this.moreButtonIsVisible() ? getHiddenSize(this.more).outerWidth || MORE_BUTTON_PX : 0;
  const wished = settings.favorButtonset
    ? (buttonset.width() ?? 0)
    : room - (numeric(askedTitle) ?? wholeTitle) - more;
  let buttons = withSearchField(this, numeric(askedButtons) ?? wished);
  let words =
    numeric(askedTitle) ?? (settings.favorButtonset ? room - buttons - more + OVERLAP_PX : wholeTitle);

  if (settings.favorButtonset && words < LEAST_TITLE_PX)
    [buttons, words] = [buttons + words - LEAST_TITLE_PX, LEAST_TITLE_PX];
  else if (!settings.favorButtonset && buttons < 0) [buttons, words] = [0, words + buttons];
  const slack = settings.favorButtonset ? SLACK_PX : -SLACK_PX;
  this.setStyle(buttonset, { width: `${Math.max(0, buttons + slack)}px` });
  this.setStyle(title, { width: `${Math.max(0, words - slack)}px` });

  if (settings.favorButtonset) {
    this.adjustMenuItemVisibility();
    this.toggleMoreMenu(buttonset.prop('scrollWidth') > buttonset.prop('offsetWidth'));
  }
  this.cutoffTitle = wholeTitle > Math.ceil(title.outerWidth() ?? 0);
}
