import { MenuItemTypes } from '../../common/constants';
import type { ApplicationId } from '../../common/facts/application';
import type { StartMenuEntry } from '../../common/records/session';
import type { SelectedStartMenu } from '../../stores/NavigationStore';

const { shortcuts, shortcutParent, filter, calendarfilter } = MenuItemTypes;

const ICONS: Readonly<Record<string, string>> = {
  serviceorders: 'service',
  accounts: 'group-selection',
  activities: 'timesheet',
  contacts: 'contacts',
  opportunities: 'line-chart',
  projects: 'folder',
  generalobjects: 'document',
  quoteheader: 'document',
  issues: 'bubble',
  salesstatistics: 'invoice-released',
  equipment: 'equipment',
  inventory: 'inventory',
};
/** The icon of a calendar, where it is not the one that the entry names. */
const CALENDAR_ICON: Readonly<Partial<Record<ApplicationId, string>>> = { HUX: 'calendar' };
/** Menu entries whose lists are empty until the data has been loaded. */
const NEEDS_BASE_DATA: Readonly<Record<ApplicationId, readonly string[]>> = {
  VOKL: ['accounts', 'equipment', 'inventory'],
  HUX: ['equipment', 'inventory'],
};

export interface StartMenuRow {
  readonly key: string;
  readonly entry: StartMenuEntry;
  /** Shortcuts have none: they stand below the row that opens them. */
  readonly icon?: string;
  readonly needsBaseData: boolean;
}

/** The server's entries in its order; the shortcuts follow at the end while they are open. */
export function startMenuRows(
  menu: readonly StartMenuEntry[],
  application: ApplicationId,
  hasShortcuts: boolean,
  isShortcutsOpen: boolean,
): readonly StartMenuRow[] {
  const typeOf = (entry: StartMenuEntry): string => entry['@attributes'].type;
  const main = menu.filter((e) => typeOf(e) !== shortcuts && (hasShortcuts || typeOf(e) !== shortcutParent));
  const below = hasShortcuts && isShortcutsOpen ? menu.filter((e) => typeOf(e) === shortcuts) : [];
  return [...main, ...below].map((entry, index) => {
    const { type, icon, id } = entry['@attributes'];
    return {
      key: `${id} ${index}`,
      entry,
      icon: type === shortcuts ? undefined : iconOf(entry, application),
      needsBaseData: type === 'basedata' && NEEDS_BASE_DATA[application].includes(icon),
    };
  });
}

function iconOf({ '@attributes': { type, icon } }: StartMenuEntry, application: ApplicationId): string {
  const ofCalendar = type === calendarfilter ? CALENDAR_ICON[application] : undefined;
  return ofCalendar ?? ICONS[icon] ?? 'others';
}

/** Whether the home screen shows that entry already. */
export function isShown(entry: StartMenuEntry, selected: SelectedStartMenu | null): boolean {
  const { type, name, description } = entry['@attributes'];
  if (type !== selected?.type) return false;
  if (type === filter || type === calendarfilter)
    return entry.filter['@attributes'].id === selected.filterGroupId;
  return type === 'basedata' ? description === selected.description : name === selected.name;
}

/** What a tap on it does. */
export function tapOn(
  entry: StartMenuEntry,
  selected: SelectedStartMenu | null,
): 'show' | 'openAddress' | 'stay' {
  switch (entry['@attributes'].type) {
    case 'transactionmanager':
      return 'show'; // anew, with nothing left of the last look
    case filter:
    case calendarfilter:
    case 'basedata':
      return isShown(entry, selected) ? 'stay' : 'show';
    case shortcuts:
      return 'openAddress';
    default:
      return 'stay';
  }
}
