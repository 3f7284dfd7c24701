/*
 * Shows a search field with categories, a go button and a clear button over a short list of parts,
 * with "pump" already searched for.
 */
import { example } from '../../examples/Example';
import { SEARCHFIELD_DEFAULTS } from './SearchField';

const PARTS = ['Pump seal 40 mm', 'Pump impeller', 'Circulation pump', 'Pressure gauge', 'Ball valve'];

export default example({
  about: 'A search input with results, categories, a clear button and a go button.',
  control: 'searchfield',
  defaults: SEARCHFIELD_DEFAULTS,
  settings: (data) => ({
    source: PARTS.map(data.text),
    categories: [{ name: data.text('Van'), checked: true }, data.text('Depot'), data.text('Item master')],
    showCategoryText: true,
    showGoButton: true,
    clearable: true,
  }),
  events: 'requestend selected cleared',
  draw: () => `
    <div class="field">
      <label for="material">Material</label>
      <input id="material" class="searchfield host" placeholder="Name or number">
    </div>`,
  open({ autocomplete, settings }, host) {
    // Setting a value by code fires no event, so change is triggered for checkContents to notice
    // the text.
    host.val('pump').trigger('change');
    autocomplete?.openList('pump', settings.source as never);
  },
  stays: ['.searchfield-wrapper'],
});
