interface CutTextProps {
  readonly children: string
}

/** One line, cut off at the end of the text in either language; all of it shows under the pointer. */
export const CutText = ({ children }: CutTextProps) => (
  <bdi title={children} className="inline-block max-w-full truncate align-middle">
    {children}
  </bdi>
)

/** A record's id, cut off at its start: ids begin with the time of their making, so only their ends differ. */
export const CutId = ({ children }: CutTextProps) => (
  <span dir="rtl" title={children} className="inline-block max-w-[10ch] truncate align-bottom">
    <bdi dir="ltr">{children}</bdi>
  </span>
)
