interface CutTextProps {
  readonly children: string
}

/** One line, truncated at its end in either direction; the tooltip shows the full text. */
export const CutText = ({ children }: CutTextProps) => (
  <bdi title={children} className="inline-block max-w-full truncate align-middle">
    {children}
  </bdi>
)

/** Two lines, truncated at the end of the second: for names that often differ only in their last words. */
export const CutName = ({ children }: CutTextProps) => (
  <bdi title={children} className="line-clamp-2 w-fit max-w-full text-start leading-5 wrap-anywhere">
    {children}
  </bdi>
)

/** A record id, truncated at its start: ids begin with a timestamp, so only their ends differ. */
export const CutId = ({ children }: CutTextProps) => (
  <span dir="rtl" title={children} className="inline-block max-w-[10ch] truncate align-bottom">
    <bdi dir="ltr">{children}</bdi>
  </span>
)
