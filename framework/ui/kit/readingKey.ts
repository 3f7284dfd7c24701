import type { KeyboardEvent } from 'react';

const MIRRORED: Readonly<Record<string, string>> = { ArrowLeft: 'ArrowRight', ArrowRight: 'ArrowLeft' };

/** The name of the pressed key, with "ArrowRight" meaning onward also on a page that reads from right to left. */
export const readingKey = ({ key, currentTarget }: KeyboardEvent): string =>
  (currentTarget.closest('[dir]')?.getAttribute('dir') === 'rtl' && MIRRORED[key]) || key;
