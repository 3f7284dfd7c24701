import { useState } from 'react';
import { IconButton } from '../../kit/buttons/IconButton';
import { ModalDialog } from '../../kit/dialogs/ModalDialog';
import { text } from '../../kit/text';
import { cardFrom } from '../cards/cardOf';
import { KabroItemImage } from '../cards/KabroItemImage';
import { ListCard } from '../cards/ListCard';

export interface OnlineCardProps {
  /** The heading, then the lines. */
  lines: readonly string[];
  /** The item whose picture the card offers on a button. Without one there is no button: an order has no picture. */
  itemNumber?: string;
  onClick: () => void;
}

/** One result of an online search or browse. */
export function OnlineCard({ lines, itemNumber, onClick }: OnlineCardProps) {
  const [displayItemImage, setDisplayItemImage] = useState(false);
  const close = (): void => setDisplayItemImage(false);
  return (
    <ListCard {...cardFrom(itemNumber ?? '-', lines)} className="online-filter-browse-item" onClick={onClick}>
      {itemNumber && (
        <>
          <IconButton
            source="#icon-insert-image"
            label={text('Label_PictureOf', 'Picture of {0}', itemNumber)}
            onClick={() => setDisplayItemImage(true)}
          />
          {displayItemImage && (
            <ModalDialog
              name="ItemPicture"
              title={itemNumber}
              content={<KabroItemImage itemNumber={itemNumber} />}
              primaryButtonText={text('Button_Close')}
              onPrimaryButtonClick={close}
              onClose={close}
            />
          )}
        </>
      )}
    </ListCard>
  );
}
