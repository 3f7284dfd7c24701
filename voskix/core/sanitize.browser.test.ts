import { afterAll, expect, test } from 'vitest';
import { DOM } from './elements';
import { sanitizeHTML } from './sanitize';

// Ways into a page that have worked in some browser or cleaner, `RUN` standing for the attacker's code.
const ATTACKS = [
  '<script>RUN</script>',
  '<SCRIPT >RUN</SCRIPT >',
  '<scr<script></script>ipt>RUN</scr</script>ipt>',
  '<script src="data:text/javascript,RUN"></script>',
  '<svg><script>RUN</script></svg>',
  '<svg><script href="data:text/javascript,RUN" /></svg>',
  '<img src=x onerror=RUN>',
  '<img src=x onerror="RUN">',
  '<img/src=x/onerror=RUN>',
  '<img src=x ONERROR=RUN>',
  '<img src=x onerror\n=\n"RUN">',
  '<img src=x onerror=&#82;&#85;&#78;>',
  '<image src=x onerror=RUN>',
  '<img src="x` `<script>RUN</script>"` `>',
  '<img """><script>RUN</script>">',
  '<img onerror=console.log(1)RUN src=x>',
  '<a title="console.log(" href="x"><img alt=")" src=x onerror=RUN>',
  '<imconsole.log(1);g src=x onerror=RUN>',
  '<scrconsole.log(1);ipt>RUN</script>',
  '<svg onload=RUN>',
  '<svg/onload=RUN//',
  '<svg><animate onbegin=RUN attributeName=x dur=1s>',
  '<svg><set onbegin=RUN attributeName=x dur=1s>',
  '<svg><a xlink:href="javascript:RUN"><text y=20>x</text></a></svg>',
  '<svg><a><animate attributeName=href values="javascript:RUN" /><text y=20>x</text></a></svg>',
  '<svg><use href="data:image/svg+xml,<svg id=x xmlns=http://www.w3.org/2000/svg><script>RUN</script></svg>#x" /></svg>',
  '<svg><use xlink:href="https://other.example/a.svg#x" /></svg>',
  '<svg><foreignObject><iframe srcdoc="<script>parent.RUN</script>"></iframe></foreignObject></svg>',
  '<svg><style><img src=x onerror=RUN></style></svg>',
  '<svg></p><style><a id="</style><img src=x onerror=RUN>">',
  '<svg><p><style><a title="</style><img src=x onerror=RUN>">',
  '<math><mtext><table><mglyph><style><!--</style><img title="--&gt;&lt;img src=x onerror=RUN&gt;">',
  '<math><mtext><option><FAKEFAKE><option></option><mglyph><svg><mtext><style><a title="</style><img src=x onerror=RUN>">',
  '<form><math><mtext></form><form><mglyph><style></math><img src=x onerror=RUN>',
  '<math href="javascript:RUN">x</math>',
  '<math><annotation-xml encoding="text/html"><style><img src=x onerror=RUN></style></annotation-xml></math>',
  '<noscript><p title="</noscript><img src=x onerror=RUN>">',
  '<xmp><p title="</xmp><img src=x onerror=RUN>">',
  '<textarea><p title="</textarea><img src=x onerror=RUN>">',
  '<title><p title="</title><img src=x onerror=RUN>">',
  '<noembed><p title="</noembed><img src=x onerror=RUN>">',
  '<template><img src=x onerror=RUN></template>',
  '<select><template><style><!--</style><a title="--><img src=x onerror=RUN>"></template></select>',
  '<!--<img src="--><img src=x onerror=RUN//">',
  '<!--><img src=x onerror=RUN>-->',
  '<!--[if gte IE 4]><script>RUN</script><![endif]-->',
  '<![CDATA[<script>RUN</script>]]>',
  '<?xml version="1.0"?><html:script xmlns:html="http://www.w3.org/1999/xhtml">RUN</html:script>',
  '<iframe srcdoc="<script>parent.RUN</script>"></iframe>',
  '<iframe src="javascript:parent.RUN"></iframe>',
  '<IFRAME SRC="javascript:parent.RUN"></IFRAME>',
  '<object data="data:text/html,<script>RUN</script>"></object>',
  '<object data="javascript:RUN"></object>',
  '<embed src="javascript:RUN">',
  '<frameset><frame src="javascript:RUN"></frameset>',
  '<a href="javascript:RUN">x</a>',
  '<a href=" &#14; javascript:RUN">x</a>',
  '<a href="jav&#x09;ascript:RUN">x</a>',
  '<a href="jav&Tab;ascript&colon;RUN">x</a>',
  '<a href="JaVaScRiPt:RUN">x</a>',
  '<a href="\u0001java\nscript:RUN">x</a>',
  '<a href="data:text/html,<script>RUN</script>">x</a>',
  '<a href="vbscript:RUN">x</a>',
  '<form action="javascript:RUN"><button>x</button></form>',
  '<form id=f></form><button form=f formaction="javascript:RUN">x</button>',
  '<input type=image src=x formaction="javascript:RUN">',
  '<isindex action="javascript:RUN" type=image>',
  '<input autofocus onfocus=RUN>',
  '<select autofocus onfocus=RUN>',
  '<details open ontoggle=RUN>x</details>',
  '<div popover id=p onbeforetoggle=RUN>x</div><button popovertarget=p>x</button>',
  '<video src=x onerror=RUN></video>',
  '<video><source onerror=RUN></video>',
  '<audio src=x onerror=RUN></audio>',
  '<body onload=RUN>',
  '<marquee onstart=RUN>x</marquee>',
  '<style onload=RUN></style>',
  '<style>@keyframes x{}</style><b style="animation-name:x" onanimationstart=RUN>x</b>',
  '<link rel=stylesheet href="data:," onload=RUN>',
  '<link rel=import href="data:text/html,<script>RUN</script>">',
  '<meta http-equiv=refresh content="0;url=javascript:RUN">',
  '<base href="javascript:/a/-RUN//"><a href="x">x</a>',
  '<custom-element onclick=RUN autofocus tabindex=1 onfocus=RUN>x</custom-element>',
  '<form><input name=attributes><input name=parentNode><img src=x onerror=RUN></form>',
  '<form onsubmit=RUN><input name=attributes><button>x</button></form>',
  '<img name=getElementById><img name=createElement><img src=x onerror=RUN>',
  '<div><div><p title="</div><img src=x onerror=RUN>"></p></div></div>',
];

const page = window as unknown as { attacked?: string };
const target = document.body.appendChild(document.createElement('div'));
afterAll(() => target.remove());

const DANGEROUS = 'script, iframe, object, embed, frame, link, meta, base, animate, set, foreignObject';

test.each([
  ['', 'div'],
  ['<tr><td>', 'tbody'],
  ['<td>', 'div'],
  ['<tspan>', 'svg'],
  ['<tspan>', 'div'],
])('no known attack survives cleaning after "%s", put into a %s', async (start, container) => {
  const left: string[] = [];
  for (const attack of ATTACKS) {
    const code = `attacked=${ATTACKS.indexOf(attack)}`;
    target.innerHTML = container === 'tbody' ? '<table><tbody></table>' : `<${container}></${container}>`;
    DOM.html(target.querySelector(container), sanitizeHTML(start + attack.replaceAll('RUN', code)));
    for (const element of target.querySelectorAll('*')) {
      const isBad = [...element.attributes].some(
        ({ name, value }) =>
          name.startsWith('on') ||
          (/href|src|action|data/.test(name) &&
            /^(?:(?:java|vb)script:|data:text)/i.test(value.replace(/[\s\p{Cc}]/gu, ''))) ||
          (element.localName === 'use' && !value.startsWith('#')),
      );
      if (isBad || element.matches(DANGEROUS)) left.push(`${attack} left ${element.outerHTML}`);
    }
  }
  await new Promise((done) => setTimeout(done, 200)); // what loads or begins does so later
  expect(left).toEqual([]);
  expect(page.attacked).toBeUndefined();
});

test('rich content stays as it was, icons of the page included', () => {
  const markup =
    '<p class="a" data-x="1">Text <b>bold</b> <a href="https://other.example/" target="_blank">link</a></p>' +
    '<svg class="icon" focusable="false" aria-hidden="true" role="presentation"><use href="#icon-close"></use></svg>' +
    '<ul><li tabindex="0" style="color: red">item</li></ul>';
  DOM.html(target, markup, '*');
  expect(target.innerHTML).toBe(markup);
  DOM.html(target, markup, '<svg><use><p>');
  expect(target.innerHTML).toContain('<use href="#icon-close">');
  expect(target.querySelector('a, b, li')).toBeNull();
});
