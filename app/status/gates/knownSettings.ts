import { DayFactsStore } from 'tavrin-common/stores/DayFactsStore';
import { text } from 'tavrin-common/ui/kit/text';
import { askWithoutSettings } from '../../base/dialogs/askWithoutSettings';
import type { Gate } from './StatusChoice';

/**
 * The office's settings say which checks a status needs, and what it sets off. While nobody knows them, the technician
 * decides whether to go on without all that.
 */
export const knownSettings: Gate = async (choice) => {
  if (!DayFactsStore.lacksSettings()) return choice;
  const goesOn = await askWithoutSettings(text('Flag_Yes', 'Yes'), text('Flag_No', 'No'));
  return goesOn === true ? choice : undefined;
};
