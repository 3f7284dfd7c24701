/*
 * Draws the first screen from the state of a `SigninModel` and passes what the user does back to
 * it. While the model is checking, a busy indicator stands in place of the form; after that the
 * user gets either the single sign-on button or the name and password fields. The dialogs for
 * settings, problems and questions are drawn beside that choice, as the model's state asks for
 * them. No handler waits for a result: the outcome comes back as changed state of the model.
 */
import './Signin.css';
import { StringTableStore } from '../../stores/StringTableStore';
import { Dialog } from '../kit/dialogs/Dialog';
import { CheckBoxControlSignIn } from '../kit/fields/CheckBoxControlSignIn';
import { useModel, useStore } from '../kit/follow';
import { Icon } from '../kit/icons/Icon';
import { BusyIndicator } from '../kit/notices/BusyIndicator';
import { text } from '../kit/text';
import { useLogoUrl } from '../kit/useLogoUrl';
import { ConnectionSettingDialog } from './ConnectionSettingDialog';
import { CredentialsForm } from './CredentialsForm';
import { LeftBehindDialog } from './LeftBehindDialog';
import { changesWaitText } from './leftBehind';
import { SigninModel } from './SigninModel';
import { SingleSignOnForm } from './SingleSignOnForm';
import { StartFrame } from './StartFrame';
import type { SigninProblem } from './signinFailure';

/** The first screen. It never leaves by itself: whoever shows it follows `SigninStore`. */
export function Signin() {
  const model = useModel(() => new SigninModel());
  useStore(StringTableStore, () => undefined); // the texts may come after the screen
  const { isBusy, usesGateway, age, awaitedUser, problem, question } = model;

  // `age` is cut to days and hours. With 2 days and 1 hour the first text is used; with 0 and 0
  // the one for less than an hour; without an `age` nothing is said.
  return (
    <StartFrame>
      {model.isChecking ? (
        <BusyIndicator />
      ) : (
        <>
          {usesGateway ? (
            <SingleSignOnForm isBusy={isBusy} onSignInClick={() => void model.signinAtGateway()} />
          ) : (
            <CredentialsForm
              isBusy={isBusy}
              onSignInClick={(user, password) => void model.signin(user, password)}
            />
          )}
          <div>
            <CheckBoxControlSignIn
              controlName="orrex-api-checkbox"
              description={text('Label_UseSingleSignOn', 'Use Single Sign On.')}
              value={usesGateway}
              isDisabled={isBusy}
              onValueChange={(isOn) => void model.chooseGateway(isOn)}
            />
            <p className="note">
              {usesGateway && isBusy
                ? text('Label_SigninPageOpen', 'Sign in on the page that has opened.')
                : text('Label_SigninPageOpens', "With it, you sign in on your company's own page.")}
            </p>
          </div>
          <button
            type="button"
            className="btn-tertiary"
            disabled={isBusy}
            onClick={() => model.openSettings()}
          >
            <Icon source="#icon-settings" />
            {text('Label_ConnectionSettings', 'Connection Settings')}
          </button>
          <footer>
            <Logo />
            <p className="note">
              {age &&
                (age.days || age.hours
                  ? text(
                      'LastReplicationDays',
                      '{0} days {1} hours since last replication.',
                      age.days,
                      age.hours,
                    )
                  : text('Label_UpdatedJustNow', 'Less than an hour since last replication.'))}{' '}
              {awaitedUser && changesWaitText(awaitedUser)}
            </p>
          </footer>
        </>
      )}
      {model.isSettingsOpen && (
        <ConnectionSettingDialog isOrrexapi={usesGateway} onDialogClose={() => model.closeSettings()} />
      )}
      {problem && (
        <ProblemDialog
          problem={problem}
          onClose={() => model.closeProblem()}
          onSettings={() => model.openSettings()}
        />
      )}
      {question && <LeftBehindDialog {...question} />}
    </StartFrame>
  );
}

/**
 * `onClose` serves both the Close button and dismissing the dialog by other means.
 */
interface ProblemDialogProps {
  problem: SigninProblem;
  onClose: () => void;
  onSettings: () => void;
}
/**
 * Shows one problem and lets its `settings` decide the buttons. Without it there is only Close.
 * With 'WRONG' the settings are the primary button, as trying again wouldn't help; with another
 * value, such as 'PERHAPS WRONG', they are offered but Close stays primary.
 */
function ProblemDialog({ problem, onClose, onSettings }: ProblemDialogProps) {
  const { message, advice, settings, isNews } = problem;
  const isWayOn = settings === 'WRONG';
  const close = { text: text('Button_Close', 'Close'), click: onClose, isPrimary: !isWayOn };
  const toSettings = {
    text: text('Label_ConnectionSettings', 'Connection Settings'),
    click: onSettings,
    isPrimary: isWayOn,
  };
  // The primary button comes last in both orders of two buttons. A problem that `isNews` gets the
  // title and look of information instead of an error.
  return (
    <Dialog
      name="signin-error"
      title={isNews ? text('Label_SignIn', 'Sign In') : text('Label_ErrorTitle', 'Error')}
      type={isNews ? 'info' : 'error'}
      onDismiss={onClose}
      buttons={!settings ? [close] : isWayOn ? [close, toSettings] : [toSettings, close]}
    >
      <p>{message}</p>
      {advice && <p>{advice}</p>}
    </Dialog>
  );
}

/**
 * A component of its own, so the hook runs only once the footer is drawn. The empty `alt` makes
 * screen readers skip the picture.
 */
const Logo = () => <img src={useLogoUrl()} alt="" />;
