/** The commands of the browser's debugging protocol that the host uses: parameters in, result out. */
export interface BrowserCommands {
  'Browser.close'(): void
  'Browser.getWindowForTarget'(params: { targetId: string }): { windowId: number; bounds: WindowBounds }
  'Browser.setWindowBounds'(params: { windowId: number; bounds: WindowBounds }): void
  'Target.setDiscoverTargets'(params: { discover: boolean }): void
  'Target.getTargets'(): { targetInfos: TargetInfo[] }
  'Target.attachToTarget'(params: { targetId: string; flatten: true }): { sessionId: string }
  'Target.closeTarget'(params: { targetId: string }): void
  'Page.enable'(): void
  'Page.navigate'(params: { url: string }): { errorText?: string }
  'Page.handleJavaScriptDialog'(params: { accept: boolean }): void
  'Page.resetNavigationHistory'(): void
  'Page.addScriptToEvaluateOnNewDocument'(params: {
    source: string
    worldName?: string
    runImmediately?: boolean
  }): void
  'Input.dispatchKeyEvent'(params: { type: 'rawKeyDown' | 'keyUp'; key: string; commands?: string[] }): void
  'Runtime.enable'(): void
  'Runtime.addBinding'(params: { name: string; executionContextName: string }): void
  'Runtime.evaluate'(params: {
    expression: string
    contextId?: number
    awaitPromise?: boolean
    returnByValue?: boolean
    userGesture?: boolean
  }): Evaluation
  'Fetch.enable'(params: { patterns: { urlPattern: string; requestStage?: 'Request' | 'Response' }[] }): void
  'Fetch.continueRequest'(params: { requestId: string }): void
  'Fetch.failRequest'(params: {
    requestId: string
    errorReason: 'Aborted' | 'BlockedByClient' | 'Failed'
  }): void
  'Fetch.fulfillRequest'(params: {
    requestId: string
    responseCode: number
    responseHeaders: Header[]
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
  'Page.frameNavigated': { frame: { id: string; url: string } }
  'Page.frameResized': object
  'Page.javascriptDialogOpening': { type: string }
  'Runtime.executionContextCreated': {
    context: { id: number; origin: string; name: string; auxData: { frameId: string } }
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

export interface WindowBounds {
  width?: number
  height?: number
  windowState?: 'normal' | 'minimized' | 'maximized' | 'fullscreen'
}

export interface PausedRequest {
  requestId: string
  request: { url: string }
  resourceType: string
  /** Present once the server has answered. */
  responseStatusCode?: number
  responseHeaders?: Header[]
  responseErrorReason?: string
}

interface Evaluation {
  result: { value?: unknown }
  exceptionDetails?: PageException
}

export interface PageException {
  text: string
  exception?: { description?: string; value?: unknown }
}
