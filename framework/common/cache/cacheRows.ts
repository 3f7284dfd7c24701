// The rows of the cache's database as the engine gives them. This is the one place where they get their types.
import type { EntitySyncStatus } from '../constants/sync';
import type { EntityUploadRecord } from '../records/uploads';

type Texts<Column extends string> = Record<Column, string>;
type Numbers<Column extends string> = Record<Column, number>;

/**
 * These types are written by hand to match the tables in cacheSchema, and the compiler can't
 * compare the two, so a column changed there must be changed here as well. The generated columns
 * assignment_id and saved_at aren't among those of entity_upload, so a query that selects one
 * needs a row type of its own, as the count in assignmentUploads has.
 */
interface CacheRows {
  entity_upload: Texts<
    | 'owner'
    | 'entity_id'
    | 'queue_id'
    | 'parent_queueu_id'
    | 'event_id'
    | 'entity_name'
    | 'entity_map'
    | 'known_since'
    | 'sent_with'
    | 'error_msg'
    | 'parent_error_msg'
    | 'filter_group_id'
    | 'child_filter_params'
    | 'link_entity_name'
    | 'link_entity_id'
    | 'link_entity_params'
  > &
    Numbers<
      'update_date' | 'revision' | 'queued_revision' | 'arrived_revision' | 'is_removed' | 'is_being_queued'
    > & {
      status: EntitySyncStatus;
      /**
       * Can be empty but not null, because the column is NOT NULL.
       */
      parent_status: EntitySyncStatus | '';
      server_has_it: EntityUploadRecord['serverHasIt'];
    };
  revision_counter: Numbers<'value'>;
  status_time: Texts<'id' | 'assignment_id' | 'element_id' | 'user_id' | 'changed_at'> &
    Numbers<'status' | 'is_revert'>;
  time_report: Texts<'service_assignment_id' | 'service_line_id'> &
    Numbers<'start_date' | 'finish_date' | 'line_type'>;
  /**
   * The schema declares no type for event_date and value, so SQLite keeps a number as a number and
   * a text as a text; a reader must be ready for both.
   */
  meter_reading: Texts<'service_assignment_id' | 'equipment_meter_id'> &
    Record<'event_date' | 'value', number | string>;
  item_warranty: Texts<'service_line_id' | 'service_assignment_id'> & { flag: 0 | 1 | 2 | 3 };
  filter_layout_web_response: Texts<'filter_group_id' | 'answer'>;
  filter_row_layout: Texts<'filter_group_id' | 'fields'>;
  filter_row: Texts<'filter_group_id' | 'primary_key' | 'filter_id' | 'cells' | 'search_text'> &
    Numbers<'position'>;
  filter_card: Texts<
    | 'filter_group_id'
    | 'id'
    | 'primary_key'
    | 'account_id'
    | 'filter_id'
    | 'heading'
    | 'detail'
    | 'extra_line'
    | 'raw_content'
  > &
    Numbers<'position' | 'page' | 'is_available_offline'>;
  entity_image: Texts<'entity_name' | 'id' | 'image'> & { image_id: string | null };
  attachment: Texts<'id' | 'pid' | 'filename' | 'mimetype' | 'uri'>;
  recent_choice: Texts<'control_name' | 'value' | 'entry' | 'filter_text'> & Numbers<'times' | 'chosen_at'>;
  /**
   * This table is in neither CACHES nor ENTERED, so clearLocalCache leaves its rows alone.
   */
  typed_entry: Texts<'id' | 'list' | 'name' | 'entry'>;
}

/** A row of a table, or the columns of it that a query asks for. */
export type CacheRow<
  Table extends keyof CacheRows,
  Column extends keyof CacheRows[Table] = keyof CacheRows[Table],
> = Readonly<Pick<CacheRows[Table], Column>>;
