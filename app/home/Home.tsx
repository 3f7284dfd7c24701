/*
 * Draws the start menu and the chosen screen around one HomeModel. Both take their state from the
 * model and report back through its methods, so neither talks to the other. The type of the chosen
 * entry picks a container, and Later loads that container's code before showing it.
 */
import { MenuItemTypes } from 'tavrin-common/common/constants';
import { PluginUtils } from 'tavrin-common/common/device/PluginUtils';
import { useModel } from 'tavrin-common/ui/kit/follow';
import { BusyIndicator } from 'tavrin-common/ui/kit/notices/BusyIndicator';
import { useBackButton } from 'tavrin-common/ui/kit/useBackButton';
import { StartMenu } from 'tavrin-common/ui/menu/StartMenu';
import { SplashEnd } from '../base/kit/SplashEnd';
import { TitleWithButtons } from '../base/kit/TitleWithButtons';
import { type ContainerProps, containers } from './containers';
import { HomeModel } from './HomeModel';
import { Later } from './Later';
import { saySyncing } from './notices';

/** The start menu, and the screen that is chosen in it. */
export function Home() {
  const model = useModel(() => new HomeModel());
  // HomeBackButton has to stay ahead of ChosenScreen, because React renders siblings and runs
  // their effects in this order.
  return (
    <>
      <HomeBackButton model={model} />
      <StartMenu
        isOpen={model.isMenuOpen}
        onOpenChange={(isMenuOpen) => model.set({ isMenuOpen })}
        isScreenLoading={model.isScreenLoading}
        syncStatus={model.syncStatus}
        showSignOutPopup={model.isSignOutAsked}
        toggleSignOutPopup={(isSignOutAsked) => model.set({ isSignOutAsked })}
        signOutDone={() => void PluginUtils.clearCookies()}
      />
      {model.selected && model.selected.type !== MenuItemTypes.calendarfilter && <SplashEnd />}
      <ChosenScreen model={model} />
      <BusyIndicator overlay isActive={model.isCovered} />
    </>
  );
}

/** The last to ask for the device's back button gets it, so the home screen asks before the screen in it does. */
function HomeBackButton({ model }: { model: HomeModel }) {
  useBackButton(() => model.back());
  return null;
}

function ChosenScreen({ model }: { model: HomeModel }) {
  const { selected, visit, isSelecting, syncStatus } = model;
  if (!selected) return null;
  const container = containers[selected.type];
  // While jobs are being picked, the first press only ends the picking; the next one opens the
  // menu.
  const onActionButtonClick = (): void =>
    model.set(isSelecting ? { isSelecting: false } : { isMenuOpen: true });
  // An entry of an unknown type has no screen, only the way back to the menu.
  if (!container)
    return (
      <header className="header">
        <TitleWithButtons
          title={selected.name}
          detailView={false}
          onActionButtonClick={onActionButtonClick}
        />
      </header>
    );
  // The callbacks are made anew at each render, so an effect in a container that depends on one of
  // them runs again each time. They wrap the model's methods because those need their `this`.
  const props: ContainerProps = {
    menu: selected,
    onActionButtonClick,
    isSelecting,
    onSelectingChange: (isNowSelecting) => model.set({ isSelecting: isNowSelecting }),
    onLoadingChange: (isLoading) => model.noteLoading(isLoading),
    syncStatus,
    onSyncNotify: () => void saySyncing(),
  };
  // The visit number rises with each choice in the menu, so going from 3 to 4 makes React discard
  // the old screen with its state, even for the same entry. Without the key, Later would also
  // carry a failed load over to the next screen.
  return <Later key={visit} of={container} props={props} />;
}
