import { DayFactsStore } from 'tavrin-common/stores/DayFactsStore';
import { text } from 'tavrin-common/ui/kit/text';
import { ask } from '../../base/dialogs/ask';
import type { Gate } from './StatusChoice';

/**
 * The office's settings say which checks a status needs, and what it sets off. While nobody knows them, the technician
 * decides whether to go on without all that.
 */
export const knownSettings: Gate = async (choice) => {
  if (!DayFactsStore.isMissing('settings') && !DayFactsStore.isMissing('features')) return choice;
  const goesOn = await ask({
    title: text('Label_Warning', 'Warning'),
    message: text(
      'MessageBox_ChangeWithoutSettings',
      'The settings of your office have not come yet. Without them there is no safety check, no time is reported by itself, and changes wait until you upload them. Change the status all the same?',
    ),
    yes: text('Flag_Yes', 'Yes'),
    no: text('Flag_No', 'No'),
  });
  return goesOn === true ? choice : undefined;
};
