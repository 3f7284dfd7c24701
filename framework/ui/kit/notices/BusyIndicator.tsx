import './BusyIndicator.css';
import { Icon } from '../icons/Icon';
import { text as textOf } from '../text';

export interface BusyIndicatorProps {
  text?: string;
  isActive?: boolean;
  /** Over the part of the screen that it stands in, which cannot be used meanwhile. */
  overlay?: boolean;
  /** One line above rows that are there already. */
  line?: boolean;
}

export function BusyIndicator({ text, isActive = true, overlay = false, line = false }: BusyIndicatorProps) {
  if (!isActive) return null;
  return (
    <div className={`busy-indicator ${overlay ? 'is-overlay' : line ? 'is-line' : ''}`.trim()} role="status">
      <Icon source="#icon-in-progress" />
      <p>{text || textOf('Label_Loading', 'Loading...')}</p>
    </div>
  );
}
