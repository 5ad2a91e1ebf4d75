/** One figure of the benchmark: a ratio against a floor or a peer of the same run, or a size, with the bound it keeps. */
export interface Row {
  name: string;
  value: number;
  limit: number;
  /** Of the value and the limit; a ratio has none. */
  unit?: string;
}

export const median = (values: number[]): number =>
  values.toSorted((a, b) => a - b)[Math.floor(values.length / 2)] ?? Number.NaN;

/** What something takes while the machine does little else: a picture that comes a frame late doubles the figure. */
export const undisturbed = (values: number[]): number =>
  values.toSorted((a, b) => a - b)[Math.floor(values.length / 4)] ?? Number.NaN;
