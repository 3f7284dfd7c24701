/*
 * Opens the core database through the SQL worker, counts this start in its settings, pings the
 * server, and shows the outcome or the error as one heading.
 */
import { registerSW } from 'virtual:pwa-register';
import { startSqlWorker } from 'platform/sql/browser';
import { SqlDatabase } from 'platform/sql/database';
import { StrictMode, useEffect, useState } from 'react';
import { createRoot } from 'react-dom/client';
import { Settings } from 'tavrin-common/core/settings';

const call = startSqlWorker();

function CoreStatus() {
  const [text, setText] = useState('starting');
  useEffect(() => {
    const run = async (): Promise<string> => {
      const settings = new Settings(await SqlDatabase.open(call, 'core'));
      await settings.create();
      // The settings hold text, hence Number and String: a missing value counts as 0 and gives 1,
      // a stored "4" gives 5.
      const starts = Number((await settings.get('starts')) ?? 0) + 1;
      await settings.set('starts', String(starts));
      const answer = await fetch('/REST/ping');
      return `start ${starts}, server says ${answer.ok ? await answer.text() : answer.status}`;
    };
    run().then(setText, (error: unknown) => setText(String(error)));
  }, []);
  return <h1>{text}</h1>;
}

const root = document.getElementById('react');
if (!root) throw new Error('The page has no container "react"');
createRoot(root).render(
  <StrictMode>
    <CoreStatus />
  </StrictMode>,
);
// A development page gets no service worker that could stand between it and new code.
if (import.meta.env.PROD) registerSW({ immediate: true });
