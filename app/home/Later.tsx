import { type ComponentType, useCallback, useEffect, useState } from 'react';
import { EmptyStateIconTypes } from 'tavrin-common/common/constants';
import { LoggerUtils } from 'tavrin-common/common/device/LoggerUtils';
import { BusyIndicator } from 'tavrin-common/ui/kit/notices/BusyIndicator';
import { EmptyStateComponent } from 'tavrin-common/ui/kit/notices/EmptyStateComponent';
import { text } from 'tavrin-common/ui/kit/text';

/** A screen that the first load of the app does without. */
export class LaterScreen<P extends object = object> {
  readonly #import: () => Promise<ComponentType<P>>;
  Screen: ComponentType<P> | undefined;

  constructor(importScreen: () => Promise<ComponentType<P>>) {
    this.#import = importScreen;
  }
  /** Loads the screen's code. Called ahead, the screen stands at once when its turn comes. */
  async load(): Promise<void> {
    this.Screen ??= await this.#import();
  }
}

/**
 * React's own `lazy` shows its fallback for a third of a second, however soon the screen is there, and has no way on when
 * it does not come.
 */
export function Later<P extends object>({ of, props }: { of: LaterScreen<P>; props: P }) {
  const [hasFailed, setHasFailed] = useState(false);
  const [, setIsLoaded] = useState(false);
  const load = useCallback(() => {
    setHasFailed(false);
    of.load().then(
      () => setIsLoaded(true),
      (error: unknown) => {
        LoggerUtils.error(`[Later] ${error}`);
        setHasFailed(true);
      },
    );
  }, [of]);
  const { Screen } = of;
  useEffect(() => {
    if (!Screen) load();
  }, [Screen, load]);
  if (Screen) return <Screen {...props} />;
  if (!hasFailed) return <BusyIndicator />;
  return (
    <EmptyStateComponent
      messageType={EmptyStateIconTypes.EmptyErrorLoading}
      messageTitle={text('Label_ScreenNotLoaded', 'This screen could not be loaded')}
      messageInfo={text('Label_CheckNetwork', 'Check the network, then try again.')}
      messageAction={{ type: 'reload', action: load }}
    />
  );
}
