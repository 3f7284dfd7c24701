import { getString } from '../../common/facts/texts';

/** A kind or state of requests in the user's language. The server's log and the device's changes name them in English. */
export const requestWord = (word: string): string => getString(`Request_${word.replaceAll(' ', '')}`, word);
