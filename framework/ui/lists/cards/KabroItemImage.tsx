import './KabroItemImage.css';
import { useEffect, useState } from 'react';
import { KabroActionCreator } from '../../../actions/KabroActionCreator';
import type { KabroSearchAnswer } from '../../../stores/KabroDocumentStore';
import { text } from '../../kit/text';

/** The status of a document that is in force. */
const APPROVED = 20;

/** The two searches of the document server that find an item's picture. Each gives nothing when it fails. */
const SEARCHES = {
  async image(itemNumber: string): Promise<KabroSearchAnswer | undefined> {
    const outcome = await KabroActionCreator.getEquipmentImageKabro({
      item: { itemNumber, status: APPROVED },
    });
    return outcome.ok && Number(outcome.result?.items?.searchCount) ? outcome.result : undefined;
  },
  async documents(itemNumber: string): Promise<KabroSearchAnswer | undefined> {
    const outcome = await KabroActionCreator.getKabroDocs({ item: { itemNumber, status: APPROVED } });
    return outcome.ok ? outcome.result.item : undefined;
  },
};

export interface ItemPicture {
  readonly isFetching: boolean;
  readonly url?: string;
}

/** Finds the address of an item's picture. Without an item number nothing is asked. */
export function useItemPicture(
  itemNumber: string | null | undefined,
  among: keyof typeof SEARCHES = 'image',
): ItemPicture {
  const [found, setFound] = useState<{ itemNumber: string; url?: string }>();
  useEffect(() => {
    if (!itemNumber) return;
    let isWanted = true;
    void SEARCHES[among](itemNumber).then((answer) => {
      if (isWanted) setFound({ itemNumber, url: answer?.items?.item?.[0]?.resrs?.res?.[0]?.url });
    });
    return () => {
      isWanted = false;
    };
  }, [itemNumber, among]);
  if (!itemNumber) return { isFetching: false };
  return found?.itemNumber === itemNumber ? { isFetching: false, url: found.url } : { isFetching: true };
}

/** The picture of an item on its card, from the document server. */
export function KabroItemImage({ itemNumber }: { itemNumber: string | null | undefined }) {
  const { isFetching, url } = useItemPicture(itemNumber);
  return (
    <div className="item-picture">
      {url ? (
        <img src={url} alt={itemNumber ?? ''} />
      ) : (
        <p role="status">
          {isFetching
            ? text('MessageBox_Retrieving', 'Retrieving')
            : text('Label_NoPicture', 'No document found')}
        </p>
      )}
    </div>
  );
}
