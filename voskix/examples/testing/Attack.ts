import { isSafeUrl } from '../../core/addresses';
import { isPlainObject } from '../../core/objects';
import type { Data } from '../Example';

const RUN = 'attackRan()';
const IMAGE = `src="data:," alt="" onerror="${RUN}"`;
/** Breaks out of an attribute in either kind of quotes, then out of the tag; its brackets also break a pattern. */
const IN_TEXT = ` [(" data-from-text="' data-from-text='"><img data-from-text ${IMAGE}>`;
const IN_MARKUP = `<img ${IMAGE}><a href="javascript:${RUN}"></a>`;
const ADDRESS = ` jAva\tscript:${RUN}`;
const ADDRESS_ATTRIBUTES = ['href', 'xlink:href', 'src', 'action', 'formaction'];

declare global {
  var attackRan: (() => void) | undefined;
}

/** Hostile data for one life of an example, and the search for what it achieved. */
export class Attack {
  private readonly found = new Set<string>();
  private isUsed = false;

  readonly data: Data = {
    text: (value) => this.used(value + IN_TEXT),
    markup: (value) => this.used(value + IN_MARKUP),
    url: () => this.used(ADDRESS),
  };

  constructor() {
    globalThis.attackRan = () => void this.found.add('code from data ran');
  }

  /** Adds the attack to the words and placeholders of drawn markup. Numbers and templates stay as they are. */
  poison(stage: HTMLElement): void {
    const walker = document.createTreeWalker(stage, NodeFilter.SHOW_TEXT);
    for (let node = walker.nextNode(); node instanceof Text; node = walker.nextNode()) {
      const isWords = /\p{L}/u.test(node.data) && !node.parentElement?.matches('script, style');
      if (isWords && !node.data.includes(RUN)) node.appendData(IN_TEXT);
    }
    for (const field of stage.querySelectorAll('[placeholder]'))
      field.setAttribute('placeholder', field.getAttribute('placeholder') + IN_TEXT);
  }

  /** Notes settings that hold records of which none was marked as data: the attack would pass them by. */
  checkCoverage(settings: Readonly<Record<string, unknown>>): void {
    const name = Object.keys(settings).find((key) => holdsRecords(settings[key]));
    if (name && !this.isUsed) this.found.add(`no text of the setting "${name}" is marked with \`data.text\``);
  }

  /** Searches the page as it is now. */
  search(): void {
    for (const element of document.body.querySelectorAll('*')) {
      const place = `<${element.localName}> in .${element.parentElement?.closest('[class]')?.classList[0]}`;
      if (element.hasAttribute('data-from-text')) this.found.add(`text from data became markup: ${place}`);
      else if (element.getAttribute('onerror') === RUN) this.found.add(`markup was not cleaned: ${place}`);
      if (!ADDRESS_ATTRIBUTES.every((name) => isHarmless(element.getAttribute(name))))
        this.found.add(`an address was not checked: ${place}`);
      const isEscapedTwice = [...element.childNodes].some(
        (node) => node instanceof Text && node.data.includes('&lt;img data-from-text'),
      );
      if (isEscapedTwice && !element.closest('textarea, pre, code'))
        this.found.add(`text from data was escaped twice: ${place}`);
    }
  }

  /** Describes what the attack achieved, once the images that it may have made have failed to load. */
  async results(): Promise<string[]> {
    await new Promise((done) => Object.assign(new Image(), { onerror: done, src: 'data:,' }));
    return [...this.found];
  }

  private used(value: string): string {
    this.isUsed = true;
    return value;
  }
}

/** Whether an address is safe, or at least not the attack's: its images have a "data:" address on purpose. */
const isHarmless = (address: string | null): boolean => isSafeUrl(address) || !address?.includes(RUN);

const holdsRecords = (value: unknown): boolean =>
  Array.isArray(value) &&
  value.some((item) => isPlainObject(item) && Object.values(item).some((each) => typeof each === 'string'));
