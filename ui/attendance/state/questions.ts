/** Keeps answers in the order of their questions, whatever the order in which they arrive. */
export class Questions {
  #asked = 0;
  #answered = 0;

  /** Asks a question. The operation given back takes its answer, unless a later question was answered before. */
  ask(): () => boolean {
    const question = ++this.#asked;
    return () => {
      if (question <= this.#answered) return false;
      this.#answered = question;
      return true;
    };
  }

  /** What was asked until now is out of date: something has changed at the server since. */
  outdate(): void {
    this.#answered = this.#asked;
  }
}

const subjects = new Map<string, Questions>();

/** The questions about one thing, whoever asks them. */
export function questionsAbout(subject: string): Questions {
  const about = subjects.get(subject) ?? new Questions();
  subjects.set(subject, about);
  return about;
}
