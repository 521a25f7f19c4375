import { beforeEach, expect, test, vi } from 'vitest'
import type { Recorder } from '@/phone/capture/recorder'
import { PhoneFailure } from '@/phone/failure'
import { storage } from '@/phone/storage/storage'
import { isMicPermissionKnownGranted, rememberMicPermission } from './mic-permission'
import { isNothingRecorded, startRecording, stopRecording } from './recorder'

const recorder = vi.hoisted(() => ({ start: vi.fn(), stop: vi.fn(), cancel: vi.fn() }) as unknown as Recorder)
vi.mock('@/phone/capture/recorder', () => ({ recorder }))

const voice = { tempFilePath: '_doc/app_temp/a.wav', duration: 59_800 }
const failureOf = (work: Promise<unknown>) =>
  work.then(
    () => null,
    error => error as Error,
  )

beforeEach(() => {
  vi.useFakeTimers()
  void startRecording()
})

test('a recording that ends by itself at its longest is not lost', async () => {
  recorder.onStart!()
  recorder.onStop!(voice)
  expect(await stopRecording()).toMatchObject({ tempFilePath: voice.tempFilePath, durationMs: 59_800, durationSec: 60 })
  expect(isNothingRecorded(await failureOf(stopRecording()))).toBe(true)
})

test('it tells when the microphone is heard, so that no second counts before that', async () => {
  const heard = vi.fn()
  void startRecording().then(heard)
  await vi.advanceTimersByTimeAsync(3000)
  expect(heard).not.toHaveBeenCalled()
  recorder.onStart!()
  await vi.advanceTimersByTimeAsync(0)
  expect(heard).toHaveBeenCalled()
})

test('a hold that ends before the microphone is open ends quietly', async () => {
  const stopped = failureOf(stopRecording())
  await vi.advanceTimersByTimeAsync(700)
  expect(isNothingRecorded(await stopped)).toBe(true)
  expect(recorder.cancel).toHaveBeenCalled()
})

test('what went wrong is told when the recording is wanted', async () => {
  recorder.onStart!()
  recorder.onError!(new PhoneFailure('录音被打断，请重试'))
  expect((await failureOf(stopRecording()))?.message).toBe('录音被打断，请重试')

  rememberMicPermission(true)
  void startRecording()
  recorder.onError!(new PhoneFailure('MIC_PERMISSION_DENIED'))
  expect((await failureOf(stopRecording()))?.message).toContain('麦克风权限')
  expect(isMicPermissionKnownGranted(), 'it asks again').toBe(false)
  expect(storage.keys()).not.toContain('tw_record_auth_ok_v1')
})
