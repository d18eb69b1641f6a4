/*
 * Builds one printable HTML page of codes to scan. barcodeSheet goes from each book through what
 * it cites to the open source documents, from their lines to the goods, and from these to
 * packages, whose labels are drawn as SVG. Codes that modules declare follow at the end. Labels
 * are remembered for the length of one call.
 */
import type { Book, Firm } from './firm.ts'
import { toSVG } from 'bwip-js/node'
import { text } from './answers.ts'
import { openSources } from './bills/cites.ts'
import { modules } from './modules/index.ts'
import { matrixText, packageRow, packagesOf, type Package } from './packages.ts'

const DOCUMENTS = 3

/**
 * One pass over the text, so the & of a new reference isn't replaced again: <Φ20> becomes
 * &#60;Φ20&#62;.
 */
const plain = (value: unknown) => text(value).replace(/[&<>"]/g, letter => `&#${letter.charCodeAt(0)};`)

const barsOf = (text: string) =>
  toSVG({ bcid: 'code128', text, includetext: true, height: 12, textxalign: 'center' })

const figure = (code: string, drawn: string, caption: unknown) =>
  `<figure data-code="${code}">${drawn}<figcaption>${plain(caption)}</figcaption></figure>`

function label(pack: Package) {
  const matrix = toSVG({ bcid: 'qrcode', text: matrixText(pack) })
  return figure(pack.code, barsOf(pack.code) + matrix, packageRow(pack).BarcodeDetails)
}

/** What modules have scanned besides goods. */
const ofModules = () =>
  modules
    .flatMap(({ barcodes }) => Object.entries(barcodes ?? {}))
    .map(([heading, codes]) => {
      const labels = codes.map(([code, caption]) => figure(code, barsOf(code), caption))
      return `<section><h2>${heading}</h2>${labels.join('')}</section>`
    })

/** A sheet to print: the labels of the goods on documents that wait to be cited, and what else is scanned. */
export function barcodeSheet(books: Book[], firm: Firm) {
  // Many documents ask for the same goods.
  const drawn = new Map<Package, string>()
  // Packages are compared by identity, so a label is reused only when packagesOf gives the same
  // object again.
  function labelOf(pack: Package) {
    const known = drawn.get(pack) ?? label(pack)
    drawn.set(pack, known)
    return known
  }
  const sections = books.flatMap(citing =>
    (citing.kind.cites ?? [])
      .filter(({ goods, asCited }) => goods && !asCited)
      .flatMap(cite => {
        const { kind } = firm.book(cite.from)
        return openSources(citing, cite, firm)
          .slice(0, DOCUMENTS)
          .map(({ row, lines }) => {
            // Several lines may name the same goods; each is labelled once per document, in the
            // order of first appearance.
            const goods = [...new Set(lines.map(line => text(line.MatInCode)))]
            const labels = goods.flatMap(packagesOf).map(labelOf).join('')
            return `<section><h2>${kind.title} ${plain(row[kind.number])} <small>${plain(row.BaccName)}</small></h2>${labels}</section>`
          })
      }),
  )
  // Books that cite the same document yield identical sections, and the Set keeps the first of
  // them.
  return `<!doctype html><html lang="zh-CN"><meta charset="utf-8"><title>货品条码</title>
<meta name="viewport" content="width=device-width">
<style>
body { font: 14px sans-serif; margin: 16px }
section { display: flex; flex-wrap: wrap; gap: 12px; break-inside: avoid }
h2 { width: 100%; margin: 16px 0 0; font-size: 18px }
figure { width: 320px; margin: 0; padding: 12px; border: 1px solid #bbb; break-inside: avoid }
svg { height: 84px }
svg + svg { margin-left: 28px }
figcaption { margin-top: 8px }
</style>${[...new Set(sections), ...ofModules()].join('')}</html>`
}
