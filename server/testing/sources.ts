import { readdirSync, readFileSync } from 'node:fs';

const house = new URL('../../', import.meta.url);

/** The app's own sources by their path, without what only tests use. */
export function sources(): Map<string, string> {
  const files = ['framework', 'app'].flatMap((folder) =>
    readdirSync(new URL(folder, house), { recursive: true, encoding: 'utf8' }).map(
      (file) => `${folder}/${file}`,
    ),
  );
  return new Map(
    files
      .filter(
        (file) => /\.tsx?$/.test(file) && !/node_modules|dist\/|\.test\.|\.bench\.|\/testing\//.test(file),
      )
      .map((file) => [file, readFileSync(new URL(file, house), 'utf8')]),
  );
}
