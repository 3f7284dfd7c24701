import { SigninStore } from 'tavrin-common/stores/SigninStore';
import { listen } from 'tavrin-common/ui/kit/follow';
import { RouterAPI } from '../base/navigation/RouterAPI';
import { keptDay } from './prefetch/keptDay';

/** Whoever signs in is led to the day's work, and back to the sign-in screen when that has ended. */
export function followSignIn(): void {
  listen(SigninStore, {
    CHANGE_EVENT: () => {
      const isSignedIn = SigninStore.isSignedIn();
      if (!isSignedIn) keptDay.forget(); // the next sign-in fetches everything that is new
      RouterAPI.transitionTo(isSignedIn ? '/prefetch' : '/signin');
    },
  });
}
