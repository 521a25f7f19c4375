import { onScopeDispose } from 'vue'
import { appEventBus } from '@/base/event-bus'
import { parsePushPayload, pushKindOf } from './push-payload'

/** For a page that stands open while somebody else decides about what it shows. */
export function onPushAbout(kind: string, listener: () => void): void {
  onScopeDispose(
    appEventBus.on('PUSH_MESSAGE_RECEIVED', ({ data }) => {
      if (pushKindOf(parsePushPayload(data)) === kind) listener()
    }),
  )
}
