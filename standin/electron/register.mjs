/** `node --import ./standin/electron/register.mjs <script>`: `electron` is then the stand-in shell, built by `npm run build`. */
import module from 'node:module';
import { fileURLToPath } from 'node:url';

const { href: url } = new URL('../../dist/standin/electron.cjs', import.meta.url);
const names = ['electron', 'electron/main'];

if (module.registerHooks) {
  module.registerHooks({
    resolve: (name, context, next) =>
      names.includes(name) ? { url, format: 'commonjs', shortCircuit: true } : next(name, context),
  });
} else {
  // Node 20 asks one hook about imports and another function about `require`.
  const hook = `
    export const resolve = (name, context, next) =>
      ${JSON.stringify(names)}.includes(name)
        ? { url: ${JSON.stringify(url)}, format: 'commonjs', shortCircuit: true }
        : next(name, context);`;
  module.register(`data:text/javascript,${encodeURIComponent(hook)}`);
  const resolveFilename = module._resolveFilename;
  module._resolveFilename = (name, ...rest) =>
    names.includes(name) ? fileURLToPath(url) : resolveFilename(name, ...rest);
}
