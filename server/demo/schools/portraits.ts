/** There are fewer drawn people than demo content needs: some of them come again, in another shirt. */
import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import type { MediaRef } from '@/base/media-ref'
import { projectDir } from '../../core/project'
import type { MediaStore } from '../../media/media'
import { demoMedia, demoMediaRef, type DemoMediaName } from '../media'

type Person = DemoMediaName extends infer Name ? (Name extends `people/${infer Rest}.svg` ? Rest : never) : never

/** `teacher-03`, and the same face in other outfits: "teacher-03-blue". */
export type Portrait = Person | `${Person}-${keyof typeof outfits}`

const outfits = {
  green: { background: ['#e9effc', '#c6d4f5'], clothes: ['#7fae8e', '#64957a'], isMirrored: true },
  blue: { background: ['#fdf0e2', '#f6d3b0'], clothes: ['#5f7fb8', '#4a679f'], isMirrored: false },
  plum: { background: ['#f4e9f6', '#dcc3e6'], clothes: ['#d9826b', '#c26a57'], isMirrored: true },
} as const

export function portrait(name: Portrait): MediaRef {
  return demoMediaRef(`people/${name}.svg` as DemoMediaName)
}

export function drawOutfits(media: MediaStore): void {
  for (const name of Object.keys(demoMedia)) {
    if (!/^people\/(teacher|parent)/.test(name)) continue
    const drawing = readFileSync(join(projectDir, 'server/demo/media', name), 'utf8')
    for (const [outfit, { background, clothes, isMirrored }] of Object.entries(outfits)) {
      const dressed = recolour(recolour(drawing, 'g', background), 'b', clothes)
      const mirrored = dressed.replace(
        /^(<svg[^>]*>)(.*)<\/svg>\s*$/s,
        '$1<g transform="matrix(-1 0 0 1 400 0)">$2</g></svg>',
      )
      media.put(`demo/${name.replace('.svg', `-${outfit}.svg`)}`, Buffer.from(isMirrored ? mirrored : dressed))
    }
  }
}

/** The drawings name the two colours of each part in a gradient: its id ends in "g" for the ground, "b" for the body. */
function recolour(drawing: string, part: string, colours: readonly [string, string]): string {
  const stops = new RegExp(`id="\\w+${part}"[^>]*><stop stop-color="(#\\w+)"/><stop offset="1" stop-color="(#\\w+)"`)
  const [, light = '', dark = ''] = stops.exec(drawing) ?? []
  return drawing.replaceAll(light, colours[0]).replaceAll(dark, colours[1])
}
