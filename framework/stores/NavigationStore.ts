import { keySet, MenuItemTypes } from '../common/constants';
import type { StartMenuEntry } from '../common/records/session';
import type { ActionHandlers } from './handlers';
import { Store } from './Store';

/** As the server sends it: entries that open no list have no filter, and only shortcuts have an address. */
export type ReceivedMenuEntry = Pick<StartMenuEntry, '@attributes'> & Partial<StartMenuEntry>;

declare module '../common/dispatch/ActionData' {
  interface ActionData {
    /** `settingsError`: the menu is there, but the document server could not be reached. */
    FETCH_START_MENU_DONE: { result: readonly ReceivedMenuEntry[]; settingsError?: string };
    FETCH_START_MENU_FAILED: { error: unknown };
    SELECTED_MENU_CHANGED: { menu: StartMenuEntry };
    ADD_NEW_SHORTCUT_MENU: StartMenuEntry;
    EDIT_SHORTCUT_MENU: StartMenuEntry;
    DELETE_SHORTCUT_MENU: { id: string };
  }
}

export interface SelectedStartMenu {
  /** "calendarfilter", "filter", "basedata", "transactionmanager" ... */
  readonly type: string;
  readonly name: string;
  /** Of "basedata": which of the browse screens. */
  readonly description: string;
  readonly filterGroupId: string;
  readonly mainTableId: string;
  readonly mainTableName: string;
}

const NO_FILTER = { '@attributes': { id: '', maintableid: '', maintablename: '' } };
const NO_ADDRESS = { '@attributes': { path: '' } };
const idOf = (entry: StartMenuEntry): string => entry['@attributes'].id;

class Navigation extends Store {
  readonly events = keySet('START_MENU_DATA_RECEIVED', 'START_MENU_DATA_FAILED', 'SELECTED_MENU_CHANGED');
  #menu: readonly StartMenuEntry[] = [];
  #selected: SelectedStartMenu | null = null;

  getStartMenu(): readonly StartMenuEntry[] {
    return this.#menu;
  }
  getHasCalendarFilter(): boolean {
    return this.#menu.some((entry) => entry['@attributes'].type === MenuItemTypes.calendarfilter);
  }
  getSelectedStartMenu(): SelectedStartMenu | null {
    return this.#selected;
  }
  setSelectedStartMenu({ '@attributes': { type, name, description }, filter }: StartMenuEntry): void {
    const { id, maintableid, maintablename } = filter['@attributes'];
    this.#selected = {
      type,
      name,
      description,
      filterGroupId: id,
      mainTableId: maintableid,
      mainTableName: maintablename,
    };
  }
  clearAll(): void {
    this.#menu = [];
    this.#selected = null;
  }

  protected override readonly handlers: ActionHandlers = {
    FETCH_START_MENU_DONE: ({ result, settingsError }) =>
      this.#setMenu(
        result.map((entry) => ({
          ...entry,
          filter: entry.filter ?? NO_FILTER,
          dir: entry.dir ?? NO_ADDRESS,
        })),
        settingsError,
      ),
    FETCH_START_MENU_FAILED: ({ error }) => this.emit(this.events.START_MENU_DATA_FAILED, error),
    SELECTED_MENU_CHANGED: ({ menu }) => {
      this.setSelectedStartMenu(menu);
      this.emit(this.events.SELECTED_MENU_CHANGED);
    },
    ADD_NEW_SHORTCUT_MENU: (added) => this.#setMenu([...this.#menu, added]),
    EDIT_SHORTCUT_MENU: (edited) =>
      this.#setMenu(this.#menu.map((entry) => (idOf(entry) === idOf(edited) ? edited : entry))),
    DELETE_SHORTCUT_MENU: ({ id }) => this.#setMenu(this.#menu.filter((entry) => idOf(entry) !== id)),
  };

  #setMenu(menu: readonly StartMenuEntry[], ...details: unknown[]): void {
    this.#menu = menu;
    this.emit(this.events.START_MENU_DATA_RECEIVED, ...details);
  }
}
export const NavigationStore = new Navigation();
