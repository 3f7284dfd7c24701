/*
 * Supplies the example of a progress bar, which takes its accessible name from the text above it;
 * 14 of 20 gives the value 70.
 */
import { example } from '../../examples/Example';
import { PROGRESS_DEFAULTS } from './Progress';

export default example({
  about: 'A bar that shows how far some work has come.',
  control: 'progress',
  defaults: PROGRESS_DEFAULTS,
  draw: () => `
    <div class="field">
      <span class="label" id="download-label">Orders for today, 14 of 20</span>
      <div class="progress"><div class="progress-bar host" data-value="70" aria-labelledby="download-label"></div></div>
    </div>`,
});
