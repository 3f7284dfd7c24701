import type { CSSProperties } from 'react';

export interface IconProps {
  /** A symbol of the page's sprite, such as "#icon-alert". */
  source: string;
  className?: string;
  style?: CSSProperties;
  id?: string;
}

/** A sign beside a word: for screen readers the word is enough. */
export function Icon({ source, className = '', style, id }: IconProps) {
  return (
    <svg className={`icon ${className}`.trim()} id={id} style={style} aria-hidden="true">
      <use href={source} />
    </svg>
  );
}
