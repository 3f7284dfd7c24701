import { needsNetworkText } from '../../../common/device/noConnectionText';
import { isServerUsable } from '../../../core/net/usableServer';
import { ToastActionCreator } from '../notices/ToastActionCreator';
import { text } from '../text';
import { IconButton, type IconButtonProps } from './IconButton';

/** Has what it stands above read anew. Without the server that brings nothing new, and the button says why. */
export function RefreshButton({
  onRefresh,
  ...props
}: Omit<IconButtonProps, 'source' | 'label' | 'onClick'> & { onRefresh: () => void }) {
  function refresh(): void {
    if (!isServerUsable()) ToastActionCreator.displayToast(needsNetworkText(), undefined, 'info', 'refresh');
    onRefresh();
  }
  return (
    <IconButton
      {...props}
      source="#icon-refresh"
      label={text('Button_Refresh', 'Refresh')}
      onClick={refresh}
    />
  );
}
