import { openDatabase, startPlatform } from 'platform/start';
import { createElement } from 'react';
import { createRoot } from 'react-dom/client';

// The least that an app like ours can do: React, and an open database.
const container = document.getElementById('react');
if (!container) throw new Error('The page has no container "react"');
await startPlatform();
await openDatabase('core');
createRoot(container).render(createElement('button', { type: 'button' }, 'Sign In'));
