import './SplitPane.css';
import type { ReactNode } from 'react';
import { Group, Panel, Separator } from 'react-resizable-panels';
import { Icon } from '../icons/Icon';
import { text } from '../text';

export interface SplitPaneProps {
  /** The list: 30 % at the start, from 150 to 530 px. */
  left: ReactNode;
  /** The record: at least 250 px. */
  right: ReactNode;
  className?: string;
  leftClassName?: string;
  /** Hears of each tap on the list, also while that is inert. */
  onLeftTap?: () => void;
}

/** Two panes that scroll by themselves, with a gutter that a finger, the mouse or the arrow keys move. It fills its parent. */
export function SplitPane({ left, right, className = '', leftClassName = '', onLeftTap }: SplitPaneProps) {
  return (
    <Group className={`split ${className}`.trim()} resizeTargetMinimumSize={{ coarse: 44, fine: 12 }}>
      <Panel
        className={`left-pane ${leftClassName}`.trim()}
        defaultSize="30%"
        minSize={150}
        maxSize={530}
        onClick={onLeftTap}
      >
        {left}
      </Panel>
      <Separator
        className="gutter gutter-horizontal"
        aria-label={text('Label_ResizeList', 'Width of the list')}
      >
        <Icon source="#icon-drag" />
      </Separator>
      <Panel className="right-pane" minSize={250}>
        {right}
      </Panel>
    </Group>
  );
}
