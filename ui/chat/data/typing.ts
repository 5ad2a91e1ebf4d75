/** Tells the others that the employee types, and when they have stopped. */

/** After the last key. */
const TYPING_STOP_DELAY_MS = 5000;
/** While the employee goes on typing. */
const TYPING_RESEND_INTERVAL_MS = 4000;

export function typist(tell: (isTyping: boolean) => void) {
  let toldAt: number | undefined;
  let timer: ReturnType<typeof setTimeout> | undefined;

  function stopTyping(): void {
    clearTimeout(timer);
    if (toldAt !== undefined) tell(false);
    toldAt = undefined;
  }

  return {
    stopTyping,

    /** To be called with the text of the composer at every change. */
    handleInputChange(text: string): void {
      if (!text.trim()) {
        stopTyping();
        return;
      }
      const now = Date.now();
      if (toldAt === undefined || now - toldAt >= TYPING_RESEND_INTERVAL_MS) {
        toldAt = now;
        tell(true);
      }
      clearTimeout(timer);
      timer = setTimeout(stopTyping, TYPING_STOP_DELAY_MS);
    },
  };
}
