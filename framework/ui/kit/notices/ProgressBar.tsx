/*
 * Draws a caption above a bar filled to a percentage; the caption also names the bar for screen
 * readers, through an id generated for each instance.
 */
import './ProgressBar.css';
import { type ReactNode, useId } from 'react';

export interface ProgressBarProps {
  /** The progress in per cent. */
  completed?: number;
  /**
   * A number counts as pixels, a string as any CSS length.
   */
  height?: number | string;
  /** Stands above the bar. */
  children?: ReactNode;
}

export function ProgressBar({ completed = 0, height = 12, children }: ProgressBarProps) {
  const id = useId();
  return (
    <div className="vokl-progress-container">
      <p className="vokl-progress-text" id={id}>
        {children}
      </p>
      <div
        className="vokl-progress-bar-border"
        role="progressbar"
        aria-labelledby={id}
        aria-valuenow={completed}
        aria-valuemin={0}
        aria-valuemax={100}
      >
        <div className="vokl-progress-bar" style={{ width: `${completed}%`, height }} />
      </div>
    </div>
  );
}
