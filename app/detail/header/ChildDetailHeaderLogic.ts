// Which buttons the header of a record shows.
import { isCreationScreen } from '../composition';
import { isNew, type OpenRecord } from '../OpenRecord';
import { isApproved } from './buttonRule';
import { showsDelete } from './deleteButton';
import { showsEdit } from './editButton';

/**
 * A new name here needs a rule below, and a press and a face in ChildDetailHeader; the types ask
 * for all three.
 */
export type HeaderButton = 'upload' | 'warranty' | 'documents' | 'delete' | 'ignoreError' | 'edit' | 'more';

/**
 * False for a child record, whose table is another one, so upload, documents and more are missing
 * there.
 */
const isAssignmentAtRest = ({ route, table, isEditMode }: OpenRecord): boolean =>
  table === 'ServiceAssignment' && !isCreationScreen(route) && !isEditMode;

/** The rule of each button, in the order of the header. */
const HEADER_BUTTONS: Readonly<Record<HeaderButton, (record: OpenRecord) => boolean>> = {
  upload: (record) =>
    isAssignmentAtRest(record) &&
    record.isOnline &&
    (record.view.list === 'equipmentMeter' || !isApproved(record)),
  // Only a number 0 counts as not checked: '0' gives 0 and shows the button, while null becomes
  // the text 'null', parses to NaN and hides it.
  warranty: (record) =>
    record.view.list === 'material' &&
    !record.isEditMode &&
    record.isOnline &&
    !isApproved(record) &&
    Number.parseInt(String(record.current.ServiceOrderHead?.WarrantyCheck), 10) === 0,
  documents: (record) => isAssignmentAtRest(record) && !isApproved(record),
  delete: showsDelete,
  ignoreError: (record) =>
    record.table === 'ServiceLine' &&
    record.standing.refused.length > 0 &&
    // There, to delete the change of an accepted line does the same.
    !(record.route.isFromTransaction && record.standing.isAccepted) &&
    record.view.isLoaded &&
    record.view.list !== 'inspection' &&
    !isNew(record) &&
    !isApproved(record),
  edit: showsEdit,
  more: isAssignmentAtRest,
};

/**
 * String keys keep the order in which they are written, so moving a rule in HEADER_BUTTONS moves
 * its button.
 */
export const headerButtons = (record: OpenRecord): HeaderButton[] =>
  (Object.keys(HEADER_BUTTONS) as HeaderButton[]).filter((button) => HEADER_BUTTONS[button](record));
