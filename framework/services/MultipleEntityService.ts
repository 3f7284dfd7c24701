import type { EntityListItem } from '../common/records/uploads';
import { isTemplateList } from './answerForms';
import { address, type EntityWrite, isSave, type Query, queueWrite } from './executor/queueWrite';
import { WebAPIExecutor } from './WebAPIExecutor';

/** Records that belong together, such as a service line and its address, in one request. */
export const MultipleEntityService = {
  /** Gives empty records to fill in. */
  create: (
    entityName: string,
    query: Query = {},
    path: readonly string[] = [],
  ): Promise<readonly EntityListItem[]> =>
    WebAPIExecutor.getRequest({
      urlResource: address([entityName, 'CreateMultiple', ...path], query),
      zelk: { mode: 'KEPT_FIRST', isWellFormed: isTemplateList },
    }),

  /** Gives the id of the queued event. */
  updateToQM: (entityName: string, list: readonly EntityListItem[], write: EntityWrite): Promise<string> =>
    queueWrite([entityName, isSave(write.mode) ? 'SaveMultiple' : 'UpdateMultiple'], list, write),
};
