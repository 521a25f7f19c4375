import { createApp, markRaw, type Component, type ComponentCustomProperties } from 'vue'
import { coverBackKey } from '../pages'
import LayerStage from './LayerStage.vue'
import { openLayers, type OpenLayer } from './state'

/** What the templates of layers may use besides their own, as those of pages do. */
export const layerGlobals: Partial<ComponentCustomProperties> = {}

let raised = false

/** Makes the place over the pages where layers stand. */
export function raiseStage(): void {
  if (raised) return
  raised = true
  const stage = createApp(LayerStage)
  Object.assign(stage.config.globalProperties, layerGlobals)
  stage.mount(document.body.appendChild(document.createElement('div')))
}

/** Dismisses all questions and menus: what they were asked over gives way to another page. Those that stay, stay. */
export function closeLayers(): void {
  for (const layer of [...openLayers]) if (!layer.stays) layer.close()
}

let lastId = 0

/**
 * Puts `component` over everything until it emits "close": with a result, or without one when it was dismissed.
 * The back key dismisses it too, unless it `stays`.
 */
export function openLayer<Result>(component: Component, props: object, stays = false): Promise<Result | undefined> {
  raiseStage()
  return new Promise(resolve => {
    const uncoverBackKey = coverBackKey(() => stays || layer.close())
    const layer: OpenLayer = {
      id: ++lastId,
      stays,
      component: markRaw(component),
      props,
      close(result) {
        const at = openLayers.indexOf(layer)
        if (at < 0) return
        openLayers.splice(at, 1)
        uncoverBackKey()
        resolve(result as Result | undefined)
      },
    }
    openLayers.push(layer)
  })
}
