import type { EntityUpload } from '../records/uploads';

/** Gives the key of a change's record. A status change's entity id is the assignment's, then "_" and a time. */
export const recordKeyOf = ({ entityId }: Pick<EntityUpload, 'entityId'>): string =>
  (entityId.split('_', 1)[0] ?? '').toUpperCase();
