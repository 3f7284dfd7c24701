import type { EntityRecord } from '../common/records/uploads';
import { address } from './executor/queueWrite';
import { WebAPIExecutor } from './WebAPIExecutor';

export const CodeGroupService = {
  /** The codes of a group, by its id or name. */
  getCodeGroup: (codeGroupId: string): Promise<readonly EntityRecord[]> =>
    WebAPIExecutor.getList({ urlResource: address(['Code', codeGroupId]) }),
};
