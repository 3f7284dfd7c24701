import { storedJson, storedText } from './LocalStore';

export interface Technician {
  readonly CRMUserID: string;
  readonly FirstName: string;
  readonly Surname: string;
}

const hideAllowZeroWarning = storedText('hideAllowZeroWarning', '0');

export const CRMUserLocalStorage = {
  techniciansInOwnOrgAndChildUnits: storedJson<readonly Technician[] | null>(
    'KEY_TECH_IN_OWN_ORG_AND_CHILDUNIT_STORAGE',
    null,
  ),
  isZeroWarningHidden: (): boolean => hideAllowZeroWarning.get() === '1',
  hideZeroWarning: (isHidden: boolean): void => hideAllowZeroWarning.set(isHidden ? '1' : '0'),
};
