import { type ComponentProps, useMemo } from 'react'
import { withPageFonts } from '#bridge/page-fonts.ts'
import { classes } from '#renderer/ui/classes.ts'

interface DocumentFrameProps extends Omit<ComponentProps<'iframe'>, 'srcDoc' | 'sandbox' | 'onLoad'> {
  readonly title: string
  /** A whole page, as the document builders write it. */
  readonly html: string
  /** Called for every new `html`, with the document that shows it. */
  readonly onLoad?: (page: Document) => void
}

/** Shows a document in our typeface. None of its scripts run, but the screen can reach its elements. */
export function DocumentFrame({ title, html, onLoad, className, ...others }: DocumentFrameProps) {
  const shown = useMemo(() => withPageFonts(html), [html])
  return (
    <iframe
      {...others}
      title={title}
      sandbox="allow-same-origin"
      srcDoc={shown}
      // paper is white in the dark theme too
      className={classes('block bg-[white] scheme-light', className)}
      onLoad={({ currentTarget: { contentDocument } }) => contentDocument && onLoad?.(contentDocument)}
    />
  )
}
