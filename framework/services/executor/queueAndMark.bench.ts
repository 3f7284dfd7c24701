/*
 * Measures what `queueAndMark` costs beside the bare SQL it can't do without. Both sides handle
 * the same number of changes with the same data, each in database files of its own. The bare side
 * prepares its files and returns a function for one change, which `each` repeats; the other side
 * goes through the core database, the settings and the owner, which must be set up first.
 */
import { startSqlWorker } from 'platform/sql/browser';
import { SqlDatabase } from 'platform/sql/database';
import { test } from 'vitest';
import { compare } from '../../../tools/compare';
import { SCHEMA } from '../../common/cache/cacheSchema';
import { queueAndMark } from '../../common/cache/queueAndMark';
import { WebApiModes } from '../../common/constants';
import { setOwner } from '../../core/auth/owner';
import { openCoreDatabase } from '../../core/database/database';
import { migrate } from '../../core/database/schema';
import { setEnvironment } from '../../core/environment';
import { settings } from '../../core/settings';
import { noSecrets } from '../../core/testing/noSecrets';
import { EntityService } from '../EntityService';

const CHANGES = 50;
const LINE = { Qty: 2, Description: 'Hydraulic pump replaced. '.repeat(10) };

const call = startSqlWorker();
/** Opens a file of this run's own: the browser's profile outlives it. */
const run = Date.now();
const open = (name: string) => SqlDatabase.open(call, `entrance${run}-${name}`);

let made = 0;
/**
 * The counter runs on across rounds, so no round meets an id that an earlier one has inserted.
 * `++made` is evaluated first, so both arguments carry the same number: "LINE-7" comes with 7.
 */
const each = (queueOne: (id: string, number: number) => Promise<unknown>) => async () => {
  for (let left = CHANGES; left > 0; left--) await queueOne(`LINE-${++made}`, made);
};

/** The three writes that a change needs, by hand: its record, its event, and the mark on the record. */
async function byHand() {
  const [core, cache] = [await open('bareCore'), await open('bareCache')];
  await migrate(core);
  await cache.batch(SCHEMA.map((sql) => ({ sql })));
  // The id is bound once and serves as both entity and queue id. The record starts as CACHED, and
  // the mark below moves it on.
  const record = `INSERT INTO entity_upload(owner, entity_id, queue_id, parent_queueu_id, event_id, entity_name, entity_map,
    status, error_msg, parent_status, parent_error_msg, filter_group_id, child_filter_params, link_entity_name,
    link_entity_id, link_entity_params, update_date)
    VALUES('ANNA', ?1, ?1, '', '', 'ServiceLine', ?2, 'CACHED', '', '', '', '', '{}', '', '', '{}', ?3)`;
  const event = `INSERT INTO QueueEvent(eventId, owner, queueId, dependedQueueId, type, url, createDate, postData, ajaxOptions, delta)
    VALUES(?, 'ANNA', ?, '', 'UPDATE', '/ServiceLine/Update', '', ?, '{}', '')`;
  // The number stands for the event id and the time alike: change 7 is inserted with date 7 and
  // marked with event 7 and date 8.
  const mark = `UPDATE entity_upload SET status = 'QM_SYNC_IN_PROGRESS', event_id = ?1, update_date = ?1 + 1
    WHERE owner = 'ANNA' AND entity_id = ?2`;
  return async (id: string, number: number) => {
    // The record comes first, because the mark is an UPDATE and would change nothing without its
    // row. The writes are awaited one by one, across two files.
    await cache.exec(record, [id, JSON.stringify({ ServiceLine: LINE }), number]);
    await core.exec(event, [number, id, JSON.stringify(LINE)]);
    await cache.exec(mark, [number, id]);
  };
}

test('saving, queueing and marking a change', async () => {
  // The environment has to be in place before the core database is opened, as it supplies the
  // function that opens it. With no connection, the benchmark is about local writes.
  setEnvironment({ secrets: noSecrets, openDatabase: open, connectionType: () => 'none' });
  await openCoreDatabase();
  await settings.load();
  await setOwner('ANNA', 'https://server.test');
  await compare(`saving, queueing and marking ${CHANGES} changes, in both files`, {
    limit: 2.5, // both writes of the record read it first, in a transaction
    bare: each(await byHand()),
    ours: each((entityId) =>
      queueAndMark({ entityId, entityName: 'ServiceLine', entityMap: { ServiceLine: LINE } }, (_, write) =>
        EntityService.updateToQM('ServiceLine', LINE, { ...write, mode: WebApiModes.UPDATE_WITHOUT_CACHE }),
      ),
    ),
  });
});
