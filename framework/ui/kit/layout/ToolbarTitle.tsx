import './ToolbarTitle.css';
import type { IconButtonProps } from '../buttons/IconButton';
import { ImageButton } from '../buttons/ImageButton';

export interface ToolbarTitleProps {
  title?: string | null;
  /** The button before the title. */
  action?: IconButtonProps | null;
  /** The buttons at the end. */
  menu?: readonly IconButtonProps[];
  className?: string;
}

/** A title between its buttons. With the class "header" it is the dark bar on top of a screen. */
export function ToolbarTitle({ title, action, menu = [], className = '' }: ToolbarTitleProps) {
  return (
    <div className={`toolbar toolbar-title ${className}`.trim()}>
      <div className="title">
        {action && <ImageButton {...action} />}
        {title && <h1>{title}</h1>}
      </div>
      <div className="buttonset">
        {menu.map((button) => (
          <ImageButton key={button.source + button.label} {...button} />
        ))}
      </div>
    </div>
  );
}
