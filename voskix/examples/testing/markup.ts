/** Markup for the controls whose examples show them on an element that does not ask for them. */
export const MARKUP: Readonly<Record<string, string>> = {
  blockgrid: '<div class="blockgrid"></div>',
  button: '<button class="btn-primary">Send</button>',
  contextualactionpanel: '<button class="contextual-action-panel-trigger">Read</button>',
  emptymessage: `<div class="empty-message" data-options="{title: 'No jobs'}"></div>`,
  hierarchy: '<div class="hierarchy"></div>',
  lookup: '<input class="lookup">',
  mask: '<input data-mask="###">',
  popdown: '<button data-popdown>Read</button><div class="popdown"></div>',
  tooltip: '<span title="Sent at noon">Sent</span>',
  tree: '<ul class="tree"></ul>',
};
