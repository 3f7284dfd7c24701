import { DayFactsStore } from 'tavrin-common/stores/DayFactsStore';
import { askWithoutSettings } from '../../base/dialogs/askWithoutSettings';
import { yesOrNo } from '../../base/dialogs/yesOrNo';
import type { Gate } from './StatusChoice';

/**
 * The office's settings say which checks a status needs, and what it sets off. While nobody knows them, the technician
 * decides whether to go on without all that.
 */
export const knownSettings: Gate = async (choice) => {
  if (!DayFactsStore.lacksSettings()) return choice;
  const { yes, no } = yesOrNo();
  const goesOn = await askWithoutSettings(yes, no, choice.assignment.description);
  return goesOn === true ? choice : undefined;
};
