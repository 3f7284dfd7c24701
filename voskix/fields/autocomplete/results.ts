// From candidates to the records that the template shows, and from a chosen item back to its record.
import $ from 'jquery';
import { escapeHTML } from '../../core/escape';
import { deepCopy } from '../../core/objects';
import { stripHTML } from '../../core/sanitize';
import type { Autocomplete } from './Autocomplete';
import { type Candidate, DEFAULT_AUTOCOMPLETE_TEMPLATE, type ResultRecord } from './settings';

/** The fields of a shown record as they were before they became markup. */
const plainFields = new WeakMap<object, ResultRecord>();

/** The record of each line in a list. Two lines may have the same value. */
export const lineRecords = new WeakMap<HTMLElement, ResultRecord>();

export function templateOf({ element, settings: { template } }: Autocomplete): string {
  const isMarkup = typeof template === 'string' && /<|\{\{/.test(template);
  const named = (holder: unknown): string =>
    (typeof holder === 'string' ? $(document).find(holder) : $((holder ?? []) as JQuery)).text();
  return (
    named(element.attr('data-tmpl')) ||
    (isMarkup ? template : named(template)) ||
    DEFAULT_AUTOCOMPLETE_TEMPLATE
  );
}

/** The records of the candidates that match the term. */
export function resultsOf(
  autocomplete: Autocomplete,
  term: string,
  items: readonly Candidate[],
): ResultRecord[] {
  const { resultIteratorCallback, displayResultsCallback } = autocomplete.settings;
  return (autocomplete.listFilter.filter(items, term) || []).map((item, index) => {
    const candidate = typeof item === 'string' ? { label: item, value: item } : deepCopy(item);
    const record = resultIteratorCallback(candidate, index);
    return typeof displayResultsCallback === 'function' ? record : asMarkup(autocomplete, record, term);
  });
}

/** Escapes the fields that the template takes as markup, and marks the term. */
function asMarkup({ settings, tmpl }: Autocomplete, record: ResultRecord, term: string): ResultRecord {
  const { highlightMatchedText, highlightCallback, filterMode, caseSensitive } = settings;
  const alias = record.highlightTarget;
  const marked = highlightMatchedText ? (alias ?? 'label') : undefined;
  const isMarkup = (field: string): boolean =>
    field === marked || tmpl.includes(`{{{${field}}}}`) || tmpl.includes(`{{&${field}}}`);
  const plain: ResultRecord = {};
  let shown = { ...record };
  for (const field of new Set(['label', alias ?? 'label'])) {
    if (!isMarkup(field) || record[field] === undefined) continue;
    plain[field] = record[field];
    shown[field] = escapeHTML(String(record[field]));
  }
  if (marked) {
    const outcome = highlightCallback(shown, { filterMode, caseSensitive, term, alias });
    shown = typeof outcome === 'string' ? { ...shown, [marked]: outcome } : outcome;
  }
  plainFields.set(shown, { label: record.label, ...plain });
  return shown;
}

/** The record that a list item stands for, completed from the item, and with plain texts again. */
export function recordOf(anchor: JQuery, dataset: readonly Candidate[]): ResultRecord {
  const item = anchor.closest('li');
  const [index, value] = [item.attr('data-index'), item.attr('data-value')];
  const hasValue = (each: Candidate): boolean =>
    String(typeof each === 'string' ? each : each.value) === value;
  const own = item[0] && lineRecords.get(item[0]);
  const found = own ?? (index === undefined ? dataset.findLast(hasValue) : dataset[Number(index)]);
  const record: ResultRecord = typeof found === 'object' ? { ...found } : {};
  const plain = typeof found === 'object' && plainFields.get(found);
  if (plain) Object.assign(record, plain);
  else if (typeof record.label === 'string') record.label = stripHTML(record.label);
  if (index === undefined && found !== undefined) record.value = value;
  if ((record.value ?? '') === '') record.value = anchor.text().trim();
  if (record.highlightTarget) return record;
  const place = index === undefined ? undefined : Number(index);
  return {
    ...record,
    highlightTarget: 'label',
    index: place,
    listItemId: `ac-list-option${place ?? ''}`,
    hasValue: true,
  };
}
