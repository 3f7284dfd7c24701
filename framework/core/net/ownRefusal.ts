import { environment } from '../environment';

/** What the app's own page has in it, and no network's. */
const MARK = 'id="react"';
const TIMEOUT_MS = 10_000;

/** Whether the web server that the app comes from answers just now. It lets everybody in. */
async function isHomeThere(): Promise<boolean> {
  const page = environment
    .ownPage()
    .then(async (answer) => answer.ok && (await answer.text()).includes(MARK));
  return new Promise((resolve) => {
    const cancel = environment.schedule(() => resolve(false), TIMEOUT_MS);
    void page
      .catch(() => false)
      .then(resolve)
      .finally(cancel);
  });
}

/**
 * Asks a server something for which it may refuse the user. A network may do that in every server's place, and refuses the
 * app's own page, too. The server is asked once more in between, since the network may have opened since the first time.
 */
export async function askAboutUser<T>(
  ask: () => Promise<T>,
  isRefusal: (answer: T) => boolean,
): Promise<{ readonly answer: T; readonly isOfNetwork: boolean }> {
  const first = await ask();
  if (!isRefusal(first)) return { answer: first, isOfNetwork: false };
  if (!(await isHomeThere())) return { answer: first, isOfNetwork: true };
  const answer = await ask();
  return { answer, isOfNetwork: isRefusal(answer) && !(await isHomeThere()) };
}
