import { MenuItemTypes } from '../../common/constants';
import type { StartMenuEntry } from '../../common/records/session';
import { LocalStore, type Stored, storedJson } from '../../common/storage/LocalStore';
import { zelk } from '../../core/zelk';

const PREFIX = 'KEY_MENU_SHORTCUTS_';

/** Entries that the signed-in user has added to the start menu. Each user has their own. */
export const ownShortcuts = (): Stored<readonly StartMenuEntry[]> =>
  storedJson<readonly StartMenuEntry[]>(PREFIX + zelk.auth.currentOwner(), []);

/** The storage keys of the shortcuts of all users of this device. */
export const shortcutKeys = (): readonly string[] => LocalStore.keys(PREFIX);

export interface Shortcut {
  readonly id: string;
  readonly name: string;
  /** A web address. */
  readonly path: string;
}

export const toMenuEntry = ({ id, name, path }: Shortcut): StartMenuEntry => ({
  '@attributes': {
    id,
    name,
    type: MenuItemTypes.shortcuts,
    description: '',
    hotkey: '',
    icon: '',
    stringgenericid: '',
    isUserCreatedShortcut: true,
  },
  filter: { '@attributes': { id: '', maintableid: '', maintablename: '' } },
  dir: { '@attributes': { path } },
});
