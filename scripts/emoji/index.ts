import type { Plugin } from 'vite';
import { namesOfEmoji, patternOfEmoji, picturesOfEmoji } from './standard.ts';

/** What the interface imports and no file holds: see `ui/core/emoji/generated.d.ts`. */
const MODULES: Record<string, () => string> = {
  'generated:emoji-names': () => `export default ${JSON.stringify(namesOfEmoji())}`,
  'generated:emoji-pattern': () => `export default ${patternOfEmoji()}`,
};

/** Files of the interface, by their paths. */
async function files(): Promise<Map<string, Buffer>> {
  return new Map(picturesOfEmoji().map(([name, picture]) => [`assets/emoji/${name}`, picture]));
}

/** Gives the interface the names and pictures of emoji: no more of the packages than it uses. */
export function emoji(): Plugin {
  let made: ReturnType<typeof files> | undefined;
  return {
    name: 'emoji',
    resolveId: (id) => (id in MODULES ? `\0${id}` : undefined),
    load: (id) => MODULES[id.slice(1)]?.(),
    configureServer({ middlewares }) {
      middlewares.use(async (request, response, next) => {
        const path = new URL(request.url ?? '', 'http://page').pathname.slice(1);
        if (!/^(assets\/emoji|custom-emojis)\//.test(path)) return next();
        made ??= files();
        const picture = (await made).get(path);
        if (!picture) return next();
        if (path.endsWith('.svg')) response.setHeader('content-type', 'image/svg+xml');
        response.end(picture);
      });
    },
    async generateBundle() {
      for (const [fileName, source] of await files()) this.emitFile({ type: 'asset', fileName, source });
    },
  };
}
