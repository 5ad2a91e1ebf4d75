/** Finds any of these whole words or phrases, however they are capitalised. */
export const words = (alternatives: string): RegExp => new RegExp(`\\b(?:${alternatives})\\b`, 'i');
