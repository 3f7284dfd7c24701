/*
 * Describes an example donut of faults, whose center label has a tooltip.
 */
import { chartExample, faults } from '../samples';

export default chartExample('The shares of a whole, around a label.', ['donut', 'pie'], (data) => ({
  dataset: [{ ...faults(data), centerLabel: data.markup('90 faults') }],
  showCenterTooltip: true,
}));
