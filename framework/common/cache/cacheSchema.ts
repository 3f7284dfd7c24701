import type { EntitySyncStatus } from '../constants/sync';
import { SyncStatuses } from '../constants/syncStatuses';

/** The SQL condition that a pending record has one of these statuses. */
export const statusIn = (statuses: readonly EntitySyncStatus[]): string =>
  `status IN (${statuses.map((status) => `'${status}'`)})`;

/** Lifts the counter of revisions over those that are stored. */
export const COUNT_STORED_REVISIONS =
  'UPDATE revision_counter SET value = max(value, (SELECT coalesce(max(revision), 0) FROM entity_upload))';

/** The statement of a trigger that counts its row in or out. */
const count = (row: 'old' | 'new', step: 1 | -1): string =>
  `INSERT INTO upload_count VALUES(${row}.owner, ${row}.status, ${step}) ON CONFLICT DO UPDATE SET count = count + ${step};`;

/** The statements that make the cache's tables. The list is only ever appended to: the file's user_version counts the statements that it has seen. */
export const SCHEMA: readonly string[] = [
  // An assignment's changes are found by P0, which may go on after the assignment's id with "_" and more.
  `CREATE TABLE entity_upload(
    owner TEXT NOT NULL, entity_id TEXT NOT NULL, queue_id TEXT NOT NULL, parent_queueu_id TEXT NOT NULL,
    event_id TEXT NOT NULL, entity_name TEXT NOT NULL, entity_map TEXT NOT NULL,
    status TEXT NOT NULL, error_msg TEXT NOT NULL, parent_status TEXT NOT NULL, parent_error_msg TEXT NOT NULL,
    filter_group_id TEXT NOT NULL, child_filter_params TEXT NOT NULL COLLATE NOCASE,
    link_entity_name TEXT NOT NULL, link_entity_id TEXT NOT NULL, link_entity_params TEXT NOT NULL,
    update_date INTEGER NOT NULL,
    assignment_id TEXT AS (upper(substr(child_filter_params ->> '$.P0', 1, instr((child_filter_params ->> '$.P0') || '_', '_') - 1))),
    PRIMARY KEY(owner, entity_id))`,
  'CREATE INDEX upload_assignment ON entity_upload(owner, assignment_id)',
  'CREATE INDEX upload_list ON entity_upload(owner, filter_group_id, child_filter_params)',
  'CREATE INDEX upload_date ON entity_upload(owner, update_date, status, entity_name)',
  `CREATE INDEX upload_parent ON entity_upload(owner, parent_queueu_id) WHERE parent_queueu_id <> ''`,
  `CREATE INDEX upload_link ON entity_upload(owner, link_entity_id) WHERE link_entity_id <> ''`,

  `CREATE TABLE status_time(id TEXT PRIMARY KEY, assignment_id TEXT, element_id TEXT, user_id TEXT,
    status INTEGER, changed_at TEXT, is_revert INTEGER)`,
  'CREATE INDEX status_time_element ON status_time(element_id, assignment_id, user_id)',
  `CREATE TABLE time_report(service_assignment_id TEXT, service_line_id TEXT, start_date INTEGER,
    finish_date INTEGER, line_type INTEGER, PRIMARY KEY(service_assignment_id, service_line_id))`,
  'CREATE INDEX time_report_line ON time_report(service_line_id)',
  `CREATE TABLE meter_reading(service_assignment_id TEXT, equipment_meter_id TEXT, event_date, value,
    PRIMARY KEY(service_assignment_id, equipment_meter_id))`,
  'CREATE TABLE item_warranty(service_line_id TEXT PRIMARY KEY, service_assignment_id TEXT, flag INTEGER)',
  'CREATE INDEX item_warranty_assignment ON item_warranty(service_assignment_id)',

  'CREATE TABLE filter_layout_web_response(filter_group_id TEXT PRIMARY KEY, answer TEXT)',
  'CREATE TABLE filter_row_layout(filter_group_id TEXT PRIMARY KEY, fields TEXT)',
  `CREATE TABLE filter_row(filter_group_id TEXT, primary_key TEXT, position INTEGER, filter_id TEXT,
    cells TEXT, search_text TEXT, PRIMARY KEY(filter_group_id, primary_key))`,
  'CREATE INDEX filter_row_position ON filter_row(filter_group_id, position)',
  `CREATE TABLE filter_card(filter_group_id TEXT, id TEXT, primary_key TEXT, account_id TEXT, filter_id TEXT,
    heading TEXT, detail TEXT, extra_line TEXT, raw_content TEXT, position INTEGER, page INTEGER,
    is_available_offline INTEGER, PRIMARY KEY(filter_group_id, id))`,

  'CREATE TABLE calendar(id TEXT PRIMARY KEY, activity TEXT)',
  `CREATE TABLE entity_image(entity_name TEXT, id TEXT, image TEXT, image_id TEXT, PRIMARY KEY(entity_name, id))`,
  'CREATE TABLE attachment(id TEXT PRIMARY KEY, pid TEXT, filename TEXT, mimetype TEXT, uri TEXT)',
  `CREATE TABLE recent_choice(control_name TEXT, value TEXT, entry TEXT, filter_text TEXT, times INTEGER,
    chosen_at INTEGER, PRIMARY KEY(control_name, value))`,

  // The life of a pending record; `records/uploads` explains the columns.
  ...['revision', 'queued_revision', 'arrived_revision', 'is_removed'].map(
    (column) => `ALTER TABLE entity_upload ADD COLUMN ${column} INTEGER NOT NULL DEFAULT 0`,
  ),
  `ALTER TABLE entity_upload ADD COLUMN server_has_it TEXT NOT NULL DEFAULT 'YES'`,
  `UPDATE entity_upload SET revision = update_date, server_has_it = iif(status = 'CACHED_NEW', 'PERHAPS', 'YES'),
    queued_revision = iif(${statusIn(SyncStatuses.kept)}, 0, update_date)
    WHERE ${statusIn(SyncStatuses.unsent)}`,
  'CREATE TABLE revision_counter(value INTEGER NOT NULL)',
  'INSERT INTO revision_counter VALUES(0)',
  COUNT_STORED_REVISIONS,

  // The number of records in each status, so that a badge or a page count costs the same among thousands.
  'CREATE TABLE upload_count(owner TEXT, status TEXT, count INTEGER NOT NULL, PRIMARY KEY(owner, status)) WITHOUT ROWID',
  'INSERT INTO upload_count SELECT owner, status, count(*) FROM entity_upload GROUP BY owner, status',
  `CREATE TRIGGER upload_added AFTER INSERT ON entity_upload BEGIN ${count('new', 1)} END`,
  `CREATE TRIGGER upload_removed AFTER DELETE ON entity_upload BEGIN ${count('old', -1)} END`,
  `CREATE TRIGGER upload_moved AFTER UPDATE OF owner, status ON entity_upload
    BEGIN ${count('old', -1)} ${count('new', 1)} END`,

  'ALTER TABLE entity_upload ADD COLUMN is_being_queued INTEGER NOT NULL DEFAULT 0',

  'CREATE TABLE typed_entry(id TEXT, list TEXT, name TEXT, entry TEXT NOT NULL, PRIMARY KEY(id, list, name))',

  `ALTER TABLE entity_upload ADD COLUMN known_since TEXT NOT NULL DEFAULT '{}'`,
  `ALTER TABLE entity_upload ADD COLUMN sent_with TEXT NOT NULL DEFAULT '{}'`,

  // The time of the technician's last save: update_date moves with each step on the way to the office too. A revision is the
  // time of its save, or lies after it.
  `ALTER TABLE entity_upload ADD COLUMN saved_at INTEGER AS (iif(revision, min(revision, update_date), update_date))`,
  'DROP INDEX upload_date',
  'CREATE INDEX upload_saved ON entity_upload(owner, saved_at, status, entity_name, update_date)',
];

/** The tables whose content can be had again from the server. */
export const CACHES = [
  'item_warranty',
  'filter_layout_web_response',
  'filter_row_layout',
  'filter_row',
  'filter_card',
  'calendar',
  'entity_image',
  'attachment',
  'recent_choice',
];
/** The tables of what was entered beside an assignment's pending changes, each with the column that names it. */
export const ENTERED = {
  status_time: 'assignment_id',
  time_report: 'service_assignment_id',
  meter_reading: 'service_assignment_id',
};
