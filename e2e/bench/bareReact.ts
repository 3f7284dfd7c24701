// The least that shows something by React and opens a database.
import { openDatabase, startPlatform } from 'platform/start';
import { createElement } from 'react';
import { createRoot } from 'react-dom/client';

await startPlatform();
await (await openDatabase('core')).exec('SELECT 1');
createRoot(document.body).render(createElement('input', { 'aria-label': 'ready' }));
