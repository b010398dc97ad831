/** The commands of the browser's debugging protocol that the host uses: parameters in, result out. */
export interface BrowserCommands {
  'Browser.close'(): void
  'Browser.grantPermissions'(params: { origin?: string; permissions: string[] }): void
  'Browser.resetPermissions'(): void
  'Browser.getWindowForTarget'(params: { targetId: string }): { windowId: number; bounds: WindowBounds }
  'Browser.setWindowBounds'(params: { windowId: number; bounds: WindowBounds }): void
  'Target.setDiscoverTargets'(params: { discover: boolean }): void
  'Target.getTargets'(): { targetInfos: TargetInfo[] }
  'Target.attachToTarget'(params: { targetId: string; flatten: true }): { sessionId: string }
  'Target.createTarget'(params: { url: string; newWindow?: boolean }): { targetId: string }
  'Target.closeTarget'(params: { targetId: string }): void
  'Page.enable'(): void
  'Page.navigate'(params: { url: string }): { errorText?: string; loaderId?: string }
  'Page.bringToFront'(): void
  'Page.handleJavaScriptDialog'(params: { accept: boolean }): void
  'Page.resetNavigationHistory'(): void
  'Page.addScriptToEvaluateOnNewDocument'(params: {
    source: string
    /**
     * Names an isolated world to run in: the script then shares the document with the page, but
     * not its global variables.
     */
    worldName?: string
    /**
     * Also runs the script in the document that is already open. Without it, styleBlankPage would
     * reach only the documents that come later.
     */
    runImmediately?: boolean
  }): void
  /** Paper sizes are in inches. */
  'Page.printToPDF'(params: {
    paperWidth: number
    paperHeight: number
    landscape?: boolean
    /**
     * When true, a page size set in the document's CSS wins over paperWidth and paperHeight.
     */
    preferCSSPageSize: boolean
    printBackground: boolean
    displayHeaderFooter: boolean
    headerTemplate: string
    footerTemplate?: string
    generateTaggedPDF: boolean
    /**
     * The result is then a handle instead of the whole PDF; IO.read fetches the data part by part
     * until eof is true.
     */
    transferMode: 'ReturnAsStream'
  }): { stream: string }
  'IO.read'(params: { handle: string; size: number }): { data: string; base64Encoded?: boolean; eof: boolean }
  'Emulation.setEmulatedMedia'(params: { media: 'print' }): void
  'Emulation.setDeviceMetricsOverride'(params: {
    width: number
    height: number
    deviceScaleFactor: number
    mobile: boolean
  }): void
  'Input.dispatchKeyEvent'(params: { type: 'rawKeyDown' | 'keyUp'; key: string; commands?: string[] }): void
  'Runtime.enable'(): void
  'Runtime.addBinding'(params: { name: string; executionContextName: string }): void
  'Runtime.evaluate'(params: {
    expression: string
    contextId?: number
    /**
     * Names the context in place of contextId; the protocol doesn't accept both together. Unlike
     * the number, it isn't used again by another process, so it can't hit a wrong context after a
     * navigation.
     */
    uniqueContextId?: string
    awaitPromise?: boolean
    /**
     * Without this, an object comes back as a remote reference, and result has no value for it.
     */
    returnByValue?: boolean
    userGesture?: boolean
  }): Evaluation
  'Network.enable'(params: { maxTotalBufferSize: number }): void
  'Network.setBypassServiceWorker'(params: { bypass: boolean }): void
  'Fetch.enable'(params: {
    /**
     * The stage decides when a request pauses: before it is sent, which is the default, or once
     * the response headers are there but the body hasn't been delivered.
     */
    patterns: { urlPattern: string; resourceType?: 'Document'; requestStage?: 'Request' | 'Response' }[]
  }): void
  'Fetch.continueRequest'(params: { requestId: string }): void
  'Fetch.failRequest'(params: {
    requestId: string
    errorReason: 'Aborted' | 'BlockedByClient' | 'Failed'
  }): void
  'Fetch.fulfillRequest'(params: {
    requestId: string
    responseCode: number
    responseHeaders: Header[]
    /**
     * Must be encoded as base64, also when it is text.
     */
    body?: string
  }): void
  'Fetch.getResponseBody'(params: { requestId: string }): { body: string; base64Encoded: boolean }
  'Fetch.continueResponse'(params: {
    requestId: string
    responseCode: number
    responseHeaders: Header[]
  }): void
}

/** The events that the host listens to. */
export interface BrowserEvents {
  'Target.targetCreated': { targetInfo: TargetInfo }
  'Target.targetInfoChanged': { targetInfo: TargetInfo }
  'Target.targetDestroyed': { targetId: string }
  'Target.targetCrashed': { targetId: string; status: string; errorCode: number }
  'Page.loadEventFired': object
  'Page.frameNavigated': { frame: { id: string; url: string; loaderId: string } }
  'Page.frameResized': object
  'Page.javascriptDialogOpening': { type: string }
  'Runtime.executionContextCreated': {
    context: {
      id: number
      uniqueId: string
      origin: string
      name: string
      /**
       * Tells the page's own context, where isDefault is true, from the isolated worlds in the
       * same frame.
       */
      auxData: { frameId: string; isDefault: boolean }
    }
  }
  'Runtime.executionContextsCleared': object
  'Runtime.bindingCalled': { name: string; payload: string; executionContextId: number }
  'Fetch.requestPaused': PausedRequest
}

export interface Header {
  name: string
  value: string
}

export interface TargetInfo {
  targetId: string
  type: string
  title: string
  url: string
}

/**
 * The protocol refuses a state other than 'normal' together with a position or size, so restoring
 * a window and placing it may take two calls.
 */
interface WindowBounds {
  left?: number
  top?: number
  width?: number
  height?: number
  windowState?: 'normal' | 'minimized' | 'maximized' | 'fullscreen'
}

/**
 * The same event reports both stages of a request. A status code or an error reason marks the
 * response stage; with neither, the request hasn't been sent yet.
 */
export interface PausedRequest {
  requestId: string
  request: { url: string }
  frameId: string
  resourceType: string
  /** Present once the server has answered. */
  responseStatusCode?: number
  responseHeaders?: Header[]
  /**
   * Takes the place of the status code when the request failed without a response.
   */
  responseErrorReason?: string
}

/**
 * A script that throws doesn't fail the command: the answer arrives as usual, with
 * exceptionDetails set. A caller that reads only the result would miss the error.
 */
interface Evaluation {
  result: { value?: unknown }
  exceptionDetails?: PageException
}

export interface PageException {
  text: string
  /**
   * For an Error, description holds its name, message and stack; for a thrown primitive such as a
   * text, value holds the thing itself.
   */
  exception?: { description?: string; value?: unknown }
}
