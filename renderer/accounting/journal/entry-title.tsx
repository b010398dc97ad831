interface EntryTitleProps {
  readonly entry: { readonly number: number; readonly description: string }
}

/** The number can stand before a description of either direction. */
export const EntryTitle = ({ entry: { number, description } }: EntryTitleProps) => (
  <>
    <bdi dir="ltr">#{number}</bdi> <bdi>{description}</bdi>
  </>
)
