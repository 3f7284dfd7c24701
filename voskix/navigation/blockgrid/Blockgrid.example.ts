/*
 * Defines a demo of the block grid with made-up parts, whose pictures are drawn on a canvas and
 * passed on as data URLs, so no image files are needed.
 */
import { example } from '../../examples/Example';
import { BLOCKGRID_DEFAULTS } from './Blockgrid';

const PARTS = [
  'Shaft seal',
  'Gasket',
  'Ball bearing',
  'O-ring',
  'Washer',
  'Filter ring',
  'Valve seat',
  'Bushing',
];

/** A drawn ring stands for the photograph of a part. */
function picture(index: number): string {
  const canvas = Object.assign(document.createElement('canvas'), { width: 320, height: 240 });
  const pen = canvas.getContext('2d');
  if (!pen) return '';
  // Index 5 gives hue 375, which wraps round to 15, and a line of 14 + 1 × 12 = 26 pixels. Line
  // widths repeat after four parts.
  pen.strokeStyle = `hsl(${200 + index * 35} 35% 50%)`;
  pen.lineWidth = 14 + (index % 4) * 12;
  pen.arc(160, 120, 64, 0, 2 * Math.PI);
  pen.stroke();
  return canvas.toDataURL();
}

export default example({
  about: 'Records as a grid of blocks with pictures, to select from and to page through.',
  control: 'blockgrid',
  defaults: BLOCKGRID_DEFAULTS,
  choices: { selectable: [false, 'single', 'multiple'] },
  // Eight parts at six per page fill one page and leave two for the next; the size of 12 shows
  // them all at once.
  settings: ({ text, url }) => ({
    selectable: 'multiple' as const,
    paging: true,
    pagerSettings: { pagesize: 6, pagesizes: [6, 12] },
    dataset: PARTS.map((name, index) => ({
      title: text(name),
      subtitle: text(`${index + 2} in the van`),
      image: url(picture(index)),
    })),
  }),
  events: 'selected deselected',
  draw: () => '<div></div>',
});
