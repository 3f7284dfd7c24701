/*
 * Collects user name and password in local state and hands them to onSignInClick as typed, without
 * trimming. While isBusy is set the fields are read-only, and the button also stays disabled until
 * both are filled.
 */
import { useState } from 'react';
import { Textbox } from '../kit/fields/Textbox';
import { text } from '../kit/text';
import { SigninButton } from './SigninButton';

export interface CredentialsFormProps {
  isBusy: boolean;
  onSignInClick: (user: string, password: string) => void;
}

export function CredentialsForm({ isBusy, onSignInClick }: CredentialsFormProps) {
  const [user, setUser] = useState('');
  const [password, setPassword] = useState('');
  return (
    <form
      className="credentials-form"
      autoCapitalize="none"
      autoCorrect="off"
      spellCheck={false}
      onSubmit={(event) => {
        event.preventDefault();
        // A submit during a running sign-in is dropped, so that a second one does not start beside
        // it.
        if (!isBusy) onSignInClick(user, password);
      }}
    >
      <Textbox
        name="signin-username"
        label={text('Label_UsernameHint', 'Username')}
        autoComplete="username"
        value={user}
        onValueChange={setUser}
        readonly={isBusy}
      />
      <Textbox
        name="signin-password"
        type="password"
        label={text('Label_PasswordHint', 'Password')}
        autoComplete="current-password"
        value={password}
        onValueChange={setPassword}
        readonly={isBusy}
      />
      <SigninButton isBusy={isBusy} isDisabled={!user || !password} />
    </form>
  );
}
