/*
 * Sets up an `IconButton` for going back, with fixed sign and name and a translated label; what a
 * press does is left to the caller.
 */
import './BackButton.css';
import { IconButton } from './IconButton';
import { text } from './text';

export interface BackButtonProps {
  onBackButtonClick: () => void;
  className?: string;
}

export function BackButton({ onBackButtonClick, className = '' }: BackButtonProps) {
  return (
    <IconButton
      source="#icon-go-back"
      label={text('Button_Back', 'Back')}
      name="button-back"
      className={`button-back ${className}`.trim()}
      onClick={onBackButtonClick}
    />
  );
}
