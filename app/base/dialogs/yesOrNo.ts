import { text } from 'tavrin-common/ui/kit/text';

/** The buttons of a question that Yes or No answers. */
export const yesOrNo = () => ({ yes: text('Flag_Yes', 'Yes'), no: text('Flag_No', 'No') });
