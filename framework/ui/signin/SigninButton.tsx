import { Icon } from '../kit/icons/Icon';
import { text } from '../kit/text';
import { useIsOnline } from '../kit/useIsOnline';

export interface SigninButtonProps {
  isBusy: boolean;
  isDisabled?: boolean;
  /** The icon behind the button's text. */
  icon?: string;
}

/**
 * The button that signs in. While it is busy it keeps the focus, so that the keyboard user is still there when the
 * sign-in fails.
 */
export function SigninButton({ isBusy, isDisabled, icon }: SigninButtonProps) {
  const isOnline = useIsOnline();
  return (
    <>
      <button
        type="submit"
        className="btn-primary"
        disabled={!isBusy && (isDisabled || !isOnline)}
        aria-disabled={isBusy}
        aria-busy={isBusy}
        aria-describedby={isOnline ? undefined : 'signin-offline'}
      >
        {isBusy && <Icon source="#icon-in-progress" />}
        {text('Label_SignIn', 'Sign In')}
        {icon && !isBusy && <Icon source={icon} />}
      </button>
      {!isOnline && (
        <p id="signin-offline" className="note">
          {text('Label_SigninNeedsNetwork', 'Signing in needs a network.')}
        </p>
      )}
    </>
  );
}
