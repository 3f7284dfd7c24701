// The least that opens the core's file.
import { openDatabase, startPlatform } from 'platform/start';

await startPlatform();
const database = await openDatabase('core');
await database.exec('SELECT 1');
performance.mark('ready');
