/*
 * Builds the style sheet of a retail roll receipt as one string. The paper width picks one of two
 * sets of sizes, and those are filled into rules whose class names retail-receipt.ts writes into
 * its markup, so a class renamed here must be renamed there too.
 */
import { isNarrow, SIGNED_QR_ON_ROLL } from './sale-parts.ts'

// in pixels, where the name doesn't say millimetres
const NARROW = {
  text: 10.5,
  small: 9.5,
  large: 15,
  title: 12.5,
  name: 11.5,
  uuid: 7,
  ruleGap: 4,
  edgeMm: 2,
  bottomMm: 4,
  logoMm: 28,
  qrMm: 30,
}
/**
 * Typed by the other set, so a size that is added to one and forgotten in the other doesn't
 * compile.
 */
const WIDE: typeof NARROW = {
  text: 12,
  small: 10.5,
  large: 18,
  title: 14,
  name: 13,
  uuid: 8,
  ruleGap: 5,
  edgeMm: 3,
  bottomMm: 5,
  logoMm: 36,
  qrMm: 34,
}

export function retailReceiptStyle(paperWidthMm: number): string {
  // A 58 mm roll gets the narrow set; 70 mm and 80 mm get the wide one.
  const size = isNarrow(paperWidthMm) ? NARROW : WIDE
  // The rt-grand rules must stay below those of rt-row: the total's row has both classes with
  // equal weight, so the later rule lets its value take 100% instead of 70%. The signed code's
  // size completes the selector begun by ".rt-qr", and its extra class outweighs the 30 or 34 mm
  // of a plain code.
  return `body { width: ${paperWidthMm}mm; margin: 0 auto; padding: ${size.edgeMm}mm ${size.edgeMm}mm ${size.bottomMm}mm;
  background: #fff; color: #000; font-size: ${size.text}px; line-height: 1.4;
  font-family: Tajawal, "IBM Plex Sans Arabic", "IBM Plex Sans", "Segoe UI", Tahoma, Arial, sans-serif; }
.mono { font-family: "Roboto Mono", Consolas, "Courier New", monospace; }
.rt-center { text-align: center; }
.rt-bold { font-weight: 700; }
.rt-small { font-size: ${size.small}px; }
.rt-whole { display: inline-block; margin-inline-start: 3px; }
.rt-logo { display: block; max-width: ${size.logoMm}mm; max-height: 16mm; margin: 0 auto 3px; filter: grayscale(1); }
.rt-firm { font-size: ${size.large}px; font-weight: 800; }
.rt-title { font-size: ${size.title}px; font-weight: 800; }
.rt-rule { margin: ${size.ruleGap}px 0; border-top: 1px dashed #000; }
.rt-row { display: flex; justify-content: space-between; align-items: baseline; gap: 8px; break-inside: avoid; }
.rt-row > :last-child { flex: none; max-width: 70%; text-align: end; }
.rt-item { padding: 3px 0; border-bottom: 1px dotted #000; break-inside: avoid; }
.rt-item:last-child { border-bottom: 0; }
.rt-name { font-size: ${size.name}px; font-weight: 700; }
.rt-grand { flex-wrap: wrap; gap: 0 8px; margin: 4px 0; padding: 3px 0; border-block: 3px double #000;
  font-size: ${size.large}px; font-weight: 800; }
.rt-grand > :last-child { max-width: 100%; margin-inline-start: auto; }
.rt-qr { padding-top: 3px; break-inside: avoid; }
.rt-qr img { display: block; width: ${size.qrMm}mm; height: ${size.qrMm}mm; margin: 0 auto 3px; image-rendering: pixelated; }
.rt-qr ${SIGNED_QR_ON_ROLL}
.rt-uuid { font-size: ${size.uuid}px; }`
}
