/** The part of the transmuxer that makes MP4 of a transport stream; its package brings no types. */
declare module 'mux.js/dist/mux-mp4.min.js' {
  interface Segment {
    initSegment: Uint8Array<ArrayBuffer>;
    data: Uint8Array<ArrayBuffer>;
  }

  class Transmuxer {
    constructor(options: { keepOriginalTimestamps: boolean; remux: boolean });
    on(event: 'data', heard: (segment: Segment) => void): void;
    push(bytes: Uint8Array): void;
    flush(): void;
  }

  const mux: { Transmuxer: typeof Transmuxer };
  export default mux;
}
