/*
 * Opens a pooled database, runs one statement, then reports ready.
 */
import sqlite3InitModule from '@sqlite.org/sqlite-wasm';

const sqlite = await sqlite3InitModule();
const pool = await sqlite.installOpfsSAHPoolVfs({});
new pool.OpfsSAHPoolDb('/core').exec('SELECT 1');
globalThis.postMessage('ready');
