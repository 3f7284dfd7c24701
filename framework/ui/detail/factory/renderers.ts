import { choiceFields } from './choiceFields';
import { listFields } from './listFields';
import { valueFields } from './valueFields';

/** What draws each type of control. It is a map, because the server may name any type, also "constructor". */
export const renderers = new Map(Object.entries({ ...valueFields, ...choiceFields, ...listFields }));

/** A list takes the whole width of its tab. */
export const isListType = (controlType: string): boolean => Object.hasOwn(listFields, controlType);
