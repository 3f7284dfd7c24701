/*
 * Renders the gateway's sign-in form, both for the first visit and after a failed try. The html
 * tag escapes what is put in, so a typed name such as <b> comes back as text. Without a name the
 * cursor starts in the name field; with one, the name is filled in and the cursor goes to the
 * password. Cancel skips the check for required fields and sends cancel=1, which the gateway
 * answers with access_denied.
 */
import { html } from 'hono/html';

/**
 * This text passes through the same escaping, and a style element does not decode entities. Keep
 * quotes, ampersands and angle brackets out of it, as with the unquoted role=alert.
 */
const style = `
  body { margin: 0; min-height: 100vh; display: grid; place-items: center; background: #eef1f4; color: #1b2733; font: 18px/1.5 Roboto, system-ui, sans-serif }
  main { box-sizing: border-box; width: min(100vw, 400px); padding: 32px 24px; background: #fff; border-radius: 12px }
  h1 { margin: 0 0 8px; font-size: 24px }
  label { display: block; margin-top: 16px; font-weight: 500 }
  input, button { box-sizing: border-box; width: 100%; min-height: 48px; padding: 0 12px; font: inherit; border: 1px solid #66727f; border-radius: 8px }
  button { margin-top: 24px; border: 0; background: #0b5cad; color: #fff; font-weight: 500 }
  button + button { margin-top: 12px; background: none; color: #0b5cad }
  [role=alert] { color: #b3261e }`;

/** The form is sent to the address that it came from, with the whole request for a code in its query. */
export const gatewayPage = (message: string, user = '') => html`<!doctype html>
  <html lang="en">
    <head>
      <meta charset="utf-8" />
      <meta name="viewport" content="width=device-width, initial-scale=1" />
      <title>Sign in to the demo</title>
      <style>
        ${style}
      </style>
    </head>
    <body>
      <main>
        <h1>Sign in to the demo</h1>
        <div>Sign in with your company account.</div>
        ${message && html`<p role="alert">${message}</p>`}
        <form method="post">
          <label for="user">User name</label>
          <input id="user" name="user" autocomplete="username" autocapitalize="none" required ${user ? '' : 'autofocus'} value="${user}" />
          <label for="password">Password</label>
          <input id="password" name="password" type="password" autocomplete="current-password" required ${user && 'autofocus'} />
          <button>Sign in</button>
          <button name="cancel" value="1" formnovalidate>Cancel</button>
        </form>
      </main>
    </body>
  </html>`;
