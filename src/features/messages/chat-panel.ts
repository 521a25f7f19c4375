import { shallowRef } from 'vue'
import type CsChatPanel from '@/features/chat/CsChatPanel.vue'

type ChatPanel = InstanceType<typeof CsChatPanel>

/** For the template ref of a `CsChatPanel` that a composable works with. */
export const chatPanelRef = () => shallowRef<ChatPanel | null>(null)
