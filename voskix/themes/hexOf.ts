import { channelsToHex } from '../core/colors';

/** Any colour text ("teal", "rgb(0 128 128)", "#088", "008080") as "#008080"; nothing for what is no colour. */
export function hexOf(color: string): string | undefined {
  if (/^#?([\da-f]{3}|[\da-f]{6})$/i.test(color)) return `#${color.replace('#', '')}`;
  // The browser reads the text: only an element in the page has a computed colour.
  const probe = document.createElement('span');
  probe.style.color = color;
  if (!probe.style.color) return undefined;
  document.documentElement.append(probe);
  const [, ...channels] = /^rgba?\((\d+), (\d+), (\d+)/.exec(getComputedStyle(probe).color) ?? [];
  probe.remove();
  return channels.length ? channelsToHex(channels) : undefined;
}
