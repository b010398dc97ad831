interface CutTextProps {
  readonly children: string
}

/** One line, cut off at the end of the text in either language; all of it shows under the pointer. */
export const CutText = ({ children }: CutTextProps) => (
  <bdi title={children} className="inline-block max-w-full truncate align-middle">
    {children}
  </bdi>
)
