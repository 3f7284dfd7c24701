import './signInWindow.css';

/** The page "oauth.html", where a sign-in server sends its answer, tells us its address here. */
const CHANNEL = 'platform-sign-in';
const CLOSED_CHECK_MS = 300;

export interface SignInTexts {
  question: string;
  signIn: string;
  cancel: string;
}
const TEXTS: SignInTexts = {
  question: 'Sign in on a page of its own',
  signIn: 'Sign in',
  cancel: 'Cancel',
};

export class SignInWindowError extends Error {
  override name = 'SignInWindowError';
  constructor(
    readonly reason: 'unreachable' | 'closed',
    message: string,
  ) {
    super(message);
  }
}

/** The only address to which a server may send its answer: pages of other sites cannot be seen. */
export const signInCallbackUrl = (): string =>
  new URL(`${import.meta.env.BASE_URL}oauth.html`, location.href).href;

const openEmpty = (): Window | null => globalThis.open?.('', '_blank', 'popup') ?? null;
let prepared: Window | null = null;

/**
 * Opens the window within the tap itself, for the `signInAt` that follows: browsers refuse one that comes later, and
 * on a busy device a second passes quickly. The function it gives closes a window that was not needed.
 */
export function prepareSignInWindow(): () => void {
  prepared = openEmpty();
  return () => {
    prepared?.close();
    prepared = null;
  };
}
function takePrepared(): Window | null {
  const page = prepared;
  prepared = null;
  return page?.closed ? null : page;
}

/**
 * Opens a server's authorization page in a window and gives the address it comes back to, with the code or the
 * error in its query. Rejects with a `SignInWindowError`, or as the signal says.
 */
export async function signInAt(
  authorizationUrl: string,
  { signal, texts }: { signal?: AbortSignal; texts?: Partial<SignInTexts> } = {},
): Promise<string> {
  const url = new URL(authorizationUrl);
  // Any other kind could run in the still empty window, which belongs to our own page.
  if (!/^https?:$/.test(url.protocol)) throw new Error(`Not an address to sign in at: ${url.protocol}`);
  const state = crypto.randomUUID(); // tells our answer from one that somebody else set off
  url.searchParams.set('state', state);

  const page = takePrepared() ?? openEmpty() ?? (await openOnTap({ ...TEXTS, ...texts }));
  try {
    signal?.throwIfAborted();
    // A window does not tell that its page failed to load. The server's first page may be the app's own, which is on the
    // device: only the path that is wanted tells whether the server answers.
    const probe = url.origin + url.pathname;
    const asked = fetch(probe, { mode: 'no-cors', credentials: 'omit', cache: 'no-store', signal });
    await asked.catch((error: unknown) => {
      signal?.throwIfAborted();
      throw new SignInWindowError('unreachable', `${url.origin} does not answer: ${error}`);
    });
    page.opener = null; // the other site gets no hold of our page
    page.location.href = url.href;
    return await answerOf(page, state, signal);
  } finally {
    page.close();
  }
}

function answerOf(page: Window, state: string, signal?: AbortSignal): Promise<string> {
  const channel = new BroadcastChannel(CHANNEL);
  let closedCheck: ReturnType<typeof setInterval> | undefined;
  let wasClosed = false;
  const answer = new Promise<string>((resolve, reject) => {
    channel.addEventListener('message', ({ data }: MessageEvent<unknown>) => {
      const url = typeof data === 'string' && URL.canParse(data) ? new URL(data) : undefined;
      if (url?.searchParams.get('state') === state) resolve(url.href);
    });
    closedCheck = setInterval(() => {
      // A closed window counts at the second check only: the page's answer may come after its end.
      if (wasClosed) reject(new SignInWindowError('closed', 'The sign-in window was closed'));
      // Some sites cut the tie to their window, which then counts as closed while the user still types there.
      wasClosed = page.closed && document.hasFocus();
    }, CLOSED_CHECK_MS);
    signal?.addEventListener('abort', () => reject(signal.reason));
  });
  return answer.finally(() => {
    clearInterval(closedCheck);
    channel.close();
  });
}

/** Asks for a tap and opens the window then, for a browser that opens windows on a tap only. */
function openOnTap(texts: SignInTexts): Promise<Window> {
  const dialog = document.createElement('dialog');
  const question = document.createElement('p');
  const cancel = document.createElement('button');
  const signIn = document.createElement('button');
  dialog.className = 'sign-in-window';
  dialog.setAttribute('aria-label', texts.question);
  question.textContent = texts.question;
  cancel.textContent = texts.cancel;
  signIn.textContent = texts.signIn;
  signIn.className = 'is-next';
  signIn.autofocus = true;
  dialog.append(question, cancel, signIn);
  document.body.append(dialog);
  dialog.showModal();
  const opened = new Promise<Window>((resolve, reject) => {
    const giveUp = () => reject(new SignInWindowError('closed', 'Nobody opened the sign-in window'));
    signIn.addEventListener('click', () => {
      const page = openEmpty();
      if (page) resolve(page);
      else giveUp();
    });
    cancel.addEventListener('click', giveUp);
    dialog.addEventListener('close', giveUp); // Escape
  });
  return opened.finally(() => dialog.remove());
}
