const KIB = 1024;

/** A size as people read it: "640 B", "1.50 KB". */
export function formatFileSize(bytes: number, decimals = 2): string {
  if (bytes < KIB) return `${bytes} B`;
  if (bytes < KIB ** 2) return `${(bytes / KIB).toFixed(decimals)} KB`;
  if (bytes < KIB ** 3) return `${(bytes / KIB ** 2).toFixed(decimals)} MB`;
  return `${(bytes / KIB ** 3).toFixed(decimals)} GB`;
}
