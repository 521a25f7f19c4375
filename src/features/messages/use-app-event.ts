import { onScopeDispose } from 'vue'
import { appEventBus, type AppEvents } from '@/base/event-bus'

/** Listens for as long as the component lives. */
export function onAppEvent<Name extends keyof AppEvents>(
  name: Name,
  listener: (payload: AppEvents[Name]) => void,
): void {
  onScopeDispose(appEventBus.on(name, listener))
}
