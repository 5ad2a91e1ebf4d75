import type { Plugin } from 'vite';
import { customEmojiTable, stillOf } from '../../ui/core/emoji/custom.ts';

// Most builds and test runs need neither the drawings nor the lists.
const custom = () => import('./custom/index.ts');
const standard = () => import('./standard.ts');

/** What the names and pictures are taken from. */
export const EMOJI_PACKAGES = ['emojibase-data', '@twemoji/svg'];

/** What the interface imports and no file holds: see `ui/core/emoji/generated.d.ts`. */
const MODULES: Record<string, () => Promise<string>> = {
  'generated:emoji-names': async () => `export default ${JSON.stringify((await standard()).namesOfEmoji())}`,
  'generated:emoji-pattern': async () => `export default ${(await standard()).patternOfEmoji()}`,
};

/** The pictures by their paths beside the page. */
export async function emojiFiles(): Promise<Map<string, Buffer>> {
  const { drawCustomEmoji } = await custom();
  const { picturesOfEmoji, sheetsOfEmoji } = await standard();
  const files = customEmojiTable.flatMap(({ name, file }) =>
    [...new Set([file, stillOf(file)])].map((file) => ({ name, file })),
  );
  const drawn = files.map(async ({ name, file }) => {
    const picture = await drawCustomEmoji(name.replace('rivive_', ''), file.split('.')[1] ?? '');
    return [`custom-emojis/${file}`, picture] as const;
  });
  const pictures = [...picturesOfEmoji(), ...(await sheetsOfEmoji())];
  const packed = pictures.map(([name, picture]) => [`assets/emoji/${name}`, picture] as const);
  return new Map([...(await Promise.all(drawn)), ...packed]);
}

/** Gives the interface the names and pictures of emoji: no more of the packages than it uses. */
export function emoji(): Plugin {
  let made: ReturnType<typeof emojiFiles> | undefined;
  return {
    name: 'emoji',
    resolveId: (id) => (id in MODULES ? `\0${id}` : undefined),
    load: (id) => MODULES[id.slice(1)]?.(),
    configureServer({ middlewares }) {
      middlewares.use(async (request, response, next) => {
        const path = new URL(request.url ?? '', 'http://page').pathname.slice(1);
        if (!/^(assets\/emoji|custom-emojis)\//.test(path)) return next();
        made ??= emojiFiles();
        const picture = (await made).get(path);
        if (!picture) return next();
        if (path.endsWith('.svg')) response.setHeader('content-type', 'image/svg+xml');
        response.end(picture);
      });
    },
    async generateBundle() {
      for (const [fileName, source] of await emojiFiles()) this.emitFile({ type: 'asset', fileName, source });
    },
  };
}
