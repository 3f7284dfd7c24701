/** A colour as charts and the colour picker read it. */
export interface Colour {
  readonly value: string;
}
/**
 * The order is that of the values in each `PALETTE` text: the position alone ties a value to its
 * shade.
 */
const SHADES = [10, 20, 30, 40, 50, 60, 70, 80, 90, 100] as const;
export type Shade = (typeof SHADES)[number];
type Shades = Readonly<Record<Shade, Colour>>;

/** The shades of each colour, from light to dark; the same values as in `css/tokens.css`. */
const PALETTE = {
  amber: '#fef2e0 #f9dfb7 #efc582 #dfa84a #c58a04 #956701 #7c5500 #634300 #4a3100 #342100',
  amethyst: '#f5f1ff #e7dcff #d5bfff #c09efc #a77dea #8156bf #6c43a5 #573388 #412467 #2d1849',
  azure: '#ecf4ff #d2e5fe #accfff #7eb5ff #4596ff #0e6ed6 #015ab6 #004894 #003470 #002351',
  emerald: '#e7f9ec #c7efd3 #9cdeb2 #6fc991 #3daf70 #06874d #00703e #015a31 #014323 #002e16',
  graphite: '#f1f4f7 #e0e3e7 #c9ccd0 #b0b3b6 #94979a #6f7174 #5b5e61 #484b4e #35373a #232528',
  ruby: '#feefee #fed9d6 #feb7b4 #ff8c8a #f15f63 #c4343e #a9202e #8b1221 #690916 #4a050d',
  slate: '#ecf5fe #d4e5f7 #becee0 #a5b5c6 #8999a9 #647382 #515f6e #3e4c5a #2b3846 #1a2633',
  turquoise: '#e6f7f8 #c5eced #99dadd #6bc3c8 #36a9af #068186 #036b70 #025559 #023f42 #002c2e',
} as const;
type ColourName = keyof typeof PALETTE;

/**
 * The sixth value of amber, #956701, becomes shade 60. The casts hide a text with too few or too
 * many values from the type check, so each needs exactly ten, with single spaces between.
 */
const shadesOf = (values: string): Shades =>
  Object.fromEntries(values.split(' ').map((value, i) => [SHADES[i], { value }])) as unknown as Shades;
/**
 * White is a single colour without shades, so it stands outside `PALETTE` and `ColourName`.
 */
const palette = {
  ...(Object.fromEntries(
    Object.entries(PALETTE).map(([name, values]) => [name, shadesOf(values)]),
  ) as unknown as Readonly<Record<ColourName, Shades>>),
  white: { value: '#ffffff' },
};

export interface ColourTable {
  /**
   * All tables share this one object; they differ only in brand and status.
   */
  readonly palette: typeof palette;
  readonly brand: { readonly primary: { readonly alt: Colour } };
  readonly status: Readonly<Record<'danger' | 'warning' | 'caution' | 'success', Colour>>;
}

/**
 * All five parameters are plain strings, so swapped arguments would still compile.
 */
function table(
  brand: string,
  danger: string,
  warning: string,
  caution: string,
  success: string,
): ColourTable {
  return {
    palette,
    brand: { primary: { alt: { value: brand } } },
    status: {
      danger: { value: danger },
      warning: { value: warning },
      caution: { value: caution },
      success: { value: success },
    },
  };
}

/**
 * Classic and new tables of the same mode have equal status colours and differ only in the brand.
 * To keep them alike, change a status colour in both.
 */
export const classicLightColors = table('#2578a9', '#c2262b', '#a34a00', '#e8ab10', '#11713c');
export const classicDarkColors = table('#7cc4ee', '#ff8b84', '#ffb067', '#f2b51d', '#5fd08c');
export const classicContrastColors = table('#134d71', '#9b0f16', '#7a3600', '#ffc21f', '#00542a');
export const newLightColors = table('#0066d4', '#c2262b', '#a34a00', '#e8ab10', '#11713c');
export const newDarkColors = table('#6fb2ff', '#ff8b84', '#ffb067', '#f2b51d', '#5fd08c');
export const newContrastColors = table('#0054b1', '#9b0f16', '#7a3600', '#ffc21f', '#00542a');
