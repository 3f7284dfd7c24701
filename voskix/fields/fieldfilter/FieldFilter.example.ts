/*
 * Supplies `example` with a labelled input and three operators for a field filter. The second
 * operator is marked as selected, so the filter starts there instead of at the first, and `open`
 * shows the list through the filter's own dropdown.
 */
import { example } from '../../examples/Example';
import { FIELDFILTER_DEFAULTS } from './FieldFilter';

export default example({
  about: 'A dropdown before an input, which says how its value is to be compared.',
  control: 'fieldfilter',
  defaults: FIELDFILTER_DEFAULTS,
  settings: (data) => ({
    dataset: [
      { value: data.text('equals'), text: data.text('Is'), icon: 'filter-equals' },
      { value: data.text('below'), text: data.text('Is below'), icon: 'filter-less-than', selected: true },
      { value: data.text('above'), text: data.text('Is above'), icon: 'filter-greater-than' },
    ],
  }),
  events: 'filtered',
  draw: () => `
    <div class="field">
      <label for="stock">Pieces in the van</label>
      <input id="stock" class="host" value="5">
    </div>`,
  open: ({ ddApi }) => ddApi?.open(),
});
