import { text } from 'tavrin-common/ui/kit/text';
import { ask } from './ask';
import { yesOrNo } from './yesOrNo';

/** Asks once whether values that look like a slip are right, each doubt on a line of its own. True at once without any. */
export async function confirmDoubts(...doubts: readonly (string | undefined)[]): Promise<boolean> {
  const lines = doubts.filter(Boolean);
  if (!lines.length) return true;
  const message = [...lines, text('MessageBox_Continue')].join('\r\n');
  return (await ask({ title: text('Label_Warning'), message, ...yesOrNo() })) === true;
}
