/*
 * Puts a window's preload script into its documents and exchanges packed messages with it over the
 * browser's debugging session. `install` adds a binding for messages from the page and the scripts
 * that run ahead of the page's own. When a document's preload world appears, the constructor's
 * listeners remember its context and take binding calls from that context alone. `post` goes the
 * other way, by calling the inbox function in that world.
 */
import { randomBytes } from 'node:crypto';
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import type * as Electron from 'electron';
import type { Page } from './chromium/browser';
import { ignoreRefusal, type Session } from './chromium/connection';
import { makeCodec } from './page/codec';
import type { FromPage, PageSettings, ToPage } from './page/messages';
import { cut, joinPieces } from './page/pieces';

/**
 * The binding, the injected script and the context filter must agree on this name.
 */
const WORLD = 'preload';

const codec = makeCodec({
  encode: (bytes) => Buffer.from(bytes.buffer, bytes.byteOffset, bytes.byteLength).toString('base64'),
  // Node may place a small Buffer inside a larger shared one. The copy has a buffer of its own,
  // which the codec can use whole.
  decode: (text) => new Uint8Array(Buffer.from(text, 'base64')),
});

/** The build puts the scripts for the page's two worlds beside the shell's script. */
const script = (name: string) => readFileSync(join(__dirname, `${name}.js`), 'utf8');

/**
 * 16 bytes give 32 hex digits. The underscore keeps the name a valid identifier even if a digit
 * comes first, as `post` writes the inbox name into code.
 */
const secretName = () => `_${randomBytes(16).toString('hex')}`;

/** Installs a window's preload script in each new document and carries its messages. */
export class PreloadLink {
  readonly #session: Session;
  readonly #settings: PageSettings;
  readonly #preload: string | undefined;
  /** The preload world of the present document. */
  #context: number | undefined;

  constructor(
    { id, session }: Page,
    { preload, additionalArguments = [] }: Electron.WebPreferences,
    onMessage: (message: FromPage, context: number) => void,
  ) {
    this.#session = session;
    this.#preload = preload;
    this.#settings = {
      secret: secretName(),
      outbox: secretName(),
      inbox: secretName(),
      process: { platform: process.platform, argv: additionalArguments, versions: process.versions },
    };
    // Does nothing until the first preload world exists.
    let receive = (_piece: string): void => {};
    session.on('Runtime.executionContextCreated', ({ context }) => {
      // Other worlds and inner frames create contexts too; the page's own id picks out its main
      // frame.
      if (context.name !== WORLD || context.auxData?.frameId !== id) return;
      this.#context = context.id;
      // A new joiner for each document drops a text that the former document left half sent. The
      // context id lets `onMessage` tell which document asked.
      receive = joinPieces((text) => onMessage(codec.unpack(text) as FromPage, context.id));
    });
    session.on('Runtime.bindingCalled', ({ executionContextId, payload }) => {
      // Calls from a context that has since been replaced are dropped.
      if (executionContextId === this.#context) receive(payload);
    });
  }

  async install(): Promise<void> {
    const settings = JSON.stringify(this.#settings);
    const preload = this.#preload ? readFileSync(this.#preload, 'utf8') : '';
    const forPage = `((settings) => {${script('page-world')}})(${settings})`;
    // The line break after the preload text matters: if the script ends in a line comment, the
    // closing brackets would otherwise become part of it.
    const forPreload = `((settings, preload) => {${script('preload-world')}})(${settings}, (require, process, module, exports, location) => {${preload}
})
//# sourceURL=preload.js`;
    // All requests are sent in this order before the first wait. Without a preload script the
    // page's world gets no script.
    await Promise.all([
      this.#session.send('Runtime.addBinding', { name: this.#settings.outbox, executionContextName: WORLD }),
      // First the page's world, which has to listen before the preload script exposes anything.
      preload && this.#session.send('Page.addScriptToEvaluateOnNewDocument', { source: forPage }),
      this.#session.send('Page.addScriptToEvaluateOnNewDocument', { source: forPreload, worldName: WORLD }),
    ]);
  }

  /** Throws if the message cannot be copied, as Electron does. */
  post(message: ToPage, context = this.#context): void {
    // Packing is finished before the first piece is sent, so a throw leaves no partial text in the
    // page. The calls go out in order without waiting for each other, and a refused one goes to
    // `ignoreRefusal`.
    for (const value of cut(codec.pack(message))) {
      this.#session
        .send('Runtime.callFunctionOn', {
          executionContextId: context,
          functionDeclaration: `function (piece) { ${this.#settings.inbox}(piece); }`,
          arguments: [{ value }],
        })
        .catch(ignoreRefusal);
    }
  }
}
