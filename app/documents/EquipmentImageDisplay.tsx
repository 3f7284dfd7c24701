import { useEffect, useState } from 'react';
import { ZelkUtils } from 'tavrin-common/common/device/ZelkUtils';
import { KabroService } from 'tavrin-common/services/KabroService';
import { text } from 'tavrin-common/ui/kit/text';
import { KabroActionCreators } from './KabroActionCreators';
import { PictureSurface } from './PictureSurface';

interface Shown {
  url?: string;
  note?: string;
}

const failedDownload = (): string => text('MessageBox_FailedDownload', undefined, 'Image');

async function retrieve(productNumber: string, show: (shown: Shown) => void): Promise<void> {
  const isSignedIn = await KabroService.getKabroIsLogIn().catch(() => false);
  if (!isSignedIn || !ZelkUtils.isOnline()) return;
  if (!productNumber) return show({ note: text('Label_NoInternetConnection') });
  show({ note: text('MessageBox_Retrieving') });
  const outcome = await KabroActionCreators.getEquipmentImageKabro(productNumber);
  if (outcome.ok && !outcome.result) return show({ note: text('MessageBox_NoDocumentFound') });
  show({ url: outcome.ok ? outcome.result?.url : undefined, note: failedDownload() });
}

/** The document server's picture of an item. Offline, or signed out of that server, it takes no room. */
export function EquipmentImageDisplay({ productNumber }: { productNumber?: string | number | null }) {
  const item = String(productNumber ?? '');
  const [shown, setShown] = useState<Shown & { item: string }>();
  useEffect(() => {
    let isWanted = true;
    void retrieve(item, (next) => isWanted && setShown({ ...next, item }));
    return () => {
      isWanted = false;
    };
  }, [item]);
  if (shown?.item !== item) return null;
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
