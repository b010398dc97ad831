import type { WindowFrame } from '#host/desktop-host.ts'

export const WINDOW_FRAME: WindowFrame = {
  title: 'KOLVENPOS',
  width: 1440,
  height: 900,
  background: '#f8f8ff',
}
