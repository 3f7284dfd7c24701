import type { BrowserContext } from 'playwright';
import { SERVER_PATHS } from 'tavrin-server/paths';

/** Runs in the page: reports each key or raw value that takes the place of a text, however briefly. */
function reportRawTexts(): void {
  const raw = /\b[A-Z][A-Za-z]+_[A-Za-z]\w*|\b(undefined|null|NaN|Invalid Date)\b|\[object |\{\d\}/;
  const spoken = ['aria-label', 'title', 'placeholder', 'alt'];
  const check = (node: Node): void => {
    if (/^(style|script)$/i.test(node.nodeName)) return;
    const texts = node instanceof Element ? spoken.map((name) => node.getAttribute(name)) : [node.nodeValue];
    for (const text of texts) if (text && raw.test(text)) console.error(`No text for people: ${text}`);
  };
  const checkAll = (node: Node): void => {
    if (node.parentElement?.closest('style, script') || node instanceof Comment) return;
    check(node);
    node.childNodes.forEach(checkAll);
  };
  new MutationObserver((changes) => {
    for (const { type, target, addedNodes } of changes)
      if (type === 'childList') addedNodes.forEach(checkAll);
      else check(target);
  }).observe(document, { subtree: true, childList: true, characterData: true, attributeFilter: spoken });
}

/** The browser itself notes each request that the network has let down, which is no fault of the app. */
const isServerOutOfReach = (text: string, url: string): boolean =>
  text.startsWith('Failed to load resource: net::') &&
  (SERVER_PATHS.test(new URL(url).pathname) || url.includes('/managed-config'));

/** Collects the errors of the console, those that nobody has caught, and keys that stand in place of a text. */
export async function watchForFaults(browser: BrowserContext, faults: string[]): Promise<void> {
  browser.on('weberror', (thrown) => faults.push(thrown.error().stack ?? String(thrown.error())));
  browser.on('console', (said) => {
    const { url } = said.location();
    if (said.type() === 'error' && !isServerOutOfReach(said.text(), url))
      faults.push(`${said.text()} ${url}`);
  });
  await browser.addInitScript(reportRawTexts);
}
