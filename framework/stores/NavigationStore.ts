/*
 * Keeps the start menu and the entry chosen from it, and tells listeners when either changes.
 * Entries from the server are completed before they are stored, so that readers can use `filter`
 * and `dir` without checking for them. Changes to shortcuts build a new array from the current one
 * and take the same path as a fetched menu: store, then emit. The start of a prefetch resets both
 * the menu and the selection.
 */
import { MenuItemTypes } from '../common/constants';
import type { StartMenuEntry } from '../common/records/session';
import { type ActionHandlers, Store } from './Store';

/** A menu entry as the server sends it: entries that open no list have no filter, and only shortcuts have an address. */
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
  /** Names the browse screen, when the type is "basedata". */
  readonly description: string;
  readonly filterGroupId: string;
  readonly mainTableId: string;
  readonly mainTableName: string;
}

/**
 * One object stands in for every missing filter, so writing into the filter of one such entry
 * would change the others too. The same holds for `NO_ADDRESS`.
 */
const NO_FILTER = { '@attributes': { id: '', maintableid: '', maintablename: '' } };
const NO_ADDRESS = { '@attributes': { path: '' } };
const idOf = (entry: StartMenuEntry): string => entry['@attributes'].id;

interface Events {
  /**
   * Carries the `settingsError` of a fetch; undefined after a fetch without one and after a change
   * to the shortcuts.
   */
  START_MENU_DATA_RECEIVED: string | undefined;
  START_MENU_DATA_FAILED: unknown;
  SELECTED_MENU_CHANGED: undefined;
}

type Unheard = 'START_MENU_DATA_FAILED' | 'START_MENU_DATA_RECEIVED';

class Navigation extends Store<Events, Unheard> {
  readonly #state = this.hold(() => ({
    menu: [] as readonly StartMenuEntry[],
    selected: null as SelectedStartMenu | null,
  }));

  getStartMenu(): readonly StartMenuEntry[] {
    return this.#state.menu;
  }
  /** Gives the first entry of a type. */
  findEntry(type: string): StartMenuEntry | undefined {
    return this.#state.menu.find((entry) => entry['@attributes'].type === type);
  }
  getHasCalendarFilter(): boolean {
    return Boolean(this.findEntry(MenuItemTypes.calendarfilter));
  }
  getSelectedStartMenu(): SelectedStartMenu | null {
    return this.#state.selected;
  }
  /**
   * Copies the fields into a flat object, so a later edit of the same entry in the menu does not
   * reach the selection. It emits no `SELECTED_MENU_CHANGED` itself; the handler of that action
   * does so afterwards. The entry must have a filter, which `FETCH_START_MENU_DONE` sees to.
   */
  setSelectedStartMenu({ '@attributes': { type, name, description }, filter }: StartMenuEntry): void {
    const { id, maintableid, maintablename } = filter['@attributes'];
    this.#state.set({
      selected: {
        type,
        name,
        description,
        filterGroupId: id,
        mainTableId: maintableid,
        mainTableName: maintablename,
      },
    });
  }
  clearAll(): void {
    this.#state.reset();
  }

  protected override readonly handlers: ActionHandlers = {
    PREFETCH_STARTED: () => this.clearAll(),
    // Fills in only what is null or undefined: an entry with a filter but no `dir` keeps its
    // filter and gets the path ''.
    FETCH_START_MENU_DONE: ({ result, settingsError }) =>
      this.#setMenu(
        result.map((entry) => ({
          ...entry,
          filter: entry.filter ?? NO_FILTER,
          dir: entry.dir ?? NO_ADDRESS,
        })),
        settingsError,
      ),
    FETCH_START_MENU_FAILED: ({ error }) => this.emit('START_MENU_DATA_FAILED', error),
    SELECTED_MENU_CHANGED: ({ menu }) => {
      this.setSelectedStartMenu(menu);
      this.emit('SELECTED_MENU_CHANGED');
    },
    // Appends without comparing ids, so an entry whose id is already there stands beside the older
    // one.
    ADD_NEW_SHORTCUT_MENU: (added) => this.#setMenu([...this.#state.menu, added]),
    // The edited entry takes the place of the old one, which keeps the order. An unknown id
    // changes no entry, but listeners are still told.
    EDIT_SHORTCUT_MENU: (edited) =>
      this.#setMenu(this.#state.menu.map((entry) => (idOf(entry) === idOf(edited) ? edited : entry))),
    DELETE_SHORTCUT_MENU: ({ id }) => this.#setMenu(this.#state.menu.filter((entry) => idOf(entry) !== id)),
  };

  /**
   * Stores before it emits, so a listener that calls `getStartMenu` gets the new menu. Callers
   * that change shortcuts pass no error, so their event does not repeat that of an earlier fetch.
   */
  #setMenu(menu: readonly StartMenuEntry[], settingsError?: string): void {
    this.#state.set({ menu });
    this.emit('START_MENU_DATA_RECEIVED', settingsError);
  }
}
export const NavigationStore = new Navigation();
