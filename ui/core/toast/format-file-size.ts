const KIB = 1024;

/** A size as people read it: "640 B", "1.50 KB". */
export function formatFileSize(bytes: number): string {
  if (bytes < KIB) return `${bytes} B`;
  if (bytes < KIB ** 2) return `${(bytes / KIB).toFixed(2)} KB`;
  if (bytes < KIB ** 3) return `${(bytes / KIB ** 2).toFixed(2)} MB`;
  return `${(bytes / KIB ** 3).toFixed(2)} GB`;
}
