/*
 * Draws one row of the list with its picture, check box, marks for notes and documents, and at
 * most one kind of extra at its side: a delete button or a menu. The row keeps no state. Swipes
 * and presses are reported upwards by key or row, and the owner answers with new props, which is
 * how a single menu can be open in the whole list. A multi-selection changes the row's behaviour:
 * the tap moves to the check box and the menu goes away.
 */
import { HuxTableIDs } from '../../../common/constants';
import { PluginUtils } from '../../../common/device/PluginUtils';
import type { FilterLayoutResponse } from '../../../common/records/lists';
import type { ListCard as Row } from '../../../stores/FilterListState';
import { IconButton } from '../../kit/buttons/IconButton';
import { Checkbox } from '../../kit/fields/Checkbox';
import { text } from '../../kit/text';
import { EntityImageView } from '../cards/FilterListImage';
import { ItemSlidingMenu } from './ItemSlidingMenu';
import type { SelectionState } from './rowSelection';
import { SwipeWrapper } from './SwipeWrapper';

const MAX_DRAG_PX = 70;
/** The tables whose rows show a picture, with their names. */
const PICTURED: Readonly<Record<string, string>> = {
  [HuxTableIDs.KEY_MAINTABLE_ACCOUNT]: 'Account',
  [HuxTableIDs.KEY_MAINTABLE_CONTACT]: 'Contact',
};

/**
 * Handed to `onDelete` as it is, so that the owner can delete without looking up the table or
 * layout again.
 */
interface RowToDelete {
  mainTableId: string;
  filterContent: Row;
  filterLayout: FilterLayoutResponse;
}
export interface FilterListItemProps extends RowToDelete {
  /**
   * Called for a tap on the row, or for a change of its check box during a multi-selection.
   */
  onSelected?: (row: Row) => void;
  isSelected?: boolean;
  hasDeleteButton?: boolean;
  onDelete?: (row: RowToDelete) => void;
  /** The row's place in a multi-selection; null outside one. */
  selectionState: SelectionState | null;
  isSlidingMenuVisible: boolean;
  /** Gets the row's key to open its menu, and null to close it. */
  handleSwipeAction: (primaryKey: string | null) => void;
}

/**
 * A column that is missing, null or not a number counts as 0, so a list whose layout lacks the
 * counts just shows no marks; "3" gives 3.
 */
const retrieveCount = (row: Row, column: string): number => Number(row.RawContent[column]) || 0;

/** A row of `FilterListV2`. A swipe, or on Windows a button, uncovers its documents and notes. */
export function FilterListItem(props: FilterListItemProps) {
  const {
    filterContent: row,
    mainTableId,
    filterLayout,
    selectionState,
    hasDeleteButton,
    isSlidingMenuVisible,
  } = props;
  // The defaults serve the type checker only, as two columns always give two counts.
  const [documents = 0, notes = 0] = ['Document_Count', 'Notebook_Count'].map((column) =>
    retrieveCount(row, column),
  );
  const hasMenu = !hasDeleteButton && !selectionState;
  // An opening swipe on a row without a menu reports null too, which closes a menu left open in
  // another row. Closing needs no key, since the owner remembers one open row at most.
  const slide = (isOpen: boolean): void => props.handleSwipeAction(isOpen && hasMenu ? row.PrimaryKey : null);
  // Tables other than these two give undefined, and their rows get no picture.
  const entityName = PICTURED[mainTableId.toUpperCase()];

  // In a multi-selection the row gets no click handler, so a pick is reported by the check box
  // alone. The marks show whenever a count is above 0, even without a menu. The Windows button
  // also needs such a count, while a swipe opens the menu of a row that has neither documents nor
  // notes.
  return (
    <SwipeWrapper
      maxDrag={MAX_DRAG_PX}
      onSwipeLeft={() => slide(true)}
      onSwipeRight={() => slide(false)}
      className={selectionState ? 'text-wrap has-checkbox' : 'text-wrap'}
      primaryKey={row.PrimaryKey}
      title={row.CardHeading}
      lines={[row.CardDetail, row.CardDetailExtraline].filter(Boolean)}
      isSelected={props.isSelected}
      onClick={selectionState ? undefined : () => props.onSelected?.(row)}
      picture={
        <>
          {selectionState && (
            <Checkbox
              label={row.CardHeading}
              isLabelHidden
              value={selectionState.selected}
              disabled={selectionState.disabled}
              onValueChange={() => props.onSelected?.(row)}
            />
          )}
          {entityName && <EntityImageView entityName={entityName} primaryKey={row.PrimaryKey} />}
        </>
      }
    >
      {hasMenu && (
        <ItemSlidingMenu
          isSlidingMenuVisible={isSlidingMenuVisible}
          primaryKey={row.PrimaryKey}
          mainTableId={mainTableId}
          documentCount={documents}
          noteBookCount={notes}
        />
      )}
      <div className="filter-item-indicator-wrapper">
        <span className="filter-item-indicator top" hidden={notes <= 0} />
        <span className="filter-item-indicator bottom" hidden={documents <= 0} />
      </div>
      {hasDeleteButton && (
        <IconButton
          source="#icon-close"
          className="filter-item-right-button"
          label={text('Button_Delete', 'Delete')}
          onClick={() => props.onDelete?.({ mainTableId, filterContent: row, filterLayout })}
        />
      )}
      {hasMenu && PluginUtils.isWindows() && (documents > 0 || notes > 0) && (
        <IconButton
          source={isSlidingMenuVisible ? '#icon-filter-greater-than' : '#icon-filter-less-than'}
          className="filter-item-right-button"
          label={text('Label_More', 'More')}
          onClick={() => slide(!isSlidingMenuVisible)}
        />
      )}
    </SwipeWrapper>
  );
}
