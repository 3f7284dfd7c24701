/*
 * Gives a row a button that opens a popup, whose entry opens a dialog with the item's picture. Two
 * separate states drive this: the element that was clicked, and whether the picture is shown. The
 * picture's content is created only while its dialog is open, and it depends on the server being
 * usable.
 */
import { useState } from 'react';
import { noConnectionText } from 'tavrin-common/common/device/noConnectionText';
import { IconButton } from 'tavrin-common/ui/kit/buttons/IconButton';
import { ModalDialog } from 'tavrin-common/ui/kit/dialogs/ModalDialog';
import { Icon } from 'tavrin-common/ui/kit/icons/Icon';
import { OverflowPopup } from 'tavrin-common/ui/kit/popups/OverflowPopup';
import { text } from 'tavrin-common/ui/kit/text';
import { useIsServerUsable } from 'tavrin-common/ui/kit/useIsOnline';
import { EquipmentImageDisplay } from '../documents/EquipmentImageDisplay';

function ItemImage({ productNumber }: { productNumber: string }) {
  const isOnline = useIsServerUsable();
  // Returning here keeps the image display from being mounted at all without a usable server.
  if (!isOnline) return <p>{noConnectionText()}</p>;
  const whenSignedOut = <p>{text('Button_KabroNotLoggedIn', 'User is not logged in to KABRO')}</p>;
  return <EquipmentImageDisplay productNumber={productNumber} whenAbsent={whenSignedOut} />;
}

/** The menu at the end of a row. Its one entry shows the item's picture. */
export function ItemMenu({ productNumber, productName }: { productNumber: string; productName: string }) {
  // Serves as position and as open flag in one: the popup shows while an element is held, and
  // undefined closes it.
  const [anchor, setAnchor] = useState<Element>();
  // Kept apart from the anchor, so the dialog does not vanish when the popup closes.
  const [isImageShown, setIsImageShown] = useState(false);
  const label = `${text('Label_More', 'More')}: ${productNumber}`;
  return (
    <>
      <IconButton source="#icon-more" label={label} onClick={(event) => setAnchor(event.currentTarget)} />
      {anchor && (
        <OverflowPopup
          anchor={anchor}
          side="right"
          label={label}
          className="material-item-menu"
          onClose={() => setAnchor(undefined)}
        >
          <button type="button" onClick={() => setIsImageShown(true)}>
            <Icon source="#icon-insert-image" />
            {text('Label_RetrieveImage', 'Retrieve Image')}
          </button>
        </OverflowPopup>
      )}
      {isImageShown && (
        <ModalDialog
          name="MaterialImageView"
          title={productName}
          secondaryButtonText={text('Button_Close', 'Close')}
          onClose={() => setIsImageShown(false)}
          content={<ItemImage productNumber={productNumber} />}
        />
      )}
    </>
  );
}
