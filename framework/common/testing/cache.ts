import { type SqlCall, SqlDatabase } from 'platform/sql/database';
import type { MemoryDevice } from 'platform/sql/memory';
import { setEnvironment } from '../../core/environment';

/** Starts the app on the device; it is killed once it has made so many calls into its databases. */
export function start(
  device: MemoryDevice,
  callsToLive = Number.POSITIVE_INFINITY,
  beforeCall: (op: string, name: string) => void = () => undefined,
): Promise<'killed'> {
  const run = device.start();
  let calls = 0;
  return new Promise((resolve) => {
    const call: SqlCall = async (op, name, ...rest) => {
      if (++calls > callsToLive) {
        device.kill();
        resolve('killed');
        return new Promise(() => undefined); // a killed app hears nothing more
      }
      beforeCall(op, name);
      return run(op, name, ...rest);
    };
    setEnvironment({
      openDatabase: (name) => SqlDatabase.open(call, name),
      setDatabaseAside: (name) => SqlDatabase.setAside(call, name),
    });
  });
}
