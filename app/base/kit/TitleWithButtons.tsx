import { BackButton } from 'tavrin-common/ui/kit/buttons/BackButton';
import { IconButton } from 'tavrin-common/ui/kit/buttons/IconButton';
import { ScreenTitle } from 'tavrin-common/ui/kit/layout/ScreenTitle';
import { useIsWide } from 'tavrin-common/ui/kit/layout/useIsWide';
import { text } from 'tavrin-common/ui/kit/text';

export interface TitleWithButtonsProps {
  title: string;
  /** One record is shown: the way back stands in place of the menu. */
  detailView: boolean;
  /** The record is shown alone also on a tablet, not beside its list. */
  isForChildView?: boolean;
  hideButtons?: boolean;
  onActionButtonClick: () => void;
}

/** The beginning of every header. */
export function TitleWithButtons(props: TitleWithButtonsProps) {
  const { title, detailView, isForChildView = false, hideButtons = false, onActionButtonClick } = props;
  const isWide = useIsWide();
  const hasWayBack = detailView && (isForChildView || !isWide);
  return (
    <>
      {!hideButtons &&
        (hasWayBack ? (
          <BackButton onBackButtonClick={onActionButtonClick} />
        ) : (
          <IconButton
            name="button-menu"
            source="#icon-menu"
            label={text('Label_Menu', 'Menu')}
            onClick={onActionButtonClick}
          />
        ))}
      <ScreenTitle className="title" name={title} />
    </>
  );
}
