/*
 * Shows a banner while the sign-in store says that a renewal is due, and nothing otherwise. Its
 * button opens the sign-out question, as the way to a new sign-in leads through signing out.
 */
import './SignInLapsed.css';
import { SignInRenewalStore } from 'tavrin-common/stores/SignInRenewalStore';
import { useStore } from 'tavrin-common/ui/kit/follow';
import { Icon } from 'tavrin-common/ui/kit/icons/Icon';
import { text } from 'tavrin-common/ui/kit/text';
import { askIn } from '../base/dialogs/ask';

async function askToSignOut(): Promise<void> {
  // The question's code is fetched at the press. `askIn` gets its answer when the question closes.
  const { SignOutQuestion } = await import('tavrin-common/ui/menu/MenuSignOutPanel');
  await askIn((answer) => <SignOutQuestion onClose={answer} />);
}

/** Says that only what is kept can be shown until the user signs in again, and leads there. */
export function SignInLapsed() {
  const isDue = useStore(SignInRenewalStore, (store) => store.isDue());
  if (!isDue) return null;
  return (
    <p className="offline-banner sign-in-lapsed in-hand">
      <Icon source="#icon-emptyerrorloading" className="icon-alert" />
      {text('MessageBox_SignInLapsed', 'Your sign-in was not renewed. Your changes are kept.')}
      <button type="button" className="btn-tertiary" onClick={() => void askToSignOut()}>
        {text('Label_SignIn', 'Sign in')}
      </button>
    </p>
  );
}
