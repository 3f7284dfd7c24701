import './StartFrame.css';
import type { ReactNode } from 'react';
import { ScreenTitle } from '../kit/layout/ScreenTitle';

/** What shows before there is any work: the picture with the app's name, and beside it the next step. */
export const StartFrame = ({ children }: { children: ReactNode }) => (
  <main className="signin-wrapper">
    <ScreenTitle name="Vokaline" />
    <div className="signin-form">{children}</div>
  </main>
);
