import { text } from 'tavrin-common/ui/kit/text';
import { StartFrame } from 'tavrin-common/ui/signin/StartFrame';

interface Problem {
  readonly message: string;
  readonly advice: string;
}

/** The failure in everyday words; the engine's own text goes to the log. */
function problemOf({ name }: Error): Problem {
  if (name === 'StorageFullError')
    return {
      message: text('Label_DeviceFull', 'There is no space left on this device.'),
      advice: text('Label_DeviceFullAdvice', 'Delete something that you do not need, then try again.'),
    };
  return {
    message: text('Label_AppDoesNotStart', 'The app cannot start.'),
    advice: text(
      'Label_AppDoesNotStartAdvice',
      'Close the app and open it again. If that does not help, ask your administrator.',
    ),
  };
}

/** One sentence about what is the matter, and a way on. */
export function StartFailure({ failure }: { failure: Error }) {
  const { message, advice } = problemOf(failure);
  return (
    <StartFrame>
      <div className="start-failure" role="alert">
        <h2>{message}</h2>
        <p>{advice}</p>
        <button type="button" className="btn-primary" onClick={() => location.reload()}>
          {text('Button_TryAgain', 'Try again')}
        </button>
      </div>
    </StartFrame>
  );
}
