import { prepareSignInWindow, SignInWindowError, signInAt, signInCallbackUrl } from 'platform/signInWindow';
import { getString } from '../facts/texts';

export { SignInWindowError };

/** The page of another server, where the user signs in. */
export const SignInPage = {
  /** Where that server has to send its answer. */
  callbackUrl: signInCallbackUrl,
  /** Within the tap; what it gives ends the preparation. */
  prepare: prepareSignInWindow,
  /**
   * Gives the address it came back to. Rejects with a `SignInWindowError`. `question` stands beside the button that opens
   * the page, where a browser wants a tap for that.
   */
  open: (url: string, question?: string): Promise<string> =>
    signInAt(url, {
      texts: {
        ...(question && { question }),
        signIn: getString('Label_SignIn', 'Sign in'),
        cancel: getString('Button_Cancel', 'Cancel'),
      },
    }),
};
