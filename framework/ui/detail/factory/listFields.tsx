// The fields that are lists of other records. A list has a title unless it is all that its tab holds.
import type { ReactNode } from 'react';
import { TableIDs } from '../../../common/constants';
import { DetailStore } from '../../../stores/DetailStore';
import { ChildFilterList } from '../../lists/child/ChildFilterList';
import { EquipmentServiceHistoryList } from '../../lists/history/EquipmentServiceHistoryList';
import { SqlChildList } from '../../lists/sql/SqlChildList';
import { type FieldProps, type FieldRenderers, useForm } from '../formTypes';

/**
 * Gives undefined when the list is alone in its tab, and then `Titled` draws no heading; a list
 * with neighbours gets its field's label.
 */
const titleOf = ({ field, place }: FieldProps): string | undefined =>
  place.isAlone ? undefined : field.label;

const Titled = ({ title, children }: { title?: string; children: ReactNode }) => (
  <div className="titled-list">
    {title && <h2>{title}</h2>}
    {children}
  </div>
);

/**
 * Takes the title as `label` instead of being wrapped in `Titled`. `reloadKey` is an ordinary prop
 * here, so a new one rerenders the mounted list, whereas the two lists below use it as React's
 * `key`.
 */
function ListOfServer(props: FieldProps) {
  const form = useForm();
  return (
    <ChildFilterList
      filterGroupId={props.field.filterGroupId ?? ''}
      listType={props.field.fieldType}
      userDefinedData={props.field.userDefinedData}
      label={titleOf(props)}
      isEditMode={form.isEditMode}
      statusList={form.statusList}
      permissions={form.permissions}
      reloadKey={form.reloadKey}
      onListItemClick={form.onListItemClick}
      onAddItemClick={form.onAddItemClick}
      displayErrorMsg={form.displayErrorMsg}
    />
  );
}

/**
 * A changed `reloadKey` is a changed `key`: React drops the old list with its local state and
 * mounts a new one. Clicks go to `onChildListItemClick`, not to the `onListItemClick` of the other
 * lists.
 */
function ListOfBaseData(props: FieldProps) {
  const form = useForm();
  return (
    <Titled title={titleOf(props)}>
      <SqlChildList
        key={form.reloadKey}
        controlName={props.field.columnName}
        parentPrimaryKey={form.primaryKey ?? ''}
        userDefinedData={props.field.userDefinedData}
        onListItemClick={form.onChildListItemClick}
      />
    </Titled>
  );
}

/** The history is that of the open equipment, or of the one that the open record is about. */
function ServiceHistory(props: FieldProps) {
  const form = useForm();
  // The form's id is upper-cased first, so its own casing doesn't matter to the comparison.
  const isEquipment = form.mainTableId.toUpperCase() === TableIDs.Equipment;
  // On another record the id comes from the main entity in `DetailStore`. No entity or no
  // `EquipmentID` ends as null below, while 42 would be passed as "42".
  const equipmentId = isEquipment ? form.primaryKey : DetailStore.getMainTableEntity()?.EquipmentID;
  return (
    <Titled title={titleOf(props)}>
      <EquipmentServiceHistoryList
        key={form.reloadKey}
        equipmentId={equipmentId ? String(equipmentId) : null}
        onListItemClick={form.onListItemClick}
      />
    </Titled>
  );
}

/**
 * `isListType` looks at these keys, so a type added here also counts as a list. `renderers`
 * spreads this map last, so a key that `valueFields` or `choiceFields` also had would be drawn
 * from here.
 */
export const listFields: FieldRenderers = {
  FilterListControl: ListOfServer,
  EditableFilterControl: ListOfServer,
  FilterBrowseControl: ListOfServer,
  SqlListControl: ListOfBaseData,
  ServiceHistoryControl: ServiceHistory,
};
