import { LoggerUtils } from '../../../common/device/LoggerUtils';
import { IconButton } from '../buttons/IconButton';
import { scanCode } from '../device';
import { ToastActionCreator } from '../notices/ToastActionCreator';
import { text } from '../text';

export interface ScanButtonProps {
  /** Gets the code as it was read. A cancelled scan reports nothing. */
  onScanned: (code: string) => void;
}

/** Reads a barcode with the camera, to search for it. */
export function ScanButton({ onScanned }: ScanButtonProps) {
  async function scan(): Promise<void> {
    const scanned = await scanCode().catch((error: unknown) => {
      LoggerUtils.error(`[ScanButton - scan] Error: ${error}`);
      const message = text(
        'MessageBox_NoCameraTypeCode',
        'The camera cannot be used. Type the code instead.',
      );
      ToastActionCreator.displayToast(message, undefined, 'error');
    });
    if (scanned && !scanned.cancelled && scanned.text) onScanned(scanned.text);
  }
  return (
    <IconButton
      source="#icon-barcode"
      label={text('Label_ScanBarcode', 'Scan barcode')}
      onClick={() => void scan()}
    />
  );
}
