/*
 * Times the line chart with 5,000 points against a hand-written SVG of the same data. Both ways
 * draw into a fresh host and go through the same run, which measures from before the drawing until
 * the browser has laid out the dots, then checks their number and cleans up.
 */
import $ from 'jquery';
import { test } from 'vitest';
import { page } from 'vitest/browser';
import { compare } from '../../../tools/compare';
import '../../css/index.css';
import '../../locale/english';
import { Line } from './Line';

/**
 * The values stay between 100 and 949, so they fit the fixed axis of 0 to 1000 in the plain page.
 */
const READINGS = Array.from({ length: 5000 }, (_, minute) => ({
  name: `Minute ${minute}`,
  value: 500 + 400 * Math.sin(minute / 90) + ((minute * 37) % 50),
}));

/** Draws into a host, and gives what ends the drawing. */
type Way = (host: HTMLElement) => { destroy(): void } | undefined;

const ours: Way = (host) => new Line(host, { dataset: [{ name: 'Pressure', data: READINGS }] });

/** The least hand-written page that shows the same, in the same styles: axes, line, dots and legend. */
const plain: Way = (host) => {
  const width = host.clientWidth - 94;
  const xOf = (position: number) => Math.round(((position + 0.5) * width * 10) / READINGS.length) / 10;
  // Maps 0 to 242 and 1000 to 0, rounded to one decimal: 500 lands at 121.
  const yOf = (value: number) => Math.round(2420 - value * 2.42) / 10;
  const places = READINGS.map(({ value }, position) => [xOf(position), yOf(value)]);
  const rows = [0, 200, 400, 600, 800, 1000].map(
    (value) =>
      `<line x2="${width}" y1="${yOf(value)}" y2="${yOf(value)}"/><text x="-40" y="${yOf(value)}">${value}</text>`,
  );
  const names = [0, 600, 1200, 1800, 2400, 3000, 3600, 4200, 4800].map(
    (position) => `<text x="${xOf(position)}" y="260">${READINGS[position]?.name}</text>`,
  );
  host.className = 'chart-container';
  // Each place turns into "x,y" when the list is joined, so the path reads M, then pairs parted by
  // L.
  host.innerHTML = `<svg class="chart-drawing"><g transform="translate(78,30)">
    <g class="axis">${rows.join('')}${names.join('')}</g>
    <g class="line-group is-painted" color="#004894"><path class="line" d="M${places.join('L')}"/>${places
      .map(([x, y]) => `<circle class="dot" cx="${x}" cy="${y}" r="5"/>`)
      .join('')}</g></g></svg>
    <div class="chart-legend"><button class="chart-legend-item">Pressure</button></div>`;
  return undefined;
};

const run = (way: Way) => () => {
  const host = document.body.appendChild(document.createElement('div'));
  // Reading the box settles the layout of the empty host before the clock starts.
  host.getBoundingClientRect();
  const start = performance.now();
  const chart = way(host);
  // This read forces the new drawing to be laid out while the clock still runs; otherwise that
  // work would go uncounted.
  host.querySelector('.dot:last-of-type')?.getBoundingClientRect();
  const ms = performance.now() - start;
  if (host.querySelectorAll('.dot').length !== READINGS.length) throw new Error('Dots are missing');
  chart?.destroy();
  $(host).remove();
  return { ms };
};

test('5,000 dots', async () => {
  // A fixed viewport gives both ways the same width.
  await page.viewport(820, 900);
  await compare('a line chart of 5,000 dots, beside a hand-written one', {
    bare: run(plain),
    ours: run(ours),
    rounds: 31,
    limit: 1.5,
  });
});
