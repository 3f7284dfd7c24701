import './FilterListV2.css';
import { type ReactNode, useEffect, useEffectEvent, useState } from 'react';

export interface PinnedScrollHeaderProps {
  /** Gives what scrolls. Without it the header stays as it is. */
  parent?: () => Window | Element | null;
  /** Hears true at the top, and false anywhere else. */
  onDisplay?: (isAtTop: boolean) => void;
  children?: ReactNode;
}

/** A header that scrolls away with the rows, and comes back as soon as they are scrolled up again. */
export function PinnedScrollHeader({ parent, onDisplay, children }: PinnedScrollHeaderProps) {
  const [place, setPlace] = useState<'fixed' | 'unpinned' | 'pinned'>('fixed');
  const report = useEffectEvent((isAtTop: boolean) => onDisplay?.(isAtTop));
  useEffect(() => {
    const container = parent?.();
    if (!container) return;
    let previous = 0;
    let frame = 0;
    const update = (): void => {
      frame = 0;
      const y = container instanceof Element ? container.scrollTop : container.scrollY;
      const moved = y >= previous ? 'unpinned' : 'pinned';
      setPlace(y === 0 ? 'fixed' : moved);
      report(y === 0);
      if (y !== 0) document.querySelector('input')?.blur(); // closes the screen's keyboard
      previous = y;
    };
    const onScroll = (): void => {
      frame ||= requestAnimationFrame(update);
    };
    container.addEventListener('scroll', onScroll);
    return () => {
      cancelAnimationFrame(frame);
      container.removeEventListener('scroll', onScroll);
    };
  }, [parent]);
  return <div className={`header header-${place}`}>{children}</div>;
}
