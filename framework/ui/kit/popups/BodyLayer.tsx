import { type CSSProperties, type MouseEventHandler, type ReactNode, useState } from 'react';
import { createPortal } from 'react-dom';
import { ModalShell } from '../dialogs/ModalShell';
import { topLayer } from './topLayer';

interface BodyLayerProps {
  className?: string;
  style?: CSSProperties;
  onClick?: MouseEventHandler;
  children?: ReactNode;
}

/** Draws its children over the page, outside the element they belong to. */
export function BodyLayer({ className, style, onClick, children }: BodyLayerProps) {
  const [layer] = useState(topLayer);
  return createPortal(
    // biome-ignore lint/a11y/noStaticElementInteractions: a tap beside its content; what it holds has the keys
    // biome-ignore lint/a11y/useKeyWithClickEvents: as above
    <div className={className} style={style} onClick={onClick}>
      {children}
    </div>,
    layer,
  );
}

export interface OverlayLayerProps {
  className?: string;
  style?: CSSProperties;
  id?: string;
  label?: string;
  onCloseOverlay: () => void;
  /** False: what should have the focus takes it by itself. */
  startsInside?: boolean;
  children?: ReactNode;
}

/** Covers the page until a tap beside its content, Escape or the back button ask to close it. */
export const OverlayLayer = ({ className = '', onCloseOverlay, ...rest }: OverlayLayerProps) => (
  <ModalShell
    startsInside
    {...rest}
    className={`overlay-layer ${className}`.trim()}
    onDismiss={onCloseOverlay}
  />
);
