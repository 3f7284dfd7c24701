// Asking the source for the candidates of what has been typed.
import $ from 'jquery';
import { stripTags } from '../../core/sanitize';
import type { Autocomplete } from './Autocomplete';
import type { Candidate, SourceResponse } from './settings';

type Request = JQuery.Deferred<string | Candidate[], string>;
/** Resolves with the term and the items; rejects with the term when the source fails or its answer is outdated. */
export type Outcome = JQuery.Promise<string | Candidate[], string>;

/** Asks the source once the typing pauses. The outcome stays pending when no request comes of it. */
export function getDataFromSource(this: Autocomplete): Outcome | false {
  if (this.isLoading()) return false;
  const request: Request = $.Deferred();
  this.loadingTimeout?.();
  this.loadingTimeout = this.after(this.settings.delay, () => {
    if (!this.isLoading() && this.isFocused) ask(this, request);
  });
  return request.promise();
}

/** Drops the request that waits and the one that runs, so that neither opens the list again. */
export function dropRequests(autocomplete: Autocomplete): void {
  autocomplete.loadingTimeout?.();
  autocomplete.lastTerm = undefined;
  if (autocomplete.isAsking) endRequest(autocomplete);
}

/** Tells those who show that the source is being asked, such as a busy indicator, that it is over. */
function endRequest(autocomplete: Autocomplete, ...answer: unknown[]): void {
  autocomplete.isAsking = false;
  autocomplete.ask('complete');
  autocomplete.raise('requestend', ...answer);
}

function ask(autocomplete: Autocomplete, request: Request): void {
  const { source, sourceArguments, filterMode } = autocomplete.settings;
  const term = String(autocomplete.element.val() ?? '');
  autocomplete.lastTerm = term;
  if (!term) {
    autocomplete.closeList();
    endRequest(autocomplete);
    return;
  }
  autocomplete.isAsking = true;
  autocomplete.ask('start');
  autocomplete.raise('requeststart', term);

  const isCurrent = autocomplete.ticket('source');
  const respond: SourceResponse = (answered, items, isSuccess) => {
    if (answered !== autocomplete.lastTerm) {
      request.reject(answered);
      return;
    }
    // The same term has been asked anew, and a failure would take its results away.
    if (!isCurrent()) return;
    endRequest(autocomplete, answered, items);
    if (isSuccess === false) request.reject(answered);
    else request.resolve(stripTags(answered), [items ?? []].flat());
  };

  if (typeof source === 'function') source(term, respond, sourceArguments as never);
  else if (!source) request.reject(term);
  else if (typeof source === 'object') respond(term, [source].flat(), true);
  else {
    const reading = (filterMode === 'keyword' ? readWords : read)(source, term);
    void reading.then((items) => respond(term, items ?? [], Boolean(items)));
  }
}

/** The candidates at an address; nothing when it cannot be read. */
const read = (address: string, term: string): Promise<Candidate[] | undefined> =>
  Promise.resolve($.getJSON(address + encodeURIComponent(term))).then(
    (reply: Candidate | Candidate[] | null) => [reply ?? []].flat(),
    () => undefined,
  );

/** Asks for each word by itself, and joins the replies once all are there. Nothing when none can be read. */
async function readWords(address: string, term: string): Promise<Candidate[] | undefined> {
  const words = term.split(' ').filter(Boolean);
  const replies = await Promise.all(words.map((word) => read(address, word)));
  if (words.length && !replies.some(Boolean)) return undefined;
  const items = replies.flatMap((reply) => reply ?? []);
  return [...new Map(items.map((item) => [JSON.stringify(item), item])).values()];
}
