/*
 * Sets up the example for the header colour; its choices are the names that the theme offers when
 * this module loads.
 */
import { example } from '../../examples/Example';
import './Personalize';
import { theme } from '../theme';

export default example({
  about: 'Changes the look of the whole page. The theme is chosen above; here, the colour of the header.',
  control: 'personalize',
  defaults: { colors: '' },
  choices: { colors: Object.keys(theme.personalizationColors()) },
  settings: { colors: 'default' },
  events: 'colorschanged',
  draw: () => '<p>The colour stays until another one is chosen.</p>',
});
