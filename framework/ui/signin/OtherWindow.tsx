import { text } from '../kit/text';
import { StartFrame } from './StartFrame';

/** Says that the app is open in another window. This one goes on by itself when the other is closed. */
export const OtherWindow = () => (
  <StartFrame>
    <div role="status">
      <h2>{text('Label_OtherWindow', 'The app is open in another window.')}</h2>
      <p>{text('Label_CloseOtherWindow', 'Close that window to go on here.')}</p>
    </div>
  </StartFrame>
);
