/*
 * Shows one record as a completion bar with a target line. Of the total of 200, the parts take 65%
 * and 20%, which leaves 15% empty, and the line stands at 75%, within the remaining part.
 */
import { controlOf } from '../../core/Control';
import { chartExample } from '../samples';

const completion = chartExample(
  'A bar of what is done and what remains, with or without a target.',
  ['completion-target', 'completion', 'targeted-achievement'],
  (data) => ({
    dataset: [
      {
        name: data.text('Hours of the service contract'),
        completed: { value: 130, text: data.text('used') },
        remaining: { value: 40, text: data.text('planned'), tipText: data.text('Two more visits') },
        targetline: { value: 150, text: data.text('budget') },
        total: { value: 200 },
      },
    ],
  }),
);

export default {
  ...completion,
  // The chart puts a tooltip control on each bar; this one shows the tipText.
  open: (_chart, host) => controlOf(host.find('.remaining').first(), 'tooltip')?.show(),
} satisfies typeof completion;
