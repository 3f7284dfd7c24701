/*
 * Sets up the step chart's example: four of seven steps done and the fifth under way, so "{0}"
 * becomes 3.
 */
import { example } from '../../examples/Example';
import { STEPCHART_DEFAULTS } from './StepChart';

export default example({
  about: 'How many steps are done, as a row of blocks.',
  control: 'stepchart',
  defaults: STEPCHART_DEFAULTS,
  choices: { completed: [0, 2, 4, 7], inProgress: [null, 3, 5] },
  settings: (data) => ({ steps: 7, completed: 4, inProgress: 5, extraText: data.text('{0} checks to go') }),
  draw: () => '<div class="step-chart"></div>',
});
