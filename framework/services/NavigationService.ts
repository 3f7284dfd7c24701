import { UserLocalStorage } from '../common/storage/UserLocalStorage';
import { areAuthenticatedRequestsLocked } from '../core/auth/authenticatedRequests';
import { noteOrigin } from '../core/read/answerOrigin';
import type { ReadMode } from '../core/types';
import type { ReceivedMenuEntry } from '../stores/NavigationStore';
import { isSettingsFile, isStartMenu } from './answerForms';
import { isWithoutWord } from './executor/errorText';
import { WebAPIExecutor } from './WebAPIExecutor';

/** XML in base64. */
export interface SettingsFile {
  readonly FileData: string;
}

const settingsFile = (name: string, mode: ReadMode = 'WAIT_UNLESS_KEPT'): Promise<SettingsFile> =>
  WebAPIExecutor.getRequest({
    urlResource: `/Navigation/${name}`,
    zelk: { mode, isWellFormed: isSettingsFile },
  });

/** Reads how the document server is reached. The answer holds a secret, so only the protected store keeps it. */
async function getGuvSettings(): Promise<SettingsFile> {
  const kept = UserLocalStorage.guvSettings;
  try {
    const file = await WebAPIExecutor.getRequest<SettingsFile>({
      urlResource: '/Navigation/GUVSettings',
      zelk: { mode: 'WAIT_FOR_NETWORK', persistInCache: false, isWellFormed: isSettingsFile },
    });
    if (!areAuthenticatedRequestsLocked()) await kept.set(file.FileData).catch(() => undefined); // a full device
    return file;
  } catch (error) {
    const FileData = kept.get();
    if (!FileData || !isWithoutWord(error)) throw error;
    return noteOrigin({ body: { FileData }, timestamp: '', isKept: true }).body;
  }
}

/** The start menu, and the documents in which the server keeps its settings. */
export const NavigationService = {
  getStartMenu: (
    formFactor: string,
    mode: ReadMode = 'WAIT_UNLESS_KEPT',
  ): Promise<readonly ReceivedMenuEntry[]> =>
    WebAPIExecutor.getRequest({
      urlResource: '/Navigation/StartMenu',
      data: { FormFactor: formFactor, Translate: true },
      zelk: { mode, isWellFormed: isStartMenu },
    }),
  getGuvSettings,
  getFieldServiceSettings: (mode?: ReadMode) => settingsFile('GetFieldServiceSetting/General', mode),
  getBaseDataSettings: (mode?: ReadMode) => settingsFile('BaseDataSettings', mode),

  // This app uses nothing of what follows.
  getGuvAndFsSettings: (): Promise<[documentServer: SettingsFile, fieldService: SettingsFile]> =>
    Promise.all([getGuvSettings(), NavigationService.getFieldServiceSettings()]),
};
