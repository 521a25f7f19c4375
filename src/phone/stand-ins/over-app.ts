import { createApp, type Component } from 'vue'

/** Shows a part of the phone over the app, and apart from it. Gives the function that takes it away. */
export function showOverApp(component: Component, props: object): () => void {
  const app = createApp(component, { ...props })
  const host = document.body.appendChild(document.createElement('div'))
  app.mount(host)
  return () => {
    app.unmount()
    host.remove()
  }
}
