// Hands the sign-in server's answer to the app, which waits for it in another window.
new BroadcastChannel('platform-sign-in').postMessage(location.href);
history.replaceState(null, '', location.pathname); // the code is nobody else's business
setTimeout(close, 500);
