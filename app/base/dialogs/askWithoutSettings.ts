import { text } from 'tavrin-common/ui/kit/text';
import { ask } from './ask';

/** Says what work is like while nobody knows the office's settings, and asks about it. true: the first button. */
export const askWithoutSettings = (yes: string, no: string, subject?: string): Promise<boolean | undefined> =>
  ask({
    subject,
    title: text('Label_Warning', 'Warning'),
    message: text(
      'MessageBox_ErrorConfigRetrieval',
      'Error retrieving the configurations for your application',
    ),
    details: text(
      'MessageBox_WithoutSettings',
      'Without them there is no safety check, no time is reported by itself, and changes wait until you send them. Go on all the same?',
    ),
    yes,
    no,
  });
