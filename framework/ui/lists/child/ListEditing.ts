import { EditableFilterActionCreator } from '../../../actions/EditableFilterActionCreator';
import type { FilterLayoutResponse } from '../../../common/records/lists';
import { EditableFilterStore } from '../../../stores/EditableFilterStore';
import { InspectionTaskStore } from '../../../stores/InspectionTaskStore';
import type { UserDefinedData } from '../../kit/fields/fieldTypes';
import type { EditableColumn } from '../rowTypes';
import { editableColumnsOf } from './editableColumns';
import { hasCostRows } from './listKind';

export interface EditableField {
  readonly filterGroupId: string;
  /** An editable list reads `Col` and `ReadOnlyRightColumn`. */
  readonly userDefinedData?: UserDefinedData | null;
}

/** The registration of an editable list with the stores, by which the header of the form saves its rows. */
export class ListEditing {
  readonly columns: readonly EditableColumn[];
  readonly #field: EditableField;
  readonly #given: ReturnType<typeof editableColumnsOf>;

  constructor(field: EditableField) {
    this.#field = field;
    this.#given = editableColumnsOf(field.userDefinedData);
    this.columns = [this.#given ?? []].flat();
  }

  register(): void {
    const { filterGroupId, userDefinedData } = this.#field;
    EditableFilterStore.openList(filterGroupId);
    InspectionTaskStore.openList(filterGroupId);
    if (userDefinedData)
      EditableFilterActionCreator.setEditableFilterParams(filterGroupId, this.#given ?? null);
  }
  remove(): void {
    const { filterGroupId, userDefinedData } = this.#field;
    EditableFilterStore.closeList();
    InspectionTaskStore.closeList();
    if (userDefinedData) EditableFilterActionCreator.onEditableFilterRemoved(filterGroupId);
  }

  /** Where the rows turn out to be costs, even a single column is registered as a list. */
  takeLayout(layout: FilterLayoutResponse): void {
    if (this.#given && hasCostRows(layout))
      EditableFilterActionCreator.setEditableFilterParams(this.#field.filterGroupId, this.columns);
  }
}
