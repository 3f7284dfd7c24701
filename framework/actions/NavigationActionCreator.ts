import { DateUtils } from '../common/dates/DateUtils';
import { dispatch } from '../common/dispatch/CommonDispatcher';
import type { StartMenuEntry } from '../common/records/session';
import { RequestError } from '../core/errors';
import { messageOf } from '../core/messageOf';
import { originOf } from '../core/read/answerOrigin';
import type { ReadMode } from '../core/types';
import { NavigationService, type SettingsFile } from '../services/NavigationService';
import { SettingsService } from '../services/SettingsService';
import type { ReceivedMenuEntry } from '../stores/NavigationStore';
import { getSyncPoints, readPollIntervalMs, readSettingsDocument } from '../stores/settings/serverSettings';
import { announce, type Outcome, resultOf } from './announce';
import { announceFact, factIsNotRead, factIsRead } from './announceFact';
import { processGuvSettings, storeDocumentServer } from './navigation/documentArchiveSettings';
import { processFsSettings, showKeptFieldServiceSettings } from './navigation/fieldServiceSettings';
import { ownShortcuts, type Shortcut, toMenuEntry } from './navigation/shortcuts';

const NAME = 'NavigationActionCreator';
const NO_MENU = 'No Start Menu found. Please check your role.';
const NOT_FOUND = 404;

interface StartMenu {
  readonly menu: readonly ReceivedMenuEntry[];
  /** Why the server's settings could not be applied. */
  readonly settingsError?: string;
}

function showMenu({ menu, settingsError }: StartMenu): void {
  dispatch('FETCH_START_MENU_DONE', { result: [...menu, ...ownShortcuts().get()], settingsError });
  factIsRead('menu', menu);
}

/** Reads the menu. An empty one from the server is refused in its name: this user's role has none. */
async function readMenu(formFactor: string, mode?: ReadMode): Promise<StartMenu['menu']> {
  const menu = await NavigationService.getStartMenu(formFactor, mode);
  if (!menu?.length) throw new RequestError(NO_MENU, originOf(menu) === 'KEPT' ? undefined : NOT_FOUND);
  return menu;
}

async function fetchMenuAndSettings(formFactor: string): Promise<StartMenu> {
  const menu = readMenu(formFactor);
  const settings = NavigationActionCreator.fetchGuvAndFsSettings();
  // Waits for all three loads, so that none is left running when the menu has failed.
  await Promise.allSettled([menu, settings, NavigationActionCreator.fetchBaseDataSettings()]);
  const applied = await settings;
  return { menu: await menu, settingsError: applied.ok ? undefined : messageOf(applied.error) };
}

async function readKeptMenu(formFactor: string): Promise<StartMenu> {
  const mode = 'ONLY_FROM_CACHE';
  const [menu] = await Promise.all([
    readMenu(formFactor, mode),
    NavigationActionCreator.fetchFieldServiceSettings(mode),
  ]);
  return { menu };
}

const readDocumentSettings = (): Promise<Outcome<SettingsFile>> =>
  announceFact('documents', NavigationService.getGuvSettings);

async function applyGuvAndFsSettings(): Promise<void> {
  const steps = [
    NavigationActionCreator.fetchFieldServiceSettings().then(resultOf),
    readDocumentSettings().then((read) => processGuvSettings(resultOf(read).FileData)),
  ];
  await Promise.allSettled(steps); // one failure does not cut the other step short
  await Promise.all(steps);
}

async function processBaseDataSettings(fileData: string): Promise<void> {
  const document = readSettingsDocument(fileData, 'offlinebasedatasettings');
  await SettingsService.setTransactionPollingRetryInterval(readPollIntervalMs(document));
}

const fetchStartMenuFailed = (error: unknown): void =>
  dispatch('FETCH_START_MENU_FAILED', { error: messageOf(error) });

/** The start menu and what else the server configures. */
export const NavigationActionCreator = {
  /** Fetches the menu with the server's settings, which count from the first screen on. It works without them too. */
  fetchStartMenu: (formFactor: string): Promise<Outcome<StartMenu>> =>
    announce(
      `${NAME} - fetchStartMenu`,
      () => fetchMenuAndSettings(formFactor),
      showMenu,
      (error) => {
        factIsNotRead('menu', error);
        fetchStartMenuFailed(error);
      },
    ),
  /** Asks for the menu alone. Without an answer the one that is shown stays. */
  fetchMenu: (formFactor: string, mode?: ReadMode): Promise<Outcome<StartMenu>> =>
    announce(
      `${NAME} - fetchMenu`,
      async () => ({ menu: await readMenu(formFactor, mode) }),
      showMenu,
      (error) => factIsNotRead('menu', error),
    ),
  /** Shows the menu as it was the last time, without a request. Fails when there is none. */
  openKeptStartMenu: (formFactor: string): Promise<Outcome<StartMenu>> =>
    announce(`${NAME} - openKeptStartMenu`, () => readKeptMenu(formFactor), showMenu),
  setSelectedMenu: (menu: StartMenuEntry): void => dispatch('SELECTED_MENU_CHANGED', { menu }),

  /** Applies how the field service works. An office may have no such document: then nothing changes. */
  fetchFieldServiceSettings: (mode?: ReadMode): Promise<Outcome<SettingsFile>> =>
    announceFact('settings', async () => {
      const file = await NavigationService.getFieldServiceSettings(mode);
      const apply = mode === 'ONLY_FROM_CACHE' ? showKeptFieldServiceSettings : processFsSettings;
      if (file.FileData) await apply(file);
      return file;
    }),
  /** Finds out where the document server is. The login there waits until it is needed: the technician is at work. */
  findDocumentServer: async (): Promise<Outcome<SettingsFile>> => {
    const read = await readDocumentSettings();
    if (read.ok)
      await announce(`${NAME} - findDocumentServer`, () => storeDocumentServer(read.result.FileData));
    return read;
  },
  /** Applies how documents are reached and how the field service works. Fails when either cannot be applied. */
  fetchGuvAndFsSettings: (): Promise<Outcome> =>
    announce(
      `${NAME} - fetchGuvAndFsSettings`,
      applyGuvAndFsSettings,
      () => dispatch('FETCH_GUV_AND_FS_SETTINGS_DONE'),
      (error) => dispatch('FETCH_GUV_AND_FS_SETTINGS_FAILED', { error }),
    ),
  /** Applies how often the server is asked what became of a change. Without an answer that stays as it is. */
  fetchBaseDataSettings: (mode?: ReadMode): Promise<Outcome<SettingsFile>> =>
    announceFact('polling', async () => {
      const file = await NavigationService.getBaseDataSettings(mode);
      if (file.FileData) await processBaseDataSettings(file.FileData);
      return file;
    }),

  // The user's own entries outlive the next download of the menu.
  addNewShortcutMenu(shortcut: Omit<Shortcut, 'id'>): void {
    const added = toMenuEntry({ ...shortcut, id: String(DateUtils.nowToEpochTime()) });
    ownShortcuts().set([...ownShortcuts().get(), added]);
    dispatch('ADD_NEW_SHORTCUT_MENU', added);
  },
  editShortcutMenu(shortcut: Shortcut): void {
    const edited = toMenuEntry(shortcut);
    const entries = ownShortcuts().get();
    ownShortcuts().set(entries.map((entry) => (entry['@attributes'].id === shortcut.id ? edited : entry)));
    dispatch('EDIT_SHORTCUT_MENU', edited);
  },
  deleteShortcutMenu(id: string): void {
    const entries = ownShortcuts().get();
    ownShortcuts().set(entries.filter((entry) => entry['@attributes'].id !== id));
    dispatch('DELETE_SHORTCUT_MENU', { id });
  },

  // This app uses nothing of what follows.
  fetchStartMenuFailed,

  /** Fetches the document server's settings without decoding or applying them. */
  fetchGuvSettings: () =>
    announce(
      `${NAME} - fetchGuvSettings`,
      NavigationService.getGuvSettings,
      (result) => dispatch('FETCH_GUV_SETTINGS_DONE', { result }),
      (error) => dispatch('FETCH_GUV_SETTINGS_FAILED', { error }),
    ),

  // These apply a document that is at hand. They reject when it cannot be read or applied.
  processGuvSettings,
  processFsSettings,
  processBaseDataSettings,
  getSyncPoints,
};
