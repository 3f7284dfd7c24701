import type { RowLinks } from '../../common/constants';
import type { EntityListItem, EntityMap, TypedEntries } from '../../common/records/uploads';

/** The row link of a form that makes an order, a request or a further operation. */
export type CreationMode = (typeof RowLinks)[
  | 'createWorkOrder'
  | 'createWorkRequest'
  | 'createAssignment'
  | 'createAssignmentFromDetail'];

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
  /** True when the work takes the place of a refused order or request in the transaction manager. */
  readonly fromTransaction?: boolean;
}
