import { appDoes } from '../facts/application';
import type { DialogTriggeredMap } from '../records/dialogs';
import { StringUtils } from '../utils/StringUtils';
import * as listEditRules from './listEditRules';
import * as materialRules from './materialRules';
import { checkPrintableDocuments } from './printableDocuments';
import * as submitRules from './submitRules';

/** A text that explains a code needs the code. */
const TEXT_OF_CODE: Readonly<Record<string, string>> = {
  'ServiceAssignment.ServiceErrorSymptomCODE': 'ServiceAssignment.ServiceErrorSymptomText',
  'ServiceAssignment.ServiceErrorCauseCODE': 'ServiceAssignment.ServiceErrorCauseText',
  'ServiceAssignment.ServiceActionCODE': 'ServiceAssignment.ServiceActionText',
};

export const VoklValidation = {
  ...materialRules,
  ...listEditRules,
  ...submitRules,
  validateDecimalPlaceAndReturnBoolean: submitRules.validateDecimalPlace,

  /** Changes the map given. */
  checkLinkedMandatoryFields<T extends DialogTriggeredMap | null>(
    map: T,
    changes: Readonly<Record<string, unknown>> | null | undefined,
  ): T {
    for (const entry of appDoes('linksErrorCodes') ? (map?.column ?? []) : []) {
      const text = TEXT_OF_CODE[entry.name];
      if (text && !StringUtils.isNullOrEmptyOrNULLString(changes?.[text])) entry.mandatory = true;
    }
    return map;
  },

  /** Every status that may follow is offered; what stands against it is said when it is chosen. */
  isNextStatusAllowed: (_statusName: string, _elementSyncStatus?: string | null): boolean => true,

  // This app uses nothing of what follows.
  checkPrintableDocuments,
};
