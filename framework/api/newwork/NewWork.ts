import type { RowLinks } from '../../common/constants';
import type { EntityListItem, EntityMap, TypedEntries } from '../../common/records/uploads';

/** The row link of a form that makes an order, a request or a further operation. */
export type CreationMode = (typeof RowLinks)[
  | 'createWorkOrder'
  | 'createWorkRequest'
  | 'createAssignment'
  | 'createAssignmentFromDetail'];

/** What new work takes the place of: a refused order or request of which the office can take no correction. */
export interface Replacement {
  /** The records of the refused work, and those of the new one. */
  readonly refused: EntityMap;
  readonly made: EntityMap;
  /** The refused request. */
  readonly requestId: string;
}

/** What such a form hands over to be saved. */
export interface NewWork {
  readonly mode: CreationMode;
  readonly entityName: string;
  /** The form's records. Its element value is only the template of inspection values. */
  readonly entities: readonly EntityListItem[];
  /** The list in which the new assignments show until the server lists them. */
  readonly filterGroupId: string;
  /** All tables of the form, with what was entered. */
  readonly currentEntities: EntityMap;
  /** Where that was typed. */
  readonly typed?: TypedEntries;
  readonly replaces?: Replacement;
}
