import { carryThrough } from '../carryThrough';
import { isHandBack } from '../statusNames';
import { statusRequest } from '../statusRecords';
import type { Gate } from './StatusChoice';

/** Checks a hand-back before its reason is asked for, so that nothing is typed in vain. */
export const earlyChecks: Gate = async (choice) => {
  const request = statusRequest(choice);
  if (!isHandBack(request)) return choice;
  return (await carryThrough(request)) === 'admitted' ? { ...choice, isChecked: true } : undefined;
};
