/*
 * Gives an `IconButton` the sign, name and translated label for going back, so that a caller
 * supplies only the handler and perhaps further classes.
 */
import './BackButton.css';
import { text } from '../text';
import { IconButton } from './IconButton';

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
