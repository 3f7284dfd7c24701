import { needsNetworkText } from 'tavrin-common/common/device/noConnectionText';
import { ModalDialog } from 'tavrin-common/ui/kit/dialogs/ModalDialog';
import { text } from 'tavrin-common/ui/kit/text';
import { whenServerIsBack } from 'tavrin-common/ui/kit/whenServerIsBack';
import { askIn } from './ask';

const notice = (title: string, message: string, close: () => void) => (
  <ModalDialog
    title={title}
    content={<p>{message}</p>}
    primaryButtonText={text('Button_Ok', 'OK')}
    onPrimaryButtonClick={close}
    onClose={close}
  />
);

/** Says something that needs no decision. The promise ends when the dialog was closed. */
export const say = (title: string, message: string): Promise<void> =>
  askIn<never>((answer) => notice(title, message, () => answer()));

/** Says that what was asked for needs the network, and what to do, as long as that is true. */
export async function sayOffline(): Promise<void> {
  let stop = (): void => undefined;
  await askIn<never>((answer) => {
    const close = (): void => answer();
    stop = whenServerIsBack(close);
    return notice(text('Label_Warning', 'Warning'), needsNetworkText(), close);
  });
  stop();
}
