import type { ReactNode } from 'react'
import { classes } from './classes.ts'
import './page.css'

interface PageProps {
  readonly children: ReactNode
}

/**
 * A workspace page: it scrolls, the shell doesn't. `contain-strict` keeps typing in the page from triggering
 * a layout of the shell.
 */
export const Page = ({ children }: PageProps) => (
  <div className="h-full overflow-y-auto contain-strict">
    <div className="page mx-auto flex min-h-full max-w-7xl flex-col gap-5 px-6 py-6">{children}</div>
  </div>
)

interface PageHeaderProps {
  /** The small line above the heading. */
  readonly overline?: string
  readonly icon?: ReactNode
  readonly title: string
  readonly description?: string
  /** Actions, shown at the inline end of the header. */
  readonly children?: ReactNode
  /** A section header (h2) instead of the page's (h1). */
  readonly isSection?: boolean
}

export function PageHeader({ overline, icon, title, description, isSection, children }: PageHeaderProps) {
  const Heading = isSection ? 'h2' : 'h1'
  return (
    <header className="flex flex-wrap items-end justify-between gap-x-6 gap-y-3">
      <div className="min-w-60 max-w-3xl flex-1">
        {overline && <p className="page-aside text-small font-medium text-accent-text">{overline}</p>}
        <Heading
          className={classes(
            'flex items-center gap-2 font-semibold [&_svg]:size-5 [&_svg]:text-quiet',
            isSection ? 'text-large' : 'text-title',
          )}
        >
          {icon}
          {title}
        </Heading>
        {description && <p className="page-aside mt-1 text-quiet">{description}</p>}
      </div>
      {children && <div className="flex flex-wrap items-center gap-2 max-lg:[&>button]:px-3">{children}</div>}
    </header>
  )
}

/** Search, filters and counts above a table. */
export const Toolbar = ({ children }: PageProps) => (
  <div className="flex flex-wrap items-center gap-2.5 [&>select]:max-w-44 [&>select]:grow [&>select]:basis-32">
    {children}
  </div>
)

interface CardProps extends PageProps {
  readonly className?: string
}

export const Card = ({ className, children }: CardProps) => (
  <section className={classes('rounded-medium border bg-raised', className)}>{children}</section>
)

/**
 * The last child of a `Page`, with a `Loaded` table and its `Pager`. It takes the height that the window
 * leaves, so only the rows scroll and the pager stays visible.
 */
export const ListCard = ({ children }: PageProps) => (
  <Card className="list-card flex min-h-44 grow flex-col contain-size *:first:min-h-0 *:first:grow">
    {children}
  </Card>
)
