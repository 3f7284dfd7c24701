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
    <SigninButton isBusy={isBusy} icon="#icon-launch" />
  </form>
);
