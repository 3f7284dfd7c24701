/*
 * Sends, updates and removes a record by its name and id alone, and serves as the base that kindOf
 * lays a described kind over, filling in what that kind leaves out.
 */
import { removeRecord } from '../../../common/cache/removeRecord';
import type { EntityUpload } from '../../../common/records/uploads';
import { EntityService } from '../../../services/EntityService';
import { EntityAPI } from '../../EntityAPI';
import { type Change, type Kind, mainRecord } from './Kind';

/** A record whose kind is not described: its main table alone is sent. */
export const anyRecord = {
  async send(change: Change): Promise<void> {
    // Called for its check only: it throws before a change without its main record is queued.
    mainRecord(change);
    await EntityAPI.updateEntityMainOnly(change);
  },
  update: (change: EntityUpload) => EntityAPI.updateEntityMainOnly(change),
  remove: (change: Change) =>
    removeRecord(change, ({ entityName, entityId }, write) =>
      EntityService.remove(entityName, entityId, write),
    ),
} satisfies Kind;
