/*
 * Draws the start menu and the sign-out question and keeps a valid entry selected for the home
 * screen. Rows come from startMenuRows; a tap on one goes through pick, which closes the menu, to
 * follow, where tapOn decides whether to show the entry, open its address or do nothing. The
 * parent owns whether menu and question are shown. The checked sync status and the opened
 * shortcuts are kept in StartMenu, above the part that unmounts on closing, and the selection
 * lives in NavigationStore.
 */
import './StartMenu.css';
import { useEffect, useState } from 'react';
import { NavigationActionCreator } from '../../actions/NavigationActionCreator';
import { FeatureConstants, MenuItemTypes } from '../../common/constants';
import { LoggerUtils } from '../../common/device/LoggerUtils';
import { appDoes, application } from '../../common/facts/application';
import { IsFeatureEnabled } from '../../common/facts/features';
import type { StartMenuEntry } from '../../common/records/session';
import { OfflineSyncStatus } from '../../common/utils/OfflineSyncStatus';
import { NavigationStore } from '../../stores/NavigationStore';
import { SigninStore } from '../../stores/SigninStore';
import { ViewTransactionStore } from '../../stores/ViewTransactionStore';
import { openLink } from '../kit/device';
import { isTicked } from '../kit/fields/tickedValue';
import { useStore } from '../kit/follow';
import { ToastActionCreator } from '../kit/notices/ToastActionCreator';
import { text } from '../kit/text';
import { AccordionHeader } from './AccordionHeader';
import { MenuSignOutPanel, SignOutQuestion } from './MenuSignOutPanel';
import { MenuUserPanel } from './MenuUserPanel';
import { RowList } from './RowList';
import { ShortcutPopup } from './ShortcutPopup';
import { SlidingMenu } from './SlidingMenu';
import { isShown, startMenuRows, tapOn } from './startMenuRows';
import { followSyncStatus } from './syncStatus';

export interface StartMenuProps {
  isOpen: boolean;
  onOpenChange: (isOpen: boolean) => void;
  /** The home screen still loads: a tap on a row only closes the menu. */
  isScreenLoading?: boolean;
  /** One of `OfflineSyncStatus`. */
  syncStatus?: string;
  /** Whether the sign-out question shows, which it may while the menu is closed: the device's back button asks it too. */
  showSignOutPopup: boolean;
  /**
   * Gets the wanted state, true to ask and false to close; it is not a flip of the present one.
   */
  toggleSignOutPopup: (isShown: boolean) => void;
  signOutDone?: () => void;
}

/** The selected entry may be gone from a newer menu. */
function selectEntry(): void {
  const menu = NavigationStore.getStartMenu();
  const name = NavigationStore.getSelectedStartMenu()?.name;
  // Matched by name, with the first entry as the fallback. A found entry is set again too, so the
  // selection takes its values from the present menu; an empty menu leaves the selection alone.
  const entry = menu.find((one) => one['@attributes'].name === name) ?? menu[0];
  if (entry) NavigationStore.setSelectedStartMenu(entry);
}

function openShortcut({ dir }: StartMenuEntry): void {
  try {
    // Whatever openLink throws ends here: the log gets the error and the user a toast, and the
    // menu keeps working.
    openLink(dir['@attributes'].path);
  } catch (error) {
    LoggerUtils.error(`[StartMenu] ${error}`);
    ToastActionCreator.displayToast(
      text('MessageBox_AddressNotOpened', 'This address cannot be opened.'),
      undefined,
      'error',
    );
  }
}

function follow(entry: StartMenuEntry): void {
  // Judged against the selection at the moment of the tap, so a list that is already shown is not
  // selected a second time.
  const tap = tapOn(entry, NavigationStore.getSelectedStartMenu());
  if (tap === 'openAddress') openShortcut(entry);
  if (tap !== 'show') return;
  // Transactions count as "show" even when they are the current entry. The store is emptied before
  // the selection is set, so that whoever reacts to the selection finds nothing old.
  if (entry['@attributes'].type === 'transactionmanager') ViewTransactionStore.clearViewTransactionStore();
  NavigationActionCreator.setSelectedMenu(entry);
}

/** The menu of the home screen. It also chooses what that shows first. */
export function StartMenu(props: StartMenuProps) {
  const { isOpen, onOpenChange, isScreenLoading = false, syncStatus = '', toggleSignOutPopup } = props;
  // What followSyncStatus lets through, which can differ from the prop: a reported success may
  // stand here as ongoing until the device confirms it. Rows and sign-out panel read this one, so
  // they agree.
  const [checkedStatus, setCheckedStatus] = useState('');
  // Kept here and not in MenuRows, which unmounts with the menu; opened shortcuts are therefore
  // still open next time.
  const [isShortcutsOpen, setIsShortcutsOpen] = useState(false);
  const close = (): void => onOpenChange(false);

  // Runs once after mounting, whether or not the menu is open, because the home screen needs an
  // entry even if nobody opens the menu.
  useEffect(selectEntry, []);
  // The returned function becomes the cleanup: closing the menu or a new status ends the old
  // following, and an answer that comes late is dropped. A closed menu asks for nothing.
  useEffect(
    () => (isOpen ? followSyncStatus(syncStatus, setCheckedStatus) : undefined),
    [isOpen, syncStatus],
  );

  return (
    <>
      {isOpen && (
        <SlidingMenu
          label={text('Label_StartMenu', 'Start menu')}
          className="application-menu start-menu"
          onClose={close}
        >
          <MenuUserPanel />
          <MenuRows
            isScreenLoading={isScreenLoading}
            isSyncing={checkedStatus === OfflineSyncStatus.ongoing}
            isShortcutsOpen={isShortcutsOpen}
            onShortcutsToggle={() => setIsShortcutsOpen(!isShortcutsOpen)}
            onPicked={close}
          />
          <MenuSignOutPanel syncStatus={checkedStatus} onSignOut={() => toggleSignOutPopup(true)} />
        </SlidingMenu>
      )}
      {props.showSignOutPopup && (
        <SignOutQuestion onClose={() => toggleSignOutPopup(false)} signOutDone={props.signOutDone} />
      )}
    </>
  );
}

interface MenuRowsProps {
  isScreenLoading: boolean;
  /**
   * Marks the rows that need base data as busy; the others stay as they are.
   */
  isSyncing: boolean;
  isShortcutsOpen: boolean;
  onShortcutsToggle: () => void;
  /**
   * Called before the entry is followed, and also when following it does nothing.
   */
  onPicked: () => void;
}
function MenuRows(props: MenuRowsProps) {
  const { isScreenLoading, isShortcutsOpen } = props;
  const menu = useStore(NavigationStore, (store) => store.getStartMenu());
  // Read while rendering. A pick closes the menu, so the next opening mounts the rows anew and
  // marks the new entry.
  const selected = NavigationStore.getSelectedStartMenu();
  // The application and the feature must both allow shortcuts; if either does not, the row that
  // opens them is left out as well.
  const hasShortcuts = appDoes('hasShortcuts') && IsFeatureEnabled(FeatureConstants.NewShortcutsMenu);

  function pick(entry: StartMenuEntry): void {
    // Closing comes first and without a condition, so a tap during loading or on the current entry
    // still gets the menu out of the way.
    props.onPicked();
    if (!isScreenLoading) follow(entry);
  }
  return (
    <RowList className="menu-list">
      {startMenuRows(menu, application.id, hasShortcuts, isShortcutsOpen).map(
        ({ key, entry, icon, needsBaseData }) => {
          const { type, name } = entry['@attributes'];
          // This row opens and closes the list below it and leaves the menu open. For all others
          // isOpen is undefined rather than false, as they have nothing to unfold.
          const opensShortcuts = type === MenuItemTypes.shortcutParent;
          return (
            <AccordionHeader
              key={key}
              title={name}
              icon={icon}
              isSelected={isShown(entry, selected)}
              unclickable={isScreenLoading}
              isBusy={needsBaseData && props.isSyncing}
              isOpen={opensShortcuts ? isShortcutsOpen : undefined}
              onClick={opensShortcuts ? props.onShortcutsToggle : () => pick(entry)}
            >
              <ShortcutButton entry={entry} onAdded={() => isShortcutsOpen || props.onShortcutsToggle()} />
            </AccordionHeader>
          );
        },
      )}
    </RowList>
  );
}

/** Some users add shortcuts of their own; whoever has some may change them. */
function ShortcutButton({ entry, onAdded }: { entry: StartMenuEntry; onAdded: () => void }) {
  const { type, id, name, isUserCreatedShortcut } = entry['@attributes'];
  const user = SigninStore.getCurrentUser()?.user;
  // The row that opens the shortcuts carries the button for adding, without an id, and only for
  // users with AddShortcuts ticked.
  if (type === MenuItemTypes.shortcutParent && isTicked(user?.AddShortcuts))
    return <ShortcutPopup onAdded={onAdded} />;
  // Shortcuts that are not marked as created by a user get no button, and neither do rows of other
  // types.
  if (type !== MenuItemTypes.shortcuts || !isUserCreatedShortcut) return null;
  return <ShortcutPopup id={id} name={name} path={entry.dir['@attributes'].path} />;
}
