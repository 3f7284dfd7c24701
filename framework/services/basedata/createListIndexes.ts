import { LIST_INDEXES } from '../../stores/basedata/listQueries';
import { BaseDataDbService } from './BaseDataDbService';

/** Gives newly loaded tables the indexes of the browse screens. It never fails: without them the lists are only slow. */
export async function createListIndexes(): Promise<void> {
  const areThere = await Promise.all(
    LIST_INDEXES.map(({ tableName }) => BaseDataDbService.isTableExist(tableName).catch(() => false)),
  );
  await BaseDataDbService.createMultipleIndices(LIST_INDEXES.filter((_, place) => areThere[place]));
}
