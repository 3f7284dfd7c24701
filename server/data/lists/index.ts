import type { ListDefinition } from '../../lists/ListDefinition';
import { agenda } from './agenda';
import { listsOfAssignment, timeLog } from './ofAssignment';
import { listsOfBaseData } from './ofBaseData';

export const lists: readonly ListDefinition[] = [
  agenda,
  timeLog,
  ...Object.values(listsOfAssignment),
  ...Object.values(listsOfBaseData),
];
