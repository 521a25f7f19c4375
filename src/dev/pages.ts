/**
 * Pages for building and trying, reached by address alone: "/#/dev/index". Every component in this folder is one;
 * "LookBlocks.vue" opens as "dev/look-blocks". A build holds them only with VITE_DEV_PAGES=on.
 */
import type { Component } from 'vue'
import type { PageRoute } from '@/phone/pages'

// The condition stands right at the imports, so that the build drops them with it.
const components =
  import.meta.env.DEV || import.meta.env.VITE_DEV_PAGES === 'on'
    ? import.meta.glob<{ default: Component }>('./*.vue')
    : {}

function pathOf(file: string): string {
  const name = file.slice(2, -4).replace(/\B([A-Z])/g, '-$1')
  return `dev/${name.toLowerCase()}`
}

export const devPages: readonly (PageRoute & { title: string })[] = Object.keys(components).map(file => ({
  path: pathOf(file),
  title: file.slice(2, -4),
  pullDown: file === './PageStack.vue',
}))

export async function loadDevPage(path: string): Promise<Component> {
  const file = Object.keys(components).find(each => pathOf(each) === path)!
  return (await components[file]!()).default
}
