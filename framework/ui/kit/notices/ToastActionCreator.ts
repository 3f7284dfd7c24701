import './ToastActionCreator.css';
import { followTopLayer, topLayer } from '../popups/topLayer';
import { text } from '../text';

export type ToastType = 'info' | 'success' | 'warn' | 'error';
const SIGNS: Readonly<Record<ToastType, string>> = {
  info: 'info',
  success: 'success',
  warn: 'alert',
  error: 'error',
};
const SHOWN_MS = 5000;
const GRACE_MS = 1000;
let container: HTMLElement | undefined;

/** The place of all notices. It follows the topmost dialog, or they would vanish behind it. */
export function toastContainer(): HTMLElement {
  if (!container) {
    container = document.createElement('div');
    container.id = 'toast-container';
    container.role = 'status';
    followTopLayer(() => container && topLayer().append(container));
  }
  if (!container.isConnected) topLayer().append(container);
  return container;
}

function iconOf(name: string, className = ''): SVGElement {
  const svg = document.createElementNS('http://www.w3.org/2000/svg', 'svg');
  const use = document.createElementNS('http://www.w3.org/2000/svg', 'use');
  svg.setAttribute('class', `icon ${className}`.trim());
  svg.setAttribute('aria-hidden', 'true');
  use.setAttribute('href', `#icon-${name}`);
  svg.append(use);
  return svg;
}

function show(content: readonly (string | Node)[], durationMs = SHOWN_MS, type: ToastType = 'info'): void {
  const toast = document.createElement('div');
  const words = document.createElement('p');
  const close = document.createElement('button');
  toast.className = 'toast is-new';
  words.append(...content);
  close.type = 'button';
  close.className = 'btn-icon';
  close.ariaLabel = text('Button_Close', 'Close');
  close.append(iconOf('close'));
  toast.append(iconOf(SIGNS[type], `icon-${SIGNS[type]}`), words, close);

  // Nobody is hurried who reads it slowly or is about to close it.
  const end = (): void => {
    if (toast.matches(':hover, :focus-within')) setTimeout(end, GRACE_MS);
    else toast.remove();
  };
  setTimeout(end, durationMs);
  close.addEventListener('click', () => toast.remove());
  toast.addEventListener('animationend', () => toast.classList.remove('is-new'));
  toastContainer().append(toast);
}

/** Short notices on the lower edge of the page, which go by themselves. */
export const ToastActionCreator = {
  displayToast(message: unknown, autoCloseMs?: number, type?: ToastType): void {
    show([typeof message === 'string' ? message : JSON.stringify(message)], autoCloseMs, type);
  },
  displayToastWithTitleAndMessage(toast: {
    title: string;
    description: string;
    duration?: number;
    type?: ToastType;
  }): void {
    const title = document.createElement('b');
    title.textContent = toast.title;
    show([title, document.createElement('br'), toast.description], toast.duration, toast.type);
  },
};
