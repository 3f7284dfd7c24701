import type { ListDefinition } from '../../lists/ListDefinition';
import { agenda } from './agenda';
import { listsOfAssignment, timeLog } from './ofAssignment';
import { listsOfBaseData } from './ofBaseData';
import { receiving } from './receiving';

export const lists: readonly ListDefinition[] = [
  agenda,
  timeLog,
  receiving,
  ...Object.values(listsOfAssignment),
  ...Object.values(listsOfBaseData),
];
