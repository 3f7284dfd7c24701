import { SigninStore } from 'tavrin-common/stores/SigninStore';
import { RouterAPI } from '../base/navigation/RouterAPI';
import { keptDay } from './prefetch/keptDay';

/** Whoever signs in is led to the day's work, and back to the sign-in screen when that has ended. */
export function followSignIn(): void {
  SigninStore.addChangeListener(() => {
    const isSignedIn = SigninStore.isSignedIn();
    if (!isSignedIn) keptDay.forget(); // the next sign-in fetches everything that is new
    RouterAPI.transitionTo(isSignedIn ? '/prefetch' : '/signin');
  });
}
