// The same file with the offline core on it. "?fill" first puts reference tables of 100,000 rows into it.
import { startBrowserEnvironment } from 'tavrin-common/common/device/browserEnvironment';
import { environment } from 'tavrin-common/core/environment';
import { zelk } from 'tavrin-common/core/zelk';

await startBrowserEnvironment();
await zelk.init();
performance.mark('ready');

if (location.search === '?fill') {
  const database = await environment.openDatabase('core');
  const rows = Array.from({ length: 5_000 }, (_, i) => [`KEY${i}`, `Text of row ${i}`]);
  for (let table = 0; table < 20; table++) {
    await database.batch([
      { sql: `CREATE TABLE "NewBasedata_T${table}"(PrimaryKey TEXT PRIMARY KEY, Description TEXT)` },
      { sql: `INSERT INTO "NewBasedata_T${table}" VALUES(?, ?)`, lists: rows },
    ]);
  }
  performance.mark('filled');
}
