/*
 * Shows the drop area with files made up in memory and a `send` that plays the server. `settings`
 * makes the files and `open` hands them over, so `settings` has to run first.
 */
import { example } from '../../examples/Example';
import { FILEUPLOADADVANCED_DEFAULTS } from './FileUploadAdvanced';

let files: File[] = [];

export default example({
  about: 'A drop area that checks files, uploads them and shows how far each has come.',
  control: 'fileuploadadvanced',
  defaults: FILEUPLOADADVANCED_DEFAULTS,
  settings(data) {
    const names = ['meter-reading.jpg', 'pressure-test.pdf', 'leak-at-the-flange.jpg', 'pump-noise.wav'];
    files = names.map(
      (name, index) => new File([new Uint8Array(412_000 * (index + 1))], data.text('') + name),
    );
    return {
      allowedTypes: 'jpg | png | pdf',
      // No server takes part: the uploads of this example are done, half way, or refused in turn.
      send(_formData, status) {
        status.setAbort();
        status.setProgress(60);
        // Index 0 is completed, 1 stays at 60% and 2 fails. The fourth file, a "wav", gets no
        // index, since its type is refused before.
        if (status.index % 3 === 0) status.setCompleted();
        if (status.index % 3 === 2) status.setFailed(data.text('The order is locked'));
      },
    };
  },
  events: 'filesdroped fileaborted filecompleteuploading filefailed fileremoved',
  draw: () => '<div class="fileupload-advanced"></div>',
  open: (upload) => upload.handleFileUpload(files),
});
