import { ref } from 'vue'
import { ApiError } from '@/api/api-error'
import type { Call } from '@/base/calls'
import { showToast, type DialogOptions } from '@/phone/layers/feedback'
import { send } from '@/session/auth-request'
import { useAction } from '@/ui/use-action'
import { useLoader } from '@/ui/use-loader'

interface Decision {
  confirm?: DialogOptions
  toast: string
  icon?: 'success'
}

/** The records of `listing` by status ("" for all), and decisions about them, one at a time. */
export function useAdminList<Item extends { id: number }>(
  listing: Call<{ status?: string; limit?: number }, { list?: Item[] }>,
  firstStatus: string,
  failed = '操作失败',
) {
  const status = ref(firstStatus)
  const { data, state, hasFailed, load, refresh } = useLoader(
    async () => {
      const answer = await send(listing, { status: status.value, limit: 100 })
      return answer.list ?? []
    },
    { key: () => status.value },
  )
  const { act, busyWith } = useAction<number>()

  function decide<Fields extends { id: number }>(
    step: Call<Fields, unknown>,
    fields: Fields,
    { confirm, toast, icon }: Decision,
  ): Promise<boolean> {
    return act(
      async () => {
        await send(step, fields).catch((error: unknown) => {
          // It was decided already, by a colleague or by a request whose answer got lost.
          if (error instanceof ApiError && error.statusCode === 409) void refresh()
          throw error
        })
        showToast(toast, { icon })
        await load()
      },
      { mark: fields.id, confirm, failed },
    )
  }

  return { status, items: data, state, hasFailed, load, decide, actingId: busyWith }
}
