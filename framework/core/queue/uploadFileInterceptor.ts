import type { FileInformation, RequestOptions, SendHook } from '../types';

let putFileIn: SendHook | undefined;

/** A queued upload is stored with the description of its file; the file itself is put in when it is sent. */
export const uploadFileInterceptor = {
  registerFunction(hook: SendHook): void {
    putFileIn = hook;
  },
  /** Gives the request with its file in it, or null when the queue has to wait, as it does without a hook. */
  async complete(options: RequestOptions, file: FileInformation | null): Promise<RequestOptions | null> {
    if (!file) return options;
    return (await putFileIn?.(options, file)) ?? null;
  },
};
