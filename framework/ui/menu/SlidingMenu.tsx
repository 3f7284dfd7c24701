import './SlidingMenu.css';
import type { ReactNode } from 'react';
import { OverlayLayer } from '../kit/popups/BodyLayer';

export interface SlidingMenuProps {
  label: string;
  className?: string;
  onClose: () => void;
  children?: ReactNode;
}

/** Comes in from the edge and covers the page. A tap beside it, Escape or the back button close it. */
export const SlidingMenu = ({ label, className = '', onClose, children }: SlidingMenuProps) => (
  <OverlayLayer className="sliding-menu-wrapper" label={label} startsInside={false} onCloseOverlay={onClose}>
    <nav className={`sliding-menu ${className}`.trim()} aria-label={label}>
      {children}
    </nav>
  </OverlayLayer>
);
