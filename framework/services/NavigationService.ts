import type { ReceivedMenuEntry } from '../stores/NavigationStore';
import { WebAPIExecutor } from './WebAPIExecutor';

/** XML in base64. */
export interface SettingsFile {
  readonly FileData: string;
}

const settingsFile = (name: string): Promise<SettingsFile> =>
  WebAPIExecutor.getRequest({ urlResource: `/Navigation/${name}` });

/** The start menu, and the documents in which the server keeps its settings. */
export const NavigationService = {
  getStartMenu: (formFactor: string): Promise<readonly ReceivedMenuEntry[]> =>
    WebAPIExecutor.getRequest({
      urlResource: '/Navigation/StartMenu',
      data: { FormFactor: formFactor, Translate: true },
    }),
  /** How the document server is reached. */
  getGuvSettings: () => settingsFile('GUVSettings'),
  getGuvAndFsSettings: (): Promise<[documentServer: SettingsFile, fieldService: SettingsFile]> =>
    Promise.all([settingsFile('GUVSettings'), settingsFile('GetFieldServiceSetting/General')]),
  getBaseDataSettings: () => settingsFile('BaseDataSettings'),
};
