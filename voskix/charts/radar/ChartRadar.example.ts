/*
 * Gives the radar's example: two series rated on the same five skills, each value standing at its
 * skill's position.
 */
import { chartExample, series } from '../samples';

const SKILLS = ['Pumps', 'Electrics', 'Welding', 'Cooling', 'Controls'];

export default chartExample(
  'Several qualities of each series, on axes that meet in the middle.',
  ['radar'],
  (data) => ({
    dataset: [
      series(data, 'Team North', SKILLS, [4, 3, 5, 2, 4]),
      series(data, 'Team Harbour', SKILLS, [2, 5, 3, 4, 3]),
    ],
  }),
);
