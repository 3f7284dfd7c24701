import './StartFrame.css';
import type { ReactNode } from 'react';
import { ScreenTitle } from '../kit/layout/ScreenTitle';
import { useIsCovered } from '../kit/layout/useIsCovered';

/** What shows before there is any work: the picture with the app's name, and beside it the next step. */
export function StartFrame({ children }: { children: ReactNode }) {
  if (useIsCovered()) return null;
  return (
    <main className="signin-wrapper">
      <ScreenTitle name="Vokaline" />
      <div className="signin-form">{children}</div>
    </main>
  );
}
