/*
 * Sets up a demonstration of the font picker with three styles, the first falling back to the
 * default 'p' tag; opening goes through menuAPI, as the picker has no open method itself.
 */
import { example } from '../../examples/Example';
import { FontPickerStyle } from './FontPicker';

export default example({
  about: 'A menu button that offers text styles, each shown as it looks.',
  control: 'fontpicker',
  settings: (data) => ({
    styles: [
      new FontPickerStyle('text', data.text('Report text')),
      new FontPickerStyle('section', data.text('Section'), 'h3'),
      new FontPickerStyle('reading', data.text('Meter reading'), 'pre'),
    ],
  }),
  events: 'font-selected',
  draw: () => '<div><button type="button" class="btn fontpicker host"></button></div>',
  open: (picker) => picker.menuAPI?.open(),
});
