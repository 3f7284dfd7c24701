import './StartFrame.css';
import type { ReactNode } from 'react';

/** What shows before there is any work: the picture with the app's name, and beside it the next step. */
export const StartFrame = ({ children }: { children: ReactNode }) => (
  <main className="signin-wrapper">
    <h1>Vokaline</h1>
    <div className="signin-form">{children}</div>
  </main>
);
