/*
 * Draws the sprite from the icon package and checks its text against the icon lists.
 */
import { expect, test } from 'vitest';
import { drawSprite, iconFaults, icons } from './build.mjs';

test('every name has a drawing, and no drawing brings a colour of its own', () => {
  expect(iconFaults()).toEqual([]);
  const sprite = drawSprite();
  for (const name of Object.keys(icons().entries))
    expect(sprite).toMatch(
      new RegExp(`<symbol id="icon-${name}" viewBox="0 0 24 24">(<g[^>]*>)?<(path|rect|circle)`),
    );
  // The logo is cut out first, since its circle has a hex fill.
  expect(sprite.replace(/<symbol id="icon-logo".*?<\/symbol>/, '')).not.toMatch(/="#/);
});
