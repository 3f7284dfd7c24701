import { assetTag } from './assetTag';
import { changeTime } from './changeTime';
import { confirmation } from './confirmation';
import { earlyChecks } from './earlyChecks';
import { knownSettings } from './knownSettings';
import { nothingTyped } from './nothingTyped';
import { othersStopped, parallelOperations } from './parallelOperations';
import { requiredSignatures } from './requiredSignatures';
import type { Gate } from './StatusChoice';
import { safetyCheck } from './safetyCheck';

/** The gates before a status change. Each decides for itself whether the chosen status concerns it. */
const GATES: readonly Gate[] = [
  nothingTyped, // WorkCompleted, WorkApprovedByCustomer, Rejected, ToBeReassigned
  knownSettings, // all others go by them
  parallelOperations, // WorkStarted, TravelStarted: is other work running?
  requiredSignatures, // WorkApprovedByCustomer
  earlyChecks, // Rejected, ToBeReassigned
  assetTag, // WorkStarted: the right equipment,
  safetyCheck, // in a safe place
  changeTime, // not for the four that are always confirmed
  confirmation, // Deferred, Rejected, ToBeReassigned, Reset; going back with open labour time
  othersStopped, // WorkStarted, TravelStarted
];

/** Takes a chosen status through all gates in their order. */
export const passGates: Gate = async (chosen) => {
  let choice = chosen;
  for (const gate of GATES) {
    const passed = await gate(choice);
    if (!passed) return undefined;
    choice = passed;
  }
  return choice;
};
