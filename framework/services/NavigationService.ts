import type { ReadMode } from '../core/types';
import type { ReceivedMenuEntry } from '../stores/NavigationStore';
import { WebAPIExecutor } from './WebAPIExecutor';

/** XML in base64. */
export interface SettingsFile {
  readonly FileData: string;
}

const settingsFile = (name: string, mode?: ReadMode): Promise<SettingsFile> =>
  WebAPIExecutor.getRequest({ urlResource: `/Navigation/${name}`, zelk: { mode } });

/** The start menu, and the documents in which the server keeps its settings. */
export const NavigationService = {
  getStartMenu: (formFactor: string, mode?: ReadMode): Promise<readonly ReceivedMenuEntry[]> =>
    WebAPIExecutor.getRequest({
      urlResource: '/Navigation/StartMenu',
      data: { FormFactor: formFactor, Translate: true },
      zelk: { mode },
    }),
  /** How the document server is reached. */
  getGuvSettings: () => settingsFile('GUVSettings'),
  getGuvAndFsSettings: (): Promise<[documentServer: SettingsFile, fieldService: SettingsFile]> =>
    Promise.all([settingsFile('GUVSettings'), NavigationService.getFieldServiceSettings()]),
  getFieldServiceSettings: (mode?: ReadMode) => settingsFile('GetFieldServiceSetting/General', mode),
  getBaseDataSettings: () => settingsFile('BaseDataSettings'),
};
