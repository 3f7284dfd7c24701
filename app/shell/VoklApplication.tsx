/*
 * Draws the frame of the app and, inside it, the screen that fits the state of the start.
 * `VoklApplication` follows the router's path and hands it to `CurrentScreen`, which follows
 * `startUp` and shows the route only once that has started. Until then there is a waiting notice,
 * a failure or the note about another window.
 */
import { hideSplash } from 'platform/screen';
import { useEffect, useSyncExternalStore } from 'react';
import { DialogHost } from 'tavrin-common/ui/kit/dialogs/DialogHost';
import { useStore } from 'tavrin-common/ui/kit/follow';
import { UISwitcher } from 'tavrin-common/ui/kit/layout/UISwitcher';
import { BusyIndicator } from 'tavrin-common/ui/kit/notices/BusyIndicator';
import { OfflineBanner } from 'tavrin-common/ui/kit/notices/OfflineBanner';
import { text } from 'tavrin-common/ui/kit/text';
import { OtherWindow } from 'tavrin-common/ui/signin/OtherWindow';
import { StartFrame } from 'tavrin-common/ui/signin/StartFrame';
import { RouterAPI } from '../base/navigation/RouterAPI';
import { screenOf } from './AppRouteTable';
import { hasKeptDay } from './prefetch/hasKeptDay';
import { SignInLapsed } from './SignInLapsed';
import { StartFailure } from './StartFailure';
import { startUp } from './startUp';

const currentPath = (): string => RouterAPI.history.location.pathname;

/** Stands in the page from its first moment to its last. */
export function VoklApplication() {
  // The path is a string, so a history event that leaves it equal causes no new render.
  const path = useSyncExternalStore(RouterAPI.history.listen, currentPath);
  return (
    <>
      <UISwitcher />
      <OfflineBanner>
        <SignInLapsed />
      </OfflineBanner>
      <CurrentScreen path={path} />
      <DialogHost />
    </>
  );
}

function CurrentScreen({ path }: { path: string }) {
  const { state, failure } = useStore(startUp, (model) => model);
  // On the way to a kept day there is nothing to read: the splash leads straight to the agenda's first cards, which end it.
  const isOnItsWay = state === 'starting' || (state === 'started' && hasKeptDay());
  // An effect runs after the screen is in the page, so the splash does not give way to an empty
  // one.
  useEffect(() => {
    if (!isOnItsWay) hideSplash();
  }, [isOnItsWay]);
  if (state === 'started') return <Route path={path} />;
  if (state === 'otherWindow') return <OtherWindow />;
  if (failure) return <StartFailure failure={failure} />;
  return (
    <StartFrame>
      <BusyIndicator text={text('Label_PreparingData', 'Preparing your data...')} />
    </StartFrame>
  );
}

function Route({ path }: { path: string }) {
  const Screen = screenOf(path);
  // The key makes a new screen for each path: two records under one pattern would otherwise share
  // their state.
  return Screen && <Screen key={path} />;
}
