/** The name of a field that cannot stay empty. */
export const Required = ({ children }: { children: string }) => (
  <>
    {children} <span className="text-danger-ink">*</span>
  </>
);
