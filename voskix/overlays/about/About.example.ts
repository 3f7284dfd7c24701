/*
 * Describes an example of the about box with sample texts, a button as host and a click on it to
 * open the box.
 */
import { example } from '../../examples/Example';
import { ABOUT_DEFAULTS } from './About';

export default example({
  about: 'The box that names the application, its version and the device.',
  control: 'about',
  defaults: ABOUT_DEFAULTS,
  settings: (data) => ({
    appName: data.text('Field Service'),
    productName: data.text('Mobile client'),
    version: data.text('3.2.0'),
    content: data.markup('<p>Questions? Call the <b>service desk</b>.</p>'),
    website: data.url('https://www.example.com'),
  }),
  draw: () => '<button type="button" class="btn-secondary">About</button>',
  open: (_about, host) => host.trigger('click'),
  // With a button as host, close() would keep the dialog; destroy() takes the modal down as well.
  end: (about) => about.destroy(),
  stays: ['.modal.about'],
});
