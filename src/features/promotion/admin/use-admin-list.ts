import { ref } from 'vue'
import { ApiError } from '@/api/api-error'
import { appendQueryParams } from '@/api/query'
import type { LooseRecord } from '@/base/fields'
import { showToast, type DialogOptions } from '@/phone/layers/feedback'
import { authApiRequest } from '@/session/auth-request'
import { useAction } from '@/ui/use-action'
import { useLoader } from '@/ui/use-loader'

interface Decision {
  /** The end of the path, behind the record's id. */
  ending: string
  data?: LooseRecord
  confirm?: DialogOptions
  toast: string
  icon?: 'success'
}

/** The records below `path` by status ("" for all), and decisions about them, one at a time. */
export function useAdminList<Item extends { id: number }>(path: string, firstStatus: string, failed = '操作失败') {
  const status = ref(firstStatus)
  const { data, state, hasFailed, load, refresh } = useLoader(
    async () => {
      const answer = await authApiRequest<{ list?: Item[] }>({
        path: appendQueryParams(path, { status: status.value, limit: 100 }),
      })
      return answer.list ?? []
    },
    { key: () => status.value },
  )
  const { act, busyWith } = useAction<number>()

  function decide({ id }: Item, { ending, data = {}, confirm, toast, icon }: Decision): Promise<boolean> {
    return act(
      async () => {
        await authApiRequest<unknown>({
          path: `${path}/${encodeURIComponent(id)}/${ending}`,
          method: 'POST',
          data,
        }).catch((error: unknown) => {
          // It was decided already, by a colleague or by a request whose answer got lost.
          if (error instanceof ApiError && error.statusCode === 409) void refresh()
          throw error
        })
        showToast(toast, { icon })
        await load()
      },
      { mark: id, confirm, failed },
    )
  }

  return { status, items: data, state, hasFailed, load, decide, actingId: busyWith }
}
