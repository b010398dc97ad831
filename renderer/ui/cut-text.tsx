interface CutTextProps {
  readonly children: string
}

/** One line of text. What its place cuts off is the text's own end, whatever its language, and shows under the pointer. */
export const CutText = ({ children }: CutTextProps) => (
  <bdi title={children} className="inline-block max-w-full truncate align-middle">
    {children}
  </bdi>
)
