import { files } from 'platform/files';

const urlOf = (folder: string, name: string): string => `device:/cache/${folder}/${name}`;

/** Texts that the server can give again, such as pictures in base64. */
export const CacheTextFile = {
  // This app uses nothing of what follows.
  async read(folder: string, name: string): Promise<string> {
    return (await files.file(urlOf(folder, name))).text();
  },
  async write(folder: string, name: string, text: string): Promise<void> {
    await files.write(urlOf(folder, name), text);
  },
};
