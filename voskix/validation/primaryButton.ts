import $ from 'jquery';
import { isEmpty, isValid } from './fields';

/** Disables a dialog's primary button while one of its fields is invalid, or required and empty. */
export function setPrimaryBtn(container: JQuery, button: JQuery): void {
  const fields = container.find('[data-validate]').not('.datagrid-filter-wrapper *, :disabled');
  // A select or check box may be hidden behind what is drawn in its place.
  const shown = [...fields].map((each) => $(each)).filter((field) => field.is(':visible, select, :checkbox'));
  const isBlocked = shown.some((field) => (field.hasClass('required') && isEmpty(field)) || !isValid(field));
  button.attr('disabled', isBlocked ? 'disabled' : null);
}
