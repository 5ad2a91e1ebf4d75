/** The `ref` of a video element: without this, one that has left the page keeps its decoder and its download. */
export function releaseVideo(video: HTMLVideoElement): () => void {
  return () => {
    video.pause();
    video.removeAttribute('src');
    video.load();
  };
}
