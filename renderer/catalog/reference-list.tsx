import { Fragment, type ReactNode } from 'react'

interface ReferenceListProps {
  readonly title: string
  readonly names: readonly string[]
  /** Shown when the list is empty. */
  readonly none: string
  /** The quick-add form. */
  readonly children: ReactNode
}

/** The names of one kind of record, with their count. */
export const ReferenceList = ({ title, names, none, children }: ReferenceListProps) => (
  <section className="flex min-w-0 flex-col gap-2.5">
    <h3 className="font-medium">
      {title} ({names.length})
    </h3>
    {children}
    <p className="max-h-44 overflow-y-auto text-quiet wrap-anywhere">
      {names.length === 0 && none}
      {names.map((name, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: the items hold no state
        <Fragment key={index}>
          {index > 0 && ' · '}
          <bdi>{name}</bdi>
        </Fragment>
      ))}
    </p>
  </section>
)
