import { StringUtils } from '../utils/StringUtils';
import { storedText } from './LocalStore';

const deltaUpdate = storedText('KEY_DELTA_UPDATE_SETTING_STORAGE', 'false');

/** Whether the server offers base data as differences. */
export const BaseDataLoadingLocalStorage = {
  saveDeltaUpdateSettingStorage: (value: string | boolean | null | undefined): void =>
    deltaUpdate.set(String(value ?? false)),
  retrieveDeltaUpdateSettingStorage: (): boolean => StringUtils.isTrue(deltaUpdate.get()),
};
