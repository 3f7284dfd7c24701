import { type ReactNode, useEffect, useState } from 'react';
import { noConnectionText } from 'tavrin-common/common/device/noConnectionText';
import { ZelkUtils } from 'tavrin-common/common/device/ZelkUtils';
import { KabroService } from 'tavrin-common/services/KabroService';
import { text } from 'tavrin-common/ui/kit/text';
import { whenServerIsBack } from 'tavrin-common/ui/kit/whenServerIsBack';
import { KabroActionCreators } from './KabroActionCreators';
import { PictureSurface } from './PictureSurface';

interface Shown {
  url?: string;
  note?: string;
  isAbsent?: boolean;
  /** The server has not answered yet, or not at all. */
  isAwaited?: boolean;
}

const failedDownload = (): string =>
  text('MessageBox_FailedDownload', undefined, text('Label_ThePicture', 'Image'));

/** What the last look at the sign-in found. The surface takes its room by it at once, so that nothing below it jumps. */
let wasSignedIn = true;

async function retrieve(productNumber: string, show: (shown: Shown) => void): Promise<void> {
  wasSignedIn = await KabroService.getKabroIsLogIn().catch(() => false);
  if (!wasSignedIn || !ZelkUtils.isServerUsable()) return show({ isAbsent: true });
  if (!productNumber) return show({ note: noConnectionText() });
  show({ note: text('MessageBox_Retrieving'), isAwaited: true });
  const outcome = await KabroActionCreators.getEquipmentImageKabro(productNumber);
  if (outcome.ok && !outcome.result)
    return show({ note: text('Label_NoPicture', text('MessageBox_NoDocumentFound')) });
  show({ url: outcome.ok ? outcome.result?.url : undefined, note: failedDownload(), isAwaited: !outcome.ok });
}

export interface EquipmentImageDisplayProps {
  productNumber?: string | number | null;
  /** What stands in its place offline, or signed out of the document server. By default it then takes no room. */
  whenAbsent?: ReactNode;
}

/** The document server's picture of an item. */
export function EquipmentImageDisplay({ productNumber, whenAbsent = null }: EquipmentImageDisplayProps) {
  const item = String(productNumber ?? '');
  const [last, setLast] = useState<Shown & { item: string }>();
  useEffect(() => {
    let lastTry = 0;
    let isAwaited = false;
    function read(): void {
      const own = ++lastTry;
      void retrieve(item, (next) => {
        if (own !== lastTry) return;
        isAwaited = Boolean(next.isAwaited);
        setLast({ ...next, item });
      });
    }
    read();
    const stop = whenServerIsBack(() => isAwaited && ZelkUtils.isServerUsable() && read());
    return () => {
      lastTry++;
      stop();
    };
  }, [item]);
  const shown: Shown = last?.item === item ? last : { isAbsent: !wasSignedIn || !ZelkUtils.isServerUsable() };
  if (shown.isAbsent) return whenAbsent;
  return (
    <PictureSurface
      className="is-on-paper"
      url={shown.url}
      name={item}
      note={shown.note}
      failure={failedDownload()}
    />
  );
}
