import type { EntityRecord } from '../common/records/uploads';
import type { ReadMode } from '../core/types';
import { address } from './executor/queueWrite';
import { WebAPIExecutor } from './WebAPIExecutor';

export const CalendarService = {
  /** Records of an entity that has a place in the calendar, such as "Activity". Times in epoch ms. */
  getEntityListByDate: (
    entityName: string,
    from: number,
    to: number,
    mode?: ReadMode,
  ): Promise<readonly EntityRecord[]> =>
    WebAPIExecutor.getList({
      urlResource: address([entityName, 'GetListByDate']),
      data: { FromDate: from, ToDate: to },
      ...(mode && { zelk: { mode } }),
    }),
};
