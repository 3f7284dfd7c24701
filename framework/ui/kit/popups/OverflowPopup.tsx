import type { ReactNode } from 'react';
import { moveFocus } from './arrowKeys';
import { OverlayLayer } from './BodyLayer';
import { type Side, usePlaceBeside } from './placeBeside';

export interface OverflowPopupProps {
  /** The button that opened it. */
  anchor: Element;
  side?: Side;
  onClose: () => void;
  label?: string;
  className?: string;
  children?: ReactNode;
}

/** A few choices beside the button that was tapped, on a phone on the lower edge. Any tap closes it. */
export function OverflowPopup({
  anchor,
  side = 'left',
  onClose,
  label,
  className = '',
  children,
}: OverflowPopupProps) {
  const place = usePlaceBeside(anchor, side);
  return (
    <OverlayLayer onCloseOverlay={onClose} label={label} className="overflow-wrapper">
      {/* biome-ignore lint/a11y/noStaticElementInteractions: hears what its entries did */}
      <div className={`overflow ${className}`.trim()} style={place} onClick={onClose} onKeyDown={moveFocus}>
        {children}
      </div>
    </OverlayLayer>
  );
}
