import { useLayoutEffect, useRef, useState } from 'react'
import { layOutAsOnPaper, PIXELS_PER_MM, paperOf } from '#bridge/paper-layout.ts'
import { DocumentFrame } from './document-frame.tsx'

interface PaperSheetProps {
  readonly title: string
  readonly html: string
}

/** A document as it comes out of the printer, at its whole length, and scaled down where it is too wide. */
export function PaperSheet({ title, html }: PaperSheetProps) {
  const paper = paperOf(html)
  const width = Math.ceil(paper.widthMm * PIXELS_PER_MM)
  const [measured, setMeasured] = useState({ html: '', height: 0 })
  const [scale, setScale] = useState(1)
  const sheet = useRef<HTMLDivElement>(null)
  useLayoutEffect(() => {
    const observer = new ResizeObserver(([entry]) => entry && setScale(entry.contentRect.width / width))
    if (sheet.current) observer.observe(sheet.current)
    return () => observer.disconnect()
  }, [width])

  const isReady = measured.html === html
  const { height } = measured
  return (
    <div
      ref={sheet}
      dir="ltr"
      aria-busy={!isReady}
      className="mx-auto max-w-full overflow-hidden shadow-high aria-busy:invisible"
      style={{ width, height: height * scale }}
    >
      <DocumentFrame
        title={title}
        html={html}
        // keys and the wheel stay with the dialog, which wouldn't hear them from inside the frame
        tabIndex={-1}
        className="pointer-events-none origin-top-left"
        style={{ width, height, scale }}
        onLoad={async page => setMeasured({ html, height: await layOutAsOnPaper(page, paper) })}
      />
    </div>
  )
}
