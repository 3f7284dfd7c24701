/*
 * Describes a sample form with one read-only, one disabled and two editable cells, and puts the
 * focus in one of the editable ones.
 */
import { example } from '../../examples/Example';
import './FormCompact';

/**
 * The state goes in as a bare attribute, so "readonly" gives an input that is read-only from the
 * start.
 */
const cell = (width: string, id: string, label: string, value: string, state = ''): string =>
  `<div class="columns ${width}"><label for="${id}">${label}</label><input id="${id}" value="${value}" ${state}></div>`;

export default example({
  about: 'A dense form whose cells show which input has the focus, and which cannot be changed.',
  control: 'formcompact',
  draw: () => `
    <div class="form-compact-container">
      <form>
        <div class="row">
          ${cell('one-third', 'compact-item', 'Item', 'P-100', 'readonly')}
          ${cell('two-thirds', 'compact-name', 'Description', 'Circulation pump')}
          ${cell('one-half', 'compact-quantity', 'Quantity', '1')}
          ${cell('one-half', 'compact-warehouse', 'Warehouse', 'Van 12', 'disabled')}
        </div>
      </form>
    </div>`,
  // The focus class comes from a focus event, not from the drawn markup, so the input has to be
  // focused here.
  open: (_control, host) => {
    host.find('#compact-name')[0]?.focus();
  },
  stays: ['.is-readonly', '.is-disabled', '.is-focused'],
});
