const last = new Map<string, Promise<void>>();

/**
 * Runs the job once the earlier ones of the same name are over, however they ended. The jobs of an account's memory and
 * settings have its scope as their name, those of a chat also the chat's id.
 */
export function queued<Result>(name: string, job: () => Promise<Result>): Promise<Result> {
  const result = (last.get(name) ?? Promise.resolve()).then(job);
  const over = result.then(
    () => {},
    () => {},
  );
  last.set(name, over);
  void over.then(() => last.get(name) === over && last.delete(name));
  return result;
}
