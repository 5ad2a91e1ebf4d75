/**
 * Chromium knows no schemes of an application. It shows `scheme://host/` as `http://host.scheme.localhost/`, an origin that
 * it trusts as much.
 */
const KNOWN_SCHEME = /^(https?|file|about|data|blob):/;

export const toChromium = (url: string): string =>
  KNOWN_SCHEME.test(url) ? url : url.replace(/^([\w-]+):\/\/([\w-]+)/, 'http://$2.$1.localhost');

export const fromChromium = (url: string): string =>
  url.replace(/^http:\/\/([\w-]+)\.([\w-]+)\.localhost(?=[/?#]|$)/, '$2://$1');
