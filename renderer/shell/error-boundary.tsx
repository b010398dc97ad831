/*
 * Shows an error panel in place of its children once one of them throws while rendering. The
 * stored error is the only switch between the two: React sets it after a throw, and the panel's
 * button clears it and calls the owner's onReset.
 */
import { TriangleAlert } from 'lucide-react'
import { Component, type ReactNode } from 'react'
import { Button } from '#renderer/ui/button.tsx'
import { Arabic } from '#renderer/ui/own-direction.tsx'

interface ErrorBoundaryProps {
  readonly onReset: () => void
  readonly children: ReactNode
}

interface Failure {
  readonly error: Error | null
}

/** Catches a page's render error, so that the rest of the workspace stays usable. */
export class ErrorBoundary extends Component<ErrorBoundaryProps, Failure> {
  override state: Failure = { error: null }

  /**
   * Any value can be thrown, so others are wrapped to give render a message. This also keeps a
   * thrown null from looking like "no error": it becomes an Error with the text "null".
   */
  static getDerivedStateFromError(error: unknown) {
    return { error: error instanceof Error ? error : new Error(String(error)) }
  }

  override componentDidCatch(error: Error) {
    console.error('[ui] render failed:', error.message)
  }

  override render() {
    const { error } = this.state
    if (!error) return this.props.children
    // React batches updates made in one click, so the children render again only after onReset has
    // run. If they still fail then, the panel comes back.
    const reset = () => {
      this.setState({ error: null })
      this.props.onReset()
    }
    return (
      <div
        role="alert"
        className="flex h-full flex-col items-center justify-center gap-3 overflow-y-auto p-6 text-center"
      >
        <TriangleAlert className="size-8 text-bad" aria-hidden />
        <h1 className="text-large font-semibold">
          <Arabic>حدث خطأ أثناء عرض هذه الصفحة</Arabic>
        </h1>
        <p dir="ltr" className="max-w-xl font-mono text-small text-quiet wrap-anywhere">
          {error.message}
        </p>
        <Button className="mt-2" onClick={reset}>
          <Arabic>العودة للوحة التحكم</Arabic>
        </Button>
      </div>
    )
  }
}
