import { createContext, type ReactNode, use } from 'react';

/** What a dialog is about, such as a job. It stands under its title, and not under those of dialogs that it opens. */
export const DialogSubject = createContext<string | undefined>(undefined);

export function DialogTitle({ id, children }: { id: string; children: ReactNode }) {
  const subject = use(DialogSubject);
  return (
    <h1 id={id}>
      {children}
      {subject && <small> {subject}</small>}
    </h1>
  );
}
