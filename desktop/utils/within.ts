/** Gives up waiting for a promise after a while; the work behind it goes on. */
export async function within<T>(
  milliseconds: number,
  promise: Promise<T>,
  complaint = `No answer within ${milliseconds} ms`,
): Promise<T> {
  let timer: NodeJS.Timeout | undefined;
  const limit = new Promise<never>((_, reject) => {
    timer = setTimeout(() => reject(new Error(complaint)), milliseconds);
  });
  return Promise.race([promise, limit]).finally(() => clearTimeout(timer));
}
