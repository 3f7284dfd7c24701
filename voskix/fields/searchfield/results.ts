// The field's autocomplete, and the lines that the field adds to its list.
import $ from 'jquery';
import { translate } from '../../locale/translate';
import { AUTOCOMPLETE_DEFAULTS, Autocomplete, type ResultRecord } from '../autocomplete/Autocomplete';
import { show } from '../autocomplete/choosing';
import { dropRequests } from '../autocomplete/source';
import type { SearchField } from './SearchField';

/** Makes the autocomplete, where the field has something to search in. */
export function buildAutocomplete(field: SearchField): void {
  const { settings, element } = field;
  const source = settings.source ?? settings.resultsCallback ?? undefined;
  field.autocomplete = undefined;
  if (!source && !element.attr('data-autocomplete')) return;
  const own = Object.entries(settings).filter(
    ([key]) => key in AUTOCOMPLETE_DEFAULTS || key === 'attributes',
  );
  field.autocomplete = field.own(new Autocomplete(element, { ...Object.fromEntries(own), source }));
  // An address is taken out of the markup, and the next build needs it again.
  if (!source) settings.source = field.autocomplete.settings.source;
}

export function bindResults(field: SearchField): void {
  const { wrapper, autocomplete } = field;
  field.on('cleared', () => {
    if (autocomplete) dropRequests(autocomplete);
    autocomplete?.closeList();
    delete field.settings.value;
  });
  field.on('beforepopulated', (_event, results: readonly ResultRecord[]) => {
    if (!results.length) field.addNoneLink();
    else if (field.settings.showAllResults) field.addMoreLink();
  });
  field.on('listopen listclose', ({ type }) => field.setClass(wrapper, 'popup-is-open', type === 'listopen'));
  field.on('selected', (_event, anchor?: JQuery, record?: ResultRecord) => {
    // A lookup on the same input tells of its rows under this name.
    if (record && anchor?.jquery && anchor.hasClass('more-results'))
      field.settings.allResultsCallback?.(record);
  });
}

function addLink(field: SearchField, name: string, text: JQuery): JQuery {
  const link = $('<a href="#" tabindex="-1" role="option">').addClass(name).append(text);
  field.autocomplete?.list?.append($('<li role="presentation">').append(link));
  // These lines are no results, so the field shows nothing of them.
  return link.on('highlighted', () => field.autocomplete && show(field.autocomplete, ''));
}

/** Ends the list with a link to all results. Choosing it leaves the term in the field. */
export function addMoreLink(this: SearchField): void {
  const { list, maxWidth } = this.autocomplete ?? {};
  if (!list || list.find('.more-results').length) return;
  list.append($('<li class="separator" role="presentation">').css('width', maxWidth ?? ''));
  const term = $('<span class="display-value">').text(this.text);
  const text = $('<span>')
    .text(`${translate('AllResults')} "`)
    .append(term, '"');
  this.moreLink = addLink(this, 'more-results', text);
}

export function addNoneLink(this: SearchField): void {
  if (this.autocomplete?.list?.find('.no-results').length !== 0) return;
  this.noneLink = addLink(this, 'no-results', $('<span>').text(translate('NoResults')));
  this.noneLink
    .attr({ disabled: 'disabled', 'aria-disabled': 'true' })
    .parent()
    .addClass('is-placeholder is-disabled');
}
