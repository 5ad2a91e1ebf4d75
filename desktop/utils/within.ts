/** Rejects if the promise does not settle in time. The work behind it goes on. */
export async function within<T>(
  milliseconds: number,
  promise: Promise<T>,
  message = `No answer within ${milliseconds} ms`,
): Promise<T> {
  let timer: NodeJS.Timeout | undefined;
  const limit = new Promise<never>((_, reject) => {
    timer = setTimeout(() => reject(new Error(message)), milliseconds);
  });
  return Promise.race([promise, limit]).finally(() => clearTimeout(timer));
}
