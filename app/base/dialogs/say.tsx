import { noConnectionText } from 'tavrin-common/common/device/noConnectionText';
import { zelk } from 'tavrin-common/core/zelk';
import { ModalDialog } from 'tavrin-common/ui/kit/dialogs/ModalDialog';
import { text } from 'tavrin-common/ui/kit/text';
import { askIn } from './ask';

/** Says something that needs no decision. The promise ends when the dialog was closed. */
export const say = (title: string, message: string): Promise<void> =>
  askIn<never>((answer) => (
    <ModalDialog
      title={title}
      content={<p>{message}</p>}
      primaryButtonText={text('Button_Ok', 'OK')}
      onPrimaryButtonClick={() => answer()}
      onClose={() => answer()}
    />
  ));

/** Says that what was asked for needs the network, and what to do. */
export function sayOffline(): Promise<void> {
  const next = zelk.isOfflineByChoice()
    ? ''
    : text('MessageBox_TryOnceOnline', 'Try again once you are online.');
  return say(text('Label_Warning', 'Warning'), noConnectionText(next));
}
