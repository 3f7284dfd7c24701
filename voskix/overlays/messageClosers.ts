/** The buttons that close a toast or notification. Whoever presses one goes on with the list or cell that is open. */
export const MESSAGE_CLOSERS = '.toast > .btn-close, .notification-close';
