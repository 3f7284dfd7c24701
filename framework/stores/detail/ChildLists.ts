import type { FilterContentResponse, FilterLayoutResponse } from '../../common/records/lists';

export interface ChildList {
  readonly layout?: FilterLayoutResponse;
  readonly content?: FilterContentResponse | null;
  /** The rows are the device's own, and stand in until the server has answered. */
  readonly isPreliminary?: boolean;
}
/** Names of columns, as "Table.Column". */
interface EditableColumn {
  readonly columnName?: string;
  /** The column that is shown beside the input. */
  readonly readOnlyColumnName?: string | null;
}
export type EditableColumns = EditableColumn | readonly EditableColumn[];

/** The lists inside a form, by the id of their filter group in either letter case. */
export class ChildLists {
  readonly #lists = new Map<string, ChildList>();
  readonly #editable = new Map<string, EditableColumns | null>();
  /** The one that can be typed into: there is one at a time. */
  editableListId: string | null = null;

  get(filterGroupId: string): ChildList | undefined {
    return this.#lists.get(filterGroupId.toUpperCase());
  }
  set(filterGroupId: string, { layout, content }: ChildList): void {
    this.#lists.set(filterGroupId.toUpperCase(), { layout, content });
  }
  clear(): void {
    this.#lists.clear();
  }

  isEditable(filterGroupId: string): boolean {
    return this.#editable.has(filterGroupId.toUpperCase());
  }
  getEditableColumn(filterGroupId: string): EditableColumns | null {
    return this.#editable.get(filterGroupId.toUpperCase()) ?? null;
  }
  register(filterGroupId: string, column: EditableColumns | null): void {
    this.#editable.set(filterGroupId.toUpperCase(), column);
    this.editableListId = filterGroupId;
  }
  remove(filterGroupId: string): void {
    this.#editable.delete(filterGroupId.toUpperCase());
    if (this.editableListId?.toUpperCase() === filterGroupId.toUpperCase()) this.editableListId = null;
  }
}
