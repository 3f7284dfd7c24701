import { Control, control } from '../../core/Control';

/** A form made of several sections. It draws nothing itself: pages use it for the life cycle that controls share. */
@control('compositeform', {}, { plugin: false })
export class CompositeForm extends Control {}

declare global {
  interface VoskControls {
    compositeform: CompositeForm;
  }
}
