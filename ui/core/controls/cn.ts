/** What begins with one of these sets what it says. */
const NAMES = `
(auto|col|divide|grid|max|min|scale|scroll|space)-[a-z]+ (outline|ring|underline)-offset bg-(center|clip|no-repeat)
border-(collapse|dashed) drop-shadow flex-wrap inset-ring justify-items outline-none row-start table-fixed text-(balance|ellipsis)
@?container accent align animate appearance aspect basis bg blur border bottom caret contain content cursor decoration delay
divide duration ease field fill filter float font forced from grayscale grow h indent isolate italic items leading left list
m[trbl] object opacity origin outline overscroll p[trbl] pointer resize right ring rotate scale select self shadow shrink stroke
tabular text to top touch tracking transform transition via w whitespace wrap z`;

/** What classes set, by their form: the first that fits counts. Any other class is left alone, as those of style sheets. */
const FORMS: [form: RegExp, sets: string][] = [
  [/^(block|contents|flex|grid|hidden|inline(-\w+)?|table)$/, 'display'],
  [/^(absolute|fixed|relative|static|sticky)$/, 'position'],
  [/^(in)?visible$/, 'visible'],
  [/^(line-through|underline)$/, 'line'],
  [/^(capitalize|uppercase)$/, 'case'],
  [/^truncate$/, 'overflow-x overflow-y text-ellipsis whitespace'],
  [/^line-clamp-.*/, 'clamp display overflow-x overflow-y'],
  [/^sr-only$/, 'sr position w h pt pr pb pl mt mr mb ml overflow-x overflow-y whitespace'],
  [/^([mp])-.*/, '$1t $1r $1b $1l'],
  [/^([mp])x-.*/, '$1r $1l'],
  [/^([mp])y-.*/, '$1t $1b'],
  [/^inset-x-.*/, 'right left'],
  [/^inset-y-.*/, 'top bottom'],
  [/^inset-(?!ring).*/, 'top right bottom left'],
  [/^border(-\d+)?$/, 'border-t border-r border-b border-l'],
  [/^border-x(-\d+)?$/, 'border-r border-l'],
  [/^border-y(-\d+)?$/, 'border-t border-b'],
  [/^(border-[trbl])(-\d+)?$/, '$1'],
  [/^rounded-([tb])(-.*)?$/, '$1l $1r'],
  [/^rounded-([lr])(-.*)?$/, 't$1 b$1'],
  [/^rounded-([tb][lr])(-.*)?$/, '$1'],
  [/^rounded(-.*)?$/, 'tl tr bl br'],
  [/^size-.*/, 'w h'],
  [/^((gap|overflow|translate)-[xy])-.*/, '$1'],
  [/^(gap|overflow|translate)-.*/, '$1-x $1-y'],
  [/^scroll-(bare|y)$/, 'overflow-x overflow-y'],
  [/^flex-(col|row).*/, 'direction'],
  [/^flex-(?!wrap).*/, 'grow shrink basis'],
  [/^place-(content|items)-.*/, '$1 justify-$1'],
  [/^content-\[.*/, 'shown'],
  [/^justify-(?!items).*/, 'justify-content'],
  [/^text-(center|left|right)$/, 'alignment'],
  [/^text-(\d?x[ls]|sm|base|md|lg|\[[\d.]+\w+\])$/, 'size leading'],
  [/^font-(mono|sans)$/, 'family'],
  [/^bg-\[?(linear|radial)-.*/, 'image'],
  [/^bg-(size-|\[length).*/, 'bg-size'],
  [/^object-(contain|cover)$/, 'fit'],
  [/^(outline|ring|ring-offset|inset-ring|stroke)(-\[?[\d.]+(px\])?)?$/, '$1-width'],
  [/^\[(.+?):.*/, '[$1'],
  [new RegExp(`^(${NAMES.trim().replace(/\s+/g, '|')})(-.*)?$`), '$1'],
];
/** When it applies, as `hover:`, its name, and whether it is important. */
const CLASS = /^(.*:)?-?([^[(\])!]*(?:\[.*\]|\(.*\))?[^\])!]*)(!?)$/;

const setsOf = remembered((name) => {
  const [, when = '', own = '', important] = CLASS.exec(name) ?? [];
  const form = FORMS.find(([form]) => form.test(own));
  const sets = form ? own.replace(...form).split(' ') : [];
  return sets.map((what) => when + what + important);
});

const merge = remembered((classes) => {
  const later = new Set<string>();
  const stays = (name: string) => {
    const sets = setsOf(name);
    const isNew = !sets.length || sets.some((what) => !later.has(what));
    for (const what of sets) later.add(what);
    return isNew;
  };
  return classes.split(/\s+/).reverse().filter(stays).reverse().join(' ');
});

function remembered<T>(find: (text: string) => T): (text: string) => T {
  const known = new Map<string, T>();
  return (text) => {
    const found = known.get(text) ?? find(text);
    known.set(text, found);
    return found;
  };
}

/**
 * Joins class names; of two that set the same thing the later one stays, so that a caller's classes win over a
 * control's own.
 */
export const cn = (...classes: unknown[]) => merge(classes.flat().filter(Boolean).join(' '));
