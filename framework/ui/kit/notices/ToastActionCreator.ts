import './ToastActionCreator.css';
import { FIELD } from '../fields/keepFieldVisible';
import { followTopLayer, topLayer } from '../popups/topLayer';
import { text } from '../text';

export type ToastType = 'info' | 'success' | 'warn' | 'error';
const SIGNS: Readonly<Record<ToastType, string>> = {
  info: 'info',
  success: 'success',
  warn: 'alert',
  error: 'error',
};
const SHORTEST_MS = 5000;
const MS_FOR_A_LETTER = 80;
const GRACE_MS = 1000;

/**
 * The place of the notices in the dialog opened last, or else in the page. One that stands when a dialog opens waits
 * under it, rather than jump to another edge.
 */
export function toastPlace(): HTMLElement {
  const layer = topLayer();
  const standing = layer.querySelector<HTMLElement>(':scope > .toasts');
  if (standing) return standing;
  const place = document.createElement('div');
  place.className = 'toasts';
  place.role = 'status';
  layer.append(place);
  return place;
}

followTopLayer((closed) => {
  const place = toastPlace();
  for (const toast of closed?.querySelectorAll<HTMLElement>(':scope > .toasts > .toast') ?? []) {
    toast.ariaLive = 'off'; // it was read out already
    place.append(toast);
  }
});

function iconOf(name: string, className = ''): SVGElement {
  const svg = document.createElementNS('http://www.w3.org/2000/svg', 'svg');
  const use = document.createElementNS('http://www.w3.org/2000/svg', 'use');
  svg.setAttribute('class', `icon ${className}`.trim());
  svg.setAttribute('aria-hidden', 'true');
  use.setAttribute('href', `#icon-${name}`);
  svg.append(use);
  return svg;
}

const NUMBER_WITH_HYPHEN = /(\S*-\d\S*)/;

/** Makes each number such as "P-7" a piece of its own, which goes to the next line as a whole. */
const inPieces = (message: string): (string | Node)[] =>
  message.split(NUMBER_WITH_HYPHEN).map((piece, index) => {
    if (index % 2 === 0) return piece;
    const whole = document.createElement('span');
    whole.textContent = piece;
    return whole;
  });

/** Whether a notice lies over the field that has the focus. */
function coversField(toast: HTMLElement): boolean {
  const field = document.activeElement;
  if (!field?.matches(FIELD)) return false;
  const [over, under] = [toast.getBoundingClientRect(), field.getBoundingClientRect()];
  return (
    over.left < under.right && under.left < over.right && over.top < under.bottom && under.top < over.bottom
  );
}

/**
 * A notice takes the place of one that stands with the same words or the same subject. An outcome stays beside news of what
 * has only begun: that may be late, or about the next try. Without a duration it stands as long as it takes to read.
 */
function show(
  content: readonly (string | Node)[],
  durationMs: number | undefined,
  type: ToastType = 'info',
  subject?: string,
): void {
  const toast = document.createElement('div');
  const words = document.createElement('p');
  const close = document.createElement('button');
  toast.className = 'toast is-new';
  words.append(...content.flatMap((part) => (typeof part === 'string' ? inPieces(part) : part)));
  close.type = 'button';
  close.className = 'btn-icon';
  close.ariaLabel = text('Button_Close', 'Close');
  close.append(iconOf('close'));
  toast.append(iconOf(SIGNS[type], `icon-${SIGNS[type]}`), words, close);

  // Nobody is hurried who reads it slowly or is about to close it.
  const end = (): void => {
    const isCovered = toast.isConnected && toast.parentElement !== toastPlace();
    if (isCovered || toast.matches(':hover, :focus-within')) setTimeout(end, GRACE_MS);
    else toast.remove();
  };
  const readingMs = (words.textContent?.length ?? 0) * MS_FOR_A_LETTER;
  setTimeout(end, durationMs ?? Math.max(SHORTEST_MS, readingMs));
  // It may name the way through the next screens, and stays over them. Whoever enters something under it has read it.
  const giveWay = (): void => {
    if (coversField(toast)) toast.remove();
    else if (toast.isConnected) setTimeout(giveWay, GRACE_MS);
  };
  setTimeout(giveWay, SHORTEST_MS);
  close.addEventListener('click', () => toast.remove());
  toast.addEventListener('animationend', () => toast.classList.remove('is-new'));
  for (const other of document.querySelectorAll<HTMLElement>('.toast')) {
    const isOvertaken =
      subject && other.dataset.subject === subject && (type !== 'info' || other.dataset.type === 'info');
    if (isOvertaken || other.textContent === toast.textContent) other.remove();
  }
  if (subject) Object.assign(toast.dataset, { subject, type });
  toastPlace().append(toast);
}

/** Short notices on the lower edge of the page, which go by themselves. */
export const ToastActionCreator = {
  displayToast(message: unknown, autoCloseMs?: number, type?: ToastType, subject?: string): void {
    show([typeof message === 'string' ? message : JSON.stringify(message)], autoCloseMs, type, subject);
  },

  /** Whether a notice about that subject still stands. */
  isShown: (subject: string): boolean =>
    [...document.querySelectorAll<HTMLElement>('.toast')].some((toast) => toast.dataset.subject === subject),

  // This app uses nothing of what follows.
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
