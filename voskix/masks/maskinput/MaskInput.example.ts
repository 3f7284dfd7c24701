import { example } from '../../examples/Example';
import { MASK_INPUT_DEFAULTS } from './MaskInput';

export default example({
  about: 'A field that takes only what fits its mask, and writes the rest of it by itself.',
  control: 'mask',
  defaults: { ...MASK_INPUT_DEFAULTS, process: '' },
  choices: { process: ['number', 'rangeNumber', 'date', 'rangeDate'] },
  settings: { process: 'date' },
  events: 'write.mask change',
  draw: () => `
    <div class="field">
      <label for="masked">Type some digits</label>
      <input type="text" id="masked" class="host" autocomplete="off">
    </div>`,
});
