/*
 * Supplies the sparkline's example: one series of ten plain numbers, lowest 3.4 and highest 5.4,
 * listed under seven variant names.
 */
import { chartExample } from '../samples';

export default chartExample(
  'A small line without axes, which shows a trend.',
  [
    'sparkline-medianrange-n-peak',
    'sparkline',
    'sparkline-dots',
    'sparkline-peak',
    'sparkline-dots-n-peak',
    'sparkline-minmax',
    'sparkline-medianrange',
  ],
  (data) => ({
    dataset: [{ name: data.text('Pressure'), data: [4.1, 4.3, 3.9, 4.6, 5.4, 4.8, 4.2, 3.4, 4, 4.4] }],
  }),
);
