import { DateUtils } from '../common/dates/DateUtils';
import { LoggerUtils } from '../common/device/LoggerUtils';
import { dispatch } from '../common/dispatch/CommonDispatcher';
import type { StartMenuEntry } from '../common/records/session';
import { NavigationService } from '../services/NavigationService';
import { SettingsService } from '../services/SettingsService';
import type { ReceivedMenuEntry } from '../stores/NavigationStore';
import { readPollIntervalMs, readSettingsDocument } from '../stores/settings/serverSettings';
import { applyDocumentArchiveSettings } from './navigation/documentArchiveSettings';
import { applyFieldServiceSettings, showKeptFieldServiceSettings } from './navigation/fieldServiceSettings';
import { ownShortcuts, type Shortcut, toMenuEntry } from './navigation/shortcuts';

const NO_MENU = 'No Start Menu found. Please check your role.';

const messageOf = (error: unknown): string => (error instanceof Error ? error.message : String(error));

const showMenu = (menu: readonly ReceivedMenuEntry[], outcome: { settingsError?: string } = {}): void =>
  dispatch('FETCH_START_MENU_DONE', { result: [...menu, ...ownShortcuts().get()], ...outcome });

function fetchStartMenuFailed(error: unknown): void {
  LoggerUtils.error(`fetchStartMenu ERROR: error=${messageOf(error)}`);
  dispatch('FETCH_START_MENU_FAILED', { error: messageOf(error) });
}

/** The start menu and what else the server configures. */
export const NavigationActionCreator = {
  /** With the server's settings, which count from the first screen on. Without them the menu still works. */
  async fetchStartMenu(formFactor: string): Promise<void> {
    const [menu, settings] = await Promise.allSettled([
      NavigationService.getStartMenu(formFactor),
      NavigationActionCreator.fetchGuvAndFsSettings(),
      NavigationActionCreator.fetchBaseDataSettings(),
    ]);
    if (menu.status === 'rejected') return fetchStartMenuFailed(menu.reason);
    if (!menu.value?.length) return fetchStartMenuFailed(NO_MENU);
    showMenu(menu.value, settings.status === 'rejected' ? { settingsError: messageOf(settings.reason) } : {});
  },
  /** As it was the last time, without a request. Rejects when there is none. */
  async openKeptStartMenu(formFactor: string): Promise<void> {
    const mode = 'ONLY_FROM_CACHE';
    const menu = await NavigationService.getStartMenu(formFactor, mode);
    if (!menu?.length) throw new Error(NO_MENU);
    const settings = await NavigationService.getFieldServiceSettings(mode).catch(() => undefined);
    if (settings) showKeptFieldServiceSettings(settings);
    showMenu(menu);
  },
  setSelectedMenu: (menu: StartMenuEntry): void => dispatch('SELECTED_MENU_CHANGED', { menu }),

  /** How documents are reached, and how the field service works. Rejects when one of them cannot be applied. */
  async fetchGuvAndFsSettings(): Promise<void> {
    const [documentServer, fieldService] = await NavigationService.getGuvAndFsSettings();
    const applied = await Promise.allSettled([
      applyFieldServiceSettings(fieldService),
      applyDocumentArchiveSettings(documentServer),
    ]);
    const failed = applied.find((one) => one.status === 'rejected');
    if (!failed) return;
    LoggerUtils.logZelkError('[NavigationActionCreator - fetchGuvAndFsSettings]', failed.reason);
    throw failed.reason;
  },
  /** How often the server is asked what became of a change. Without an answer that stays as it is. */
  async fetchBaseDataSettings(): Promise<void> {
    try {
      const { FileData } = await NavigationService.getBaseDataSettings();
      if (!FileData) return;
      const document = readSettingsDocument(FileData, 'offlinebasedatasettings');
      await SettingsService.setTransactionPollingRetryInterval(readPollIntervalMs(document));
    } catch (error) {
      LoggerUtils.logZelkError('[NavigationActionCreator - fetchBaseDataSettings]', error);
    }
  },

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
};
