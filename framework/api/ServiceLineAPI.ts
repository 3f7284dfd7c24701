import { LocalCache } from '../common/cache/LocalCache';
import * as itemWarranty from './lines/itemWarranty';
import * as newLine from './lines/newLine';
import {
  entityRemove,
  entityRemoveInTvrCore,
  prepareServiceLineEntities,
  saveEntity,
  saveEntityBeforeValidation,
  updateEntity,
} from './lines/sendLine';
import * as unreportedLines from './lines/unreportedLines';

/** The material, cost, labour and travel lines of an assignment. The rules stand in `lines/`. */
export const ServiceLineAPI = {
  ...newLine,
  updateEntity,
  saveEntity,
  entityRemove,
  entityRemoveInTvrCore,
  ...unreportedLines,
  ...itemWarranty,

  // This app uses nothing of what follows.

  /** Keeps a change on the device until a sync point sends it. */
  saveToEntityCache: LocalCache.upsertEntityAndMergeEntityMap,
  prepareServiceLineEntities,
  saveEntityBeforeValidation,
};
