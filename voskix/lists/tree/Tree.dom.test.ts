/*
 * Checks that a tree's markup, its records and the events it tells agree through clicks, calls,
 * loading and changes made by the page. Helpers turn the page into short strings, such as `a(b
 * new) c` from `outline`, so that one comparison covers order and nesting. Hooks and sources
 * answer through deferreds or kept callbacks, which lets a test choose when and in which order
 * answers come. Events arrive later than the call that causes them, so tests wait before they
 * compare what `hear` has noted. The last test makes seeded random changes and compares the
 * followed records with those after a full sync.
 */
import $ from 'jquery';
import { expect, test, vi } from 'vitest';
import { chanceOf, seedsUpTo } from '../../testing/seeded';
import type { TreeSource } from './settings';
import type { Tree, TreeBadge, TreeNode } from './Tree';
import { drawTree, idsOf, node, outline } from './testing/drawTree';

const iconOf = (id: string) => $(`#${id} > .icon-tree`).getIconName();
/**
 * Level, position and size of the group as screen readers get them: `3,2,2` is the second of two
 * nodes on the third level.
 */
const placeOf = (id: string) =>
  ['level', 'posinset', 'setsize'].map((name) => $(`#${id}`).attr(`aria-${name}`)).join();
function hear(tree: Tree): string[] {
  const heard: string[] = [];
  tree.element.on(
    'selected unselected expanded collapsed',
    (event, { data }) => void heard.push(`${event.type} ${data.id}`),
  );
  return heard;
}

// Entities stay as they are and tags become text. Only the drawing of an icon is kept, and it
// loses its `onload`.
test.each([
  ['Nuts &amp; bolts', 'Nuts &amp; bolts'],
  ['<b>Pump</b> &amp; more', '&lt;b&gt;Pump&lt;/b&gt; &amp; more'],
  [
    '<i>Pump<svg onload="run()"><use href="#icon-info"></use></svg>',
    '&lt;i&gt;Pump<svg><use href="#icon-info"></use></svg>',
  ],
])('the label %s is drawn as %s, also a second time', (text, markup) => {
  // The second drawing shows whether text is escaped twice, which would turn `&amp;` into
  // `&amp;amp;`. The script address must end up as `#`.
  drawTree({ dataset: [{ text, href: 'javascript:run()' }] }).updated();
  expect([$('.tree-text').html(), $('.tree a').attr('href')]).toEqual([markup, '#']);
});

// The `pending` badge shows no text. A colour given as the type becomes the background and not a
// class, and a colour with a second declaration behind it sets no background.
test.each<[TreeBadge, string, string, string]>([
  [{ text: 3, type: 'pending' }, 'badge tree-badge round pending', '', ''],
  [{ text: '12', type: '#ff0000' }, 'badge tree-badge', '12', 'rgb(255, 0, 0)'],
  [{ text: 'new', backColor: 'red; position: fixed' }, 'badge tree-badge', 'new', ''],
])('draws the badge %j', (badge, ...expected) => {
  drawTree({ dataset: [node('a', { badge })] });
  const [drawn] = $('.tree-badge');
  expect([drawn?.className, drawn?.textContent, drawn?.style.backgroundColor]).toEqual(expected);
});

test('only an open disabled folder disables its children', () => {
  drawTree({
    dataset: [true, false].map((open) =>
      node(`${open}`, { open, disabled: true, children: [node(`in-${open}`)] }),
    ),
  });
  // The ids `true` and `false` come from the flag `open`. `in-false` is missing, since its folder
  // is closed.
  expect(idsOf(':has(> .is-disabled)')).toBe('true in-true false');
});

test('a click selects and toggles a folder, and says each once', async () => {
  const tree = drawTree();
  const heard = hear(tree);
  $('#pump').trigger('click');
  expect([idsOf('.is-open'), iconOf('pump'), placeOf('shaft')]).toEqual([
    'plant pump',
    'open-folder',
    '3,2,2',
  ]);
  // The full list is compared, so an event told twice would fail here, and so would the wrong
  // order.
  await vi.waitFor(() => expect(heard).toEqual(['expanded pump', 'selected pump']));
  // The second click closes the folder but leaves it selected, and `updated` must keep both.
  $('#pump').trigger('click');
  tree.updated();
  expect([idsOf('.is-open'), idsOf('.is-selected'), iconOf('pump')]).toEqual([
    'plant',
    'pump',
    'closed-folder',
  ]);
});

test('a key that the tree answers scrolls nothing, and the page hears it', () => {
  drawTree({ dataset: [node('a'), node('b')] });
  const heard: boolean[] = [];
  $('body').on('keydown.heard', (event) => void heard.push(event.isDefaultPrevented()));
  // The events are cancelable, as otherwise `isDefaultPrevented` would stay false for a key that
  // the tree does answer. `PageDown` is left to the page.
  for (const key of ['ArrowDown', 'PageDown'])
    $('#a')[0]?.dispatchEvent(new KeyboardEvent('keydown', { key, bubbles: true, cancelable: true }));
  $('body').off('.heard');
  expect(heard).toEqual([true, false]);
});

test('hooks decide on the selection, never on the toggle', () => {
  const answer = $.Deferred();
  const tree = drawTree({
    onExpand: () => false,
    onCollapse: () => answer,
    onBeforeSelect: (link) => !link.is('#van'),
  });
  tree.toggleNode($('#pump'));
  tree.selectNode($('#van'));
  // The text `FALSE` counts as the flag false, so `plant` closes.
  tree.toggleNode($('#plant'), null, { isExpandNode: 'FALSE' });
  // Both toggles have taken place, although `onExpand` said no and `onCollapse` has not answered
  // yet. Nothing is selected so far.
  expect([idsOf('.is-open'), idsOf('.is-selected')]).toEqual(['pump', '']);
  answer.resolve(true);
  // The second `expand` must leave the folder open, where a toggle would close it.
  $('#pump').collapse().expand().expand();
  expect([idsOf('.is-open'), idsOf('.is-selected'), $('#pump').attr('aria-expanded')]).toEqual([
    'plant pump',
    'plant',
    'true',
  ]);
});

test('a late answer selects its node, and leaves the focus where the user has gone on', () => {
  // Each question takes the next deferred: the first is for `van`, the second for `pump`.
  const answers = [$.Deferred(), $.Deferred()];
  drawTree({ onBeforeSelect: () => answers.shift() });
  const [first, second] = answers;
  const field = $('<input>').appendTo('body');
  $('#van').trigger('focus').trigger('click');
  // The user moves to the field before the answer comes. Further down nobody leaves `pump`, and
  // the focus stays on it.
  field.trigger('focus');
  first?.resolve(true);
  expect([idsOf('.is-selected'), document.activeElement]).toEqual(['van', field[0]]);
  $('#pump').trigger('focus').trigger('click');
  second?.resolve(true);
  expect([idsOf('.is-selected'), document.activeElement?.id]).toEqual(['pump', 'pump']);
  field.remove();
});

test('a folder that `onBeforeSelect` refuses is toggled by a click, and not selected', () => {
  drawTree({ onBeforeSelect: () => false });
  $('#pump').trigger('click');
  expect([idsOf('.is-open'), idsOf('.is-selected')]).toEqual(['plant pump', '']);
});

test('a node that was unselected can be selected again', () => {
  drawTree({ expandTarget: 'icon' });
  // The second click takes the selection away, so the third has something to bring back. With
  // `expandTarget` set to the icon, this goes through clicks on the link.
  $('#van').trigger('click').trigger('click').trigger('click');
  expect(idsOf('.is-selected')).toBe('van');
});

test('with several selectable, folders follow their content and take it along', () => {
  // The mode is written in capitals on purpose of the check: the attribute has to work in either
  // case.
  const tree = drawTree({}, '<ul data-selectable="MULTIPLE">');
  // Each step gives what is clicked, the selected ids and the partly selected ones. `seal` alone
  // makes both folders around it partial; with `shaft` the folder `pump` is full, but `plant`
  // still lacks `valve`. A click on the partial `plant` clears it, and the next one selects all it
  // holds.
  const steps = [
    ['#pump > .icon', '', ''],
    ['#seal', 'seal', 'plant pump'],
    ['#shaft', 'pump seal shaft', 'plant'],
    ['#plant', '', ''],
    ['#plant', 'plant pump seal shaft valve', ''],
  ];
  for (const [target = '', ...expected] of steps) {
    $(target).trigger('click');
    expect([idsOf('.is-selected'), idsOf('.is-partial')], target).toEqual(expected);
  }
  // `fan` says nothing about its selection and takes that of the selected `plant`. `belt` says
  // false, which makes `pump` and `plant` partial.
  tree.addNode(node('fan', { parent: 'plant' }));
  tree.addNode(node('belt', { parent: 'pump', selected: false }));
  // A partial folder has no `selected` in its record: the value is undefined, not false.
  expect([idsOf('.is-partial'), tree.findById('fan')?.selected, tree.findById('pump')?.selected]).toEqual([
    'plant pump',
    true,
    undefined,
  ]);
});

test('a folder asks for its children until they come, and a tree that was drawn again drops them', () => {
  const answers: Parameters<TreeSource>[1][] = [];
  const dataset = [node('a', { children: [] }), node('b', { children: [] })];
  const tree = drawTree({
    dataset,
    showChildrenCount: true,
    source: (_request, respond) => answers.push(respond),
  });
  $('#a').trigger('click').trigger('click');
  tree.expandAll();
  expect([answers.length, tree.loading, idsOf('.is-open')]).toEqual([2, true, '']);
  // Both answers are for `a`, yet `x` and `y` may come in only once. `splice` empties the list, so
  // the next request stands at index 0 again.
  for (const answer of answers.splice(0)) answer([node('x'), node('y')]);
  expect([tree.loading, idsOf('.is-open'), $('.tree-children-count').text()]).toEqual([false, 'a', '2']);
  $('#b').trigger('click');
  // Drawn again while `b` still waits, which makes the answer below a late one.
  tree.updated();
  answers[0]?.([node('late')]);
  // The array that the page gave is left alone: `a` shows two nodes, while its record there still
  // has empty `children`.
  expect([outline(tree), dataset[0]?.children]).toEqual(['a(x y) b()', []]);
});

test.each(['single', 'multiple'] as const)(
  'fresh records keep what is open and selected, and tell only what they say themselves (%s)',
  async (selectable) => {
    // A function, so that each load gets new objects and nothing can be kept by way of the old
    // ones.
    const records = (): TreeNode[] => [node('a', { children: [node('b'), node('c')] }), node('d')];
    const tree = drawTree({ dataset: records(), selectable });
    tree.expandNode($('#a'));
    tree.selectNode($('#b'));
    // Lets the events of the two calls above pass, so that `hear` notes only what the new records
    // cause.
    await new Promise((done) => setTimeout(done));
    const heard = hear(tree);
    tree.loadData([node('new'), ...records()]);
    expect([idsOf('.is-open'), idsOf('.is-selected')]).toEqual(['a', 'b']);
    tree.updated({
      dataset: [node('a', { open: false, children: [node('b'), node('c', { selected: true })] })],
    });
    expect([idsOf('.is-open'), idsOf('.is-selected')]).toEqual(['', 'c']);
    // The closing of `a` and the loss of the selection on `b` are not told, and neither is
    // anything from the first load.
    await vi.waitFor(() => expect(heard).toEqual(['selected c']));
  },
);

test.each(['single', 'multiple'] as const)(
  'a page is told a choice that fresh records follow at once, and can go on with its node after others (%s)',
  async (selectable) => {
    const records = () => [node('a', { children: [node('x')] }), node('b')];
    const tree = drawTree({ dataset: records(), selectable });
    // A promise settles once, so this takes the first `selected` and passes over later ones, such
    // as that of a child.
    const chosen = new Promise<Required<TreeNode>>((tell) =>
      tree.element.on('selected', (_event, each) => tell({ ...each.data, node: each.node })),
    );
    tree.selectNode($('#a'));
    // The records are replaced before the event is told, so the event has to name a node that is
    // still of use.
    tree.loadData(records());
    const { id, node: target } = await chosen;
    expect(id).toBe('a');
    // After two more loads `target` comes from records replaced long ago. It must still do as a
    // location, as a parent and as the node to update.
    for (let times = 0; times < 2; times++) tree.loadData(records());
    tree.addNode(node('c'), target, 'before');
    tree.addNode({ ...node('d'), parent: target });
    tree.updateNode({ node: target, text: 'e' });
    expect(outline(tree)).toBe('c e(x d) b');
  },
);

test('records can be stored as JSON, and their copies still name their node', () => {
  const tree = drawTree({ dataset: [node('a')] });
  const added = node('b');
  tree.addNode(added);
  const [, stored] = JSON.parse(JSON.stringify(tree.settings.dataset));
  // These three keys are all that JSON may show. The link that a record knows would not survive
  // being written as text, and must not appear there.
  const plain = { id: 'b', text: 'b', href: '#' };
  expect([stored, JSON.parse(JSON.stringify(added))]).toEqual([plain, plain]);
  // A spread makes a new object, so the tree cannot rely on getting its own record back.
  tree.updateNode({ ...tree.findById('b'), text: 'c' });
  expect(outline(tree)).toBe('a c');
});

test('a folder that got a node before its children were loaded still loads them', () => {
  const tree = drawTree({
    dataset: [node('a', { children: [] })],
    source: (_request, respond) => respond([node('x'), node('known')]),
  });
  // Children added by hand must not make the folder look loaded. The redraw that follows must not
  // do so either.
  for (const id of ['known', 'new']) tree.addNode(node(id, { parent: 'a' }));
  tree.updated();
  expect(outline(tree)).toBe('a(known new)');
  // The first click loads. `known` is both in the answer and already there, and must appear once;
  // `x` goes before the added nodes. The further clicks must not load them a second time.
  $('#a').trigger('click').trigger('click').trigger('click');
  expect(outline(tree.updated())).toBe('a(x known new)');
});

// With single selection the node asked about last wins, whatever the order of the answers: `van`
// stays although `pump` is allowed after it. If `van` is refused, `pump` gets its turn. With
// multiple selection each allowed node is selected.
test.each([
  ['single', 'pump>yes van>yes', 'van'],
  ['single', 'van>yes pump>yes', 'van'],
  ['single', 'van>no pump>yes', 'pump'],
  ['multiple', 'van>yes tools>yes', 'tools van'],
])(
  'with %s selection, the answers "%s" to questions about pump, tools and van select %s',
  (mode, order, selected) => {
    const answers = new Map<string | undefined, JQuery.Deferred<boolean>>();
    const tree = drawTree(
      {
        onBeforeSelect: (link) => {
          const answer = $.Deferred<boolean>();
          answers.set(link[0]?.id, answer);
          return answer;
        },
      },
      `<ul data-selectable="${mode}">`,
    );
    // The questions are always put in this order, and only the answers below change theirs.
    for (const id of ['pump', 'tools', 'van']) tree.selectNode($(`#${id}`));
    for (const [id, answer] of order.split(' ').map((each) => each.split('>')))
      answers.get(id)?.resolve(answer === 'yes');
    expect(idsOf('.is-selected')).toBe(selected);
  },
);

// Each row gives the record, the location, the position, the outline and the place. Without a
// location the node goes to the end, `top` counts within the parent if there is one, and an
// unknown parent leaves the node at the end of the tree.
test.each<[TreeNode, string | undefined, 'after' | undefined, string, string]>([
  [{}, undefined, undefined, 'a(b) c new', '1,3,3'],
  [{}, 'top', undefined, 'new a(b) c', '1,1,3'],
  [{}, 'b', 'after', 'a(b new) c', '2,2,2'],
  [{ parent: 'a' }, 'top', undefined, 'a(new b) c', '2,1,2'],
  [{ parent: 'c', children: [node('d')] }, undefined, undefined, 'a(b) c(new(d))', '2,1,1'],
  [{ parent: 'unknown' }, undefined, undefined, 'a(b) c new', '1,3,3'],
])('adds %j at %s %s', (record, location, position, expected, place) => {
  const tree = drawTree({ dataset: [node('a', { children: [node('b')] }), node('c')] });
  tree.addNode(node('new', record), location, position);
  expect([outline(tree), placeOf('new')]).toEqual([expected, place]);
  // Draws from the records again, which shows that the node went to the same place in them as in
  // the markup.
  expect(outline(tree.updated())).toBe(expected);
});

test('updates text, icon, badge, children and enablement', () => {
  const tree = drawTree();
  tree.updateNode({ id: 'van', text: 'car', icon: 'icon-cart', badge: { text: 2, type: 'error' } });
  // The type `error` is not repeated and must stay. Two digits no longer fit the round form.
  tree.updateNode({ id: 'van', badge: { text: 10 } });
  tree.updateNode({ id: 'tools', children: [node('saw')] });
  tree.updateNode({ id: 'pump', children: null });
  tree.updateNode({ id: 'plant', enabled: false });
  // This has no effect while `plant` around it is disabled, as the ids below show.
  tree.updateNode({ id: 'valve', enabled: true });
  expect(outline(tree)).toBe('plant(pump valve) tools(saw) car');
  expect(['van', 'tools', 'pump'].map(iconOf)).toEqual(['cart', 'closed-folder', 'tree-node']);
  expect([$('.tree-badge.error:not(.round)').text(), idsOf(':has(> a.is-disabled)')]).toEqual([
    '10',
    'plant pump valve',
  ]);
  expect($('.tree [tabindex="0"]').attr('id')).toBe('tools');

  tree.updateNode({ id: 'van', icon: null, badge: { remove: 'true' } });
  // The stored state, unlike the update above, does enable `valve` within the disabled `plant`.
  tree.settings.originalEnablementState = [{ nodeId: 'valve', state: 'enabled' }];
  tree.restoreEnablementState();
  expect([iconOf('van'), $('.tree-badge').length, idsOf(':has(> a.is-disabled)')]).toEqual([
    'tree-node',
    0,
    'plant pump',
  ]);
  // Empty strings are values too: the icon goes back to the standard one, and the text becomes
  // empty instead of being ignored.
  for (const icon of ['icon-cart', '']) tree.updateNode({ id: 'van', icon, text: icon });
  expect([iconOf('van'), tree.findById('van')?.text]).toEqual(['tree-node', '']);
});

test("makes nodes of the page's markup, and keeps that markup through `updated`", () => {
  // The folder is marked open only on its inner list, the selection only on the item, and the
  // badge has no quotes around its key. The tree has to make sense of all three.
  const markup = `<ul><li><a id="a" href="#" data-own="1">&lt;A&gt;</a>
    <ul class="is-open"><li class="is-selected"><a id="b" class="icon-cart" data-badge="{text: 4}">B</a></li></ul></li></ul>`;
  const tree = drawTree({ dataset: null }, markup).updated();
  expect([outline(tree), iconOf('a'), iconOf('b'), placeOf('b')]).toEqual([
    '<A>(B)',
    'open-folder',
    'cart',
    '2,1,1',
  ]);
  // `data-own` is unknown to the tree, so it survives only if `updated` keeps the element. The
  // selected node is also the one that Tab reaches.
  expect([
    $('[data-own]').length,
    $('.tree-badge').text(),
    $('[aria-selected=true][tabindex="0"]').attr('id'),
  ]).toEqual([1, '4', 'b']);
});

test('`onBeforeSelect` can refuse also while a source has not answered', () => {
  const dataset = [node('plant', { children: [] }), node('van')];
  // This source never answers, so the tree is still loading when `van` is clicked.
  const tree = drawTree({ dataset, source: () => {}, onBeforeSelect: () => false });
  tree.expandNode($('#plant'));
  $('#van').trigger('click');
  expect([tree.loading, idsOf('.is-selected')]).toEqual([true, '']);
});

test('folders show how much of them is selected also while a source has not answered', () => {
  const tree = drawTree(
    {
      dataset: [node('late', { children: [] }), node('pump', { children: [node('seal'), node('shaft')] })],
      source: () => {},
    },
    '<ul data-selectable="multiple">',
  );
  tree.expandNode($('#late'));
  $('#seal').trigger('click');
  expect(idsOf('.is-partial')).toBe('pump');
});

/** What the records say, without the links. */
const plain = (records: readonly TreeNode[] | null | undefined): unknown[] =>
  (records ?? []).map(({ node: _node, children, ...record }) => ({
    ...record,
    ...(children && { children: plain(children) }),
  }));
/**
 * `ID` is replaced by `a` and by `b`, which gives two folders with distinct ids and one selected
 * child each.
 */
const BRANCH = `<li><a href="#" id="ID">ID</a><ul><li><a id="ID-1">One</a></li>
  <li class="is-selected"><a id="ID-2" class="icon-cart">Two</a></li></ul></li>`;

test.each(seedsUpTo(40))('after a click the dataset agrees with the markup, seed %i', (seed) => {
  // All choices come from the seed, so a failing run can be repeated exactly.
  const { below, oneOf } = chanceOf(seed);
  const signs = { useExpandTarget: below(2) === 0 };
  const mode = `<ul data-selectable="${oneOf(['single', 'multiple'])}">`;
  // Some seeds begin with records and the others with markup, since the dataset comes about
  // differently in each case.
  const tree =
    below(2) === 0
      ? drawTree(signs, mode)
      : drawTree(
          { dataset: null, ...signs },
          `${mode}${BRANCH.replaceAll('ID', 'a')}${BRANCH.replaceAll('ID', 'b')}</ul>`,
        );
  // Read anew at each call, because the changes below add, move and remove items.
  const items = () => tree.element.find('li').get();
  let count = 0;
  /** What a page may do to the markup by itself. */
  const changes: (() => unknown)[] = [
    () => $(oneOf(items())).find('.tree-text').first().text(`text ${count++}`),
    () => $(oneOf(items())).toggleClass('is-selected'),
    () => $(oneOf(items())).children('a').toggleClass('is-disabled'),
    () =>
      $(oneOf(items()))
        .children('a')
        .attr({ id: `id${count++}`, href: '#there' }),
    () => items().length > 3 && oneOf(items()).remove(),
    () => tree.element.append(oneOf(items())),
    () => tree.addNode(node(`new${count++}`), oneOf(['top', 'bottom'])),
    () => tree.addNode(node(`new${count++}`, { parent: $(oneOf(items())).children('a') })),
    () => tree.addToDataset(node(`lost${count++}`)),
    () => tree.updateNode({ node: $(oneOf(items())).children('a'), text: `updated ${count++}` }),
  ];
  for (let step = 0; step < 30; step++) {
    // About one step in three changes the page before the click, so the click has to notice what
    // happened without being told.
    if (below(3) === 0) oneOf(changes)();
    $(oneOf(items()))
      .children('a')
      .find(oneOf(['.tree-text', '.icon']))
      .first()
      .trigger('click');
    // Copied before `syncDataset` runs, as the comparison needs the records as the click left
    // them.
    const followed = plain(tree.settings.dataset);
    // Two steps in three go on without a sync, so that several changes and clicks can pile up
    // before the records are compared.
    if (below(3)) continue;
    tree.syncDataset();
    expect(followed, `step ${step}`).toEqual(plain(tree.settings.dataset));
  }
});
