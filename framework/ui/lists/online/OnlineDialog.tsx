import type { ReactNode } from 'react';
import { ModalDialog } from '../../kit/dialogs/ModalDialog';
import { text } from '../../kit/text';

export interface OnlineDialogProps {
  title?: string;
  minWidthPx: number;
  onClose: () => void;
  children: ReactNode;
}

/** The frame of an online search. Its height is fixed, so the search bar stays where it is while results come and go. */
export const OnlineDialog = ({ title, minWidthPx, onClose, children }: OnlineDialogProps) => (
  <ModalDialog
    title={title || text('Label_Search', 'Search')}
    content={children}
    width={`max(${minWidthPx}px, 50vw)`}
    height="min(90dvh, 900px)"
    primaryButtonText={text('Button_Close')}
    onPrimaryButtonClick={() => onClose()}
    onClose={onClose}
  />
);
