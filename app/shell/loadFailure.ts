import { hideSplash } from 'platform/screen';

/** Says that the app's program did not load or start. It needs nothing of that program: no React, no translations. */
export function showLoadFailure(error: unknown): void {
  console.error(error);
  const element = (tag: string, properties: object): HTMLElement =>
    Object.assign(document.createElement(tag), properties);
  const notice = element('main', { className: 'empty-state', role: 'alert' });
  notice.append(
    element('h1', { textContent: 'The app cannot start.' }),
    element('p', { textContent: 'What you have saved is kept.' }),
    element('button', {
      className: 'btn-primary',
      textContent: 'Try again',
      onclick: () => location.reload(),
    }),
  );
  document.body.prepend(notice);
  hideSplash();
}
