/*
 * Makes components that draw symbols of the page's sprite. `glyph` takes the name of a symbol and
 * gives a component, which passes that name on to `Icon` as `#icon-…` and its own sizes and colour
 * as inline style. `EmptyStateGlyph` goes to `Icon` directly, because its name is known only when
 * it is drawn.
 */
import type { EmptyStateIconTypes } from '../../../common/constants';
import { Icon } from './Icon';

interface GlyphProps {
  /**
   * React takes a number as pixels and a string as it stands. Left out, it sets no style, so the
   * style sheet decides.
   */
  width?: number | string;
  height?: number | string;
  /** The glyph's colour; by default that of the text around it. */
  mainColor?: string;
  className?: string;
}
/**
 * Call it once for each symbol, outside of any component: every call gives a new component type,
 * which React would mount afresh on each draw.
 */
const glyph =
  (name: string) =>
  ({ width, height, mainColor, className }: GlyphProps) => (
    <Icon source={`#icon-${name}`} className={className} style={{ width, height, color: mainColor }} />
  );

/**
 * The name has to be that of a symbol in the sprite, here `#icon-add`; for an unknown one `<use>`
 * draws nothing and reports no error.
 */
export const IconAdd = glyph('add');
export const IconAlert = glyph('alert');
export const IconCalendar = glyph('calendar');
export const IconCaretLeft = glyph('caret-left');
export const IconCaretRight = glyph('caret-right');
export const IconClose = glyph('close');
export const IconContacts = glyph('contacts');
export const IconDocCheck = glyph('doc-check');
export const IconDocument = glyph('document');
export const IconEmptyGeneric = glyph('empty-generic');
export const IconEmptyNoData = glyph('empty-no-data');
export const IconError = glyph('error');
export const IconErrorV2 = glyph('error-v2');
export const IconGroupSelection = glyph('group-selection');
export const IconInfo = glyph('info');
export const IconInsertImage = glyph('insert-image');
export const IconInventory = glyph('inventory');
export const IconLeftArrow = glyph('left-arrow');
export const IconMail = glyph('mail');
export const IconMapPin = glyph('map-pin');
export const IconNextPage = glyph('next-page');
export const IconPending = glyph('pending');
export const IconPhone = glyph('phone');
export const IconPreviousPage = glyph('previous-page');
export const IconRefresh = glyph('refresh');
export const IconSearch = glyph('search');
export const IconSearchList = glyph('search-list');
export const IconService = glyph('service');
export const IconSettings = glyph('settings');
export const IconSortDown = glyph('sort-down');
export const IconSortUp = glyph('sort-up');
export const IconTools = glyph('tools');

/** The symbols bear the names of the message types. */
export const EmptyStateGlyph = ({ messageType }: { messageType: EmptyStateIconTypes }) => (
  <Icon source={`#icon-${messageType}`} className="icon-empty-state" />
);
