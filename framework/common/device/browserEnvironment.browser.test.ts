import { expect, test } from 'vitest';
import { environment } from '../../core/environment';
import { startBrowserEnvironment } from './browserEnvironment';

test('the core finds its databases and its protected store in the browser', async () => {
  await startBrowserEnvironment();
  const database = await environment.openDatabase('joined');
  const { rows } = await database.exec('SELECT 1 AS one');
  expect(rows).toEqual([{ one: 1 }]);
  await environment.secrets.set('token', 'x');
  expect(environment.secrets.get('token')).toBe('x');
  expect(environment.connectionType()).not.toBe('none');
});
