import './ScreenTitle.css';
import { useEffect } from 'react';

const APP = 'Vokaline';

/** The heading of a screen. It names the window too, and takes the focus when nothing else on a new screen has it. */
export function ScreenTitle({ name, className }: { name: string; className?: string }) {
  useEffect(() => {
    document.title = name === APP ? APP : `${name} – ${APP}`;
  }, [name]);
  // Another name is another heading: one that stands already would not be read out.
  return (
    <h1 key={name} className={className} tabIndex={-1}>
      {name}
    </h1>
  );
}
