/** Icons whose picture points along the line of reading: right-to-left pages mirror them. */
export const DIRECTED_ICONS = new Set(
  (
    'attach bottom-aligned bullet-list cancel cart collapse-app-tray cut document drilldown duplicate ' +
    'expand-app-tray export first-page folder import last-page launch left-align left-text-align left-arrow ' +
    'new-document next-page number-list paste previous-page quote redo refresh right-align right-arrow ' +
    'right-text-align save search-folder search-list search send tack tree-collapse tree-expand undo unlocked ' +
    'add-grid-record add-grid-row additional-help bubble bullet-steps cascade change-font clear-screen script ' +
    'clockwise-90 close-cancel close-save contacts copy-from copy-mail copy-url counter-clockwise-90 create-report ' +
    'delete-grid-record delete-grid-row display employee-directory export-2 export-to-pdf generate-key ' +
    'get-more-rows group-selection headphones help helper-list-select history invoice-released language logout ' +
    'key lasso line-bar-chart line-chart new-expense-report new-payment-request new-time-sheet new-travel-plan ' +
    'no-attachment no-comment no-filter overlay-line pdf-file phone payment-request pie-chart queries quick-access ' +
    'refresh-current restore-user run-quick-access save-close save-new search-results-history select send-submit ' +
    'show-last-x-days special-item stacked timesheet unsubscribe update-preview zoom-100 zoom-in zoom-out ' +
    'caret-left caret-right'
  ).split(' '),
);
