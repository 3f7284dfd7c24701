/*
 * Opens the served app in a real browser and checks that its count of starts survives a reload,
 * that the server answers, and that the app still starts offline. Both tests share one browser but
 * open a context of their own, so neither finds the other's stored data.
 */
import { chromium } from 'playwright';
import { afterAll, beforeAll, expect, inject, test } from 'vitest';
import { chromiumPath } from '../tools/setup.mjs';

let browser: Awaited<ReturnType<typeof chromium.launch>>;
beforeAll(async () => {
  browser = await chromium.launch({ executablePath: chromiumPath(), args: ['--no-sandbox'] });
});
afterAll(() => browser.close());

test('the app starts, keeps its data and reaches the server', async () => {
  const context = await browser.newContext({ serviceWorkers: 'block' });
  const page = await context.newPage();
  await page.goto(inject('address'));
  await page.getByText('start 1, server says hello').waitFor();
  await page.reload();
  await page.getByText('start 2, server says hello').waitFor();
  expect(await page.title()).toBe('Vokaline');
});

test('the installed app starts with the server stopped', async () => {
  const context = await browser.newContext();
  const page = await context.newPage();
  await page.goto(inject('address'));
  // The offline reload is answered by the service worker, so it has to be ready first.
  await page.evaluate(() => navigator.serviceWorker.ready);
  await context.setOffline(true);
  await page.reload();
  await page.getByText('Failed to fetch').waitFor();
});
