import { text } from '../kit/text';
import { SigninButton } from './SigninButton';

export interface SingleSignOnFormProps {
  isBusy: boolean;
  onSignInClick: () => void;
}

/** The user's name and password are for the company's own page only. */
export const SingleSignOnForm = ({ isBusy, onSignInClick }: SingleSignOnFormProps) => (
  <form
    className="credentials-form"
    onSubmit={(event) => {
      event.preventDefault();
      onSignInClick();
    }}
  >
    <p>
      {isBusy
        ? text('Label_SigninPageOpen', 'Sign in on the page that has opened.')
        : text('Label_SigninPageOpens', "Your company's sign-in page opens next.")}
    </p>
    <SigninButton isBusy={isBusy} icon="#icon-launch" />
  </form>
);
