import { type ComponentProps, useImperativeHandle, useRef, useState } from 'react';
import { OverlayLayer } from './BodyLayer';
import { type Side, usePlaceBeside } from './placeBeside';

export interface PopupBesideProps extends ComponentProps<'div'> {
  /** The field or button that opened it. */
  anchor: Element;
  side?: Side;
  onClose: () => void;
  /** Names it for screen readers, unless its field does. */
  label?: string;
  /** False: what should have the focus takes it by itself. */
  startsInside?: boolean;
}

/** The label of the field, as it is read out: with the name of its row. A button has none. */
const fieldName = (anchor: Element): string =>
  (anchor instanceof HTMLButtonElement && anchor.labels[0]?.textContent) || '';

/** A popup beside its field or button. On a phone it lies on the lower edge, maybe over its field, and says which one that is. */
export function PopupBeside(props: PopupBesideProps) {
  const {
    anchor,
    side = 'left',
    onClose,
    label,
    startsInside = true,
    className = '',
    children,
    ref,
    ...popup
  } = props;
  const own = useRef<HTMLDivElement>(null);
  useImperativeHandle(ref, () => own.current as HTMLDivElement);
  const place = usePlaceBeside(anchor, side, own);
  const [field] = useState(() => fieldName(anchor));
  return (
    <OverlayLayer
      className="overflow-wrapper"
      label={field || label}
      startsInside={startsInside}
      onCloseOverlay={onClose}
    >
      <div {...popup} ref={own} className={`overflow ${className}`.trim()} style={place}>
        {field && <h2 className="overflow-field">{field}</h2>}
        {children}
      </div>
    </OverlayLayer>
  );
}
