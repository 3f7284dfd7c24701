import { chartExample } from '../samples';

export default chartExample(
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
